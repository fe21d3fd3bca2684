#include "enemies/creatures/Burrow.h"
#include "enemies/creatures/Creature.h"

namespace {
constexpr float kSurfaceSeconds = 20, kTouchSeconds = 10;
constexpr float kWarningSeconds = 1, kWarningRange = 3;
constexpr float kSpitRange = 12;
}  // namespace

// It travels only under the sand, and fights only above it. It breaks out when its time has come, or, once somebody has
// hurt it, under the first of his side that it reaches.
class SandWorm : public Creature {
 public:
  Burrow burrow;
  int burrowedSeconds = 20;  // up to half of them count as spent when it surfaces
  float Sneak_timer = 0;     // s under the sand, or above it

  void fields(Fields& f) override {
    Creature::fields(f);
    f("burrow", burrow);
    f("burrowedSeconds", burrowedSeconds);
  }

  void validate(Problems& problems) override {
    Creature::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Sneak", "Rise", "Hit"});
  }

 protected:
  void prepared() override {
    Creature::prepared();
    dive();
  }

  void wasHit() override {
    Creature::wasHit();
    Sneak_timer += 1;
  }

  void showHelpless() override { play(burrow.Sneak_on ? "Sneak" : "Wait"); }

  void act() override {
    Creature::act();
    if (stats().IsInWater && !burrow.Sneak_on) dive();
    burrow.Sneak_on ? passBuried() : passSurfaced();
  }

  void runOn() override { creep(turnRate); }

  void rest() override {
    if (distance(object().place(), run_on_tag) > stroll.arrival) {
      Rot_z = headingTo(run_on_tag);
      creep(stroll.turnRate);
    }
    if (!hasPassed(timer_run, kStrollSeconds)) return;
    choosePoint();
    timer_run = float(randomInt(0, 5));
  }

  void touching(Object& other) override {
    if (!burrow.Sneak_on) return Creature::touching(other);
    if (on && isPartyTag(other.tag())) Sneak_timer += kTouchSeconds;
  }

  void bite() override {
    Creature::bite();
    Npc_an->restart("Hit");
  }

  void die() override {
    burrow.set(stats(), false);
    burrow.Sneak_obj_temp->activate(false);
    burrow.erupt(shooter());
    Creature::die();
  }

 private:
  void creep(float rate) {
    turn(rate);
    if (burrow.Sneak_on && !isBusy()) advance(Speed);
  }

  void dive() {
    burrow.set(stats(), true);
    play("Sneak");
  }

  void passBuried() {
    const bool isAtPrey = isEngaged() && distance(object().place(), Tag_V3) <= kWarningRange;
    burrow.ring->activate(isAtPrey || Sneak_timer >= float(burrowedSeconds) - kWarningSeconds);
    if (!hasPassed(Sneak_timer, float(burrowedSeconds))) return;
    Sneak_timer = float(randomInt(0, burrowedSeconds / 2));
    burrow.set(stats(), false);
    burrow.erupt(shooter());
    play("Rise");
  }

  void passSurfaced() {
    burrow.holdCoils();
    if (!hasPassed(Sneak_timer, kSurfaceSeconds)) return;
    Sneak_timer = float(randomInt(0, 5));
    dive();
  }
};

class Npc_SandWorm_1 : public SandWorm {};
COMPONENT(Npc_SandWorm_1);

// The great one spits acid instead of biting. Called up by the giant worm, it fights at once.
class Npc_SandWorm_2 : public SandWorm {
 public:
  Gun spit;

  void fields(Fields& f) override {
    SandWorm::fields(f);
    f("spit", spit);
  }

 protected:
  void GetRoleAttributes() override {
    on |= stats().IsKeepFight;
    SandWorm::GetRoleAttributes();
  }

  void alive() override {
    const bool wasFiring = Firing;
    SandWorm::alive();
    if (wasFiring && !Firing) Firing_timer = float(randomInt(0, 200)) / 100;
  }

  void chase(Object& target) override {
    SandWorm::chase(target);
    const bool aims = !burrow.Sneak_on && toTag_V3 <= kSpitRange;
    spit.warn(aims && Firing_timer >= cooldown - kWarningSeconds);
    if (!aims || Firing) return;
    Firing = true;
    Npc_an->restart("Hit");
    spit.fire(shooter());
  }

  void holdFire() override { spit.cease(); }
};
COMPONENT(Npc_SandWorm_2);
