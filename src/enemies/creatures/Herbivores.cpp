// The big grazers. They keep the peace until they are provoked, and then fight with their weight.
#include <algorithm>

#include "combat/Effects.h"
#include "core/Game.h"
#include "enemies/creatures/Creature.h"
#include "enemies/creatures/Mammoths.h"

namespace {
constexpr float kKeptDistance = 3;
constexpr float kChargeSeconds = 3, kWindUpSeconds = 3, kHornSeconds = 2;
constexpr float kDashSpeed = 15;
constexpr float kTemperRange = 10;
constexpr float kHealingSeconds = 2, kWalkSeconds = 3;
constexpr float kCallSeconds = 10;
}  // namespace

// It comes near, backs off snorting, and dashes in with its horn; then it stands winded. Its Hit_obj is that horn.
class Npc_ArmoredCentrosaurus : public Creature {
 public:
  float chargeRange = 0;
  Ref<Object> windUpWarning;

  void fields(Fields& f) override {
    Creature::fields(f);
    f("chargeRange", chargeRange);
    f("windUpWarning", windUpWarning);
  }

  void validate(Problems& problems) override {
    Creature::validate(problems);
    problems.require(teeth.shots && windUpWarning, "it needs Hit_obj and windUpWarning");
  }

 protected:
  void prepared() override {
    Creature::prepared();
    teeth.payload.fixed = true;
  }

  void alive() override {
    Creature::alive();
    expire(Hit_on, Hit_timer, kHornSeconds);
    teeth.shots->activate(Hit_on);
    windUpWarning->activate(FiringWait && isEngaged() && !stats().State_Inaction);
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3);
    if (Firing) return;
    const bool closesIn = toTag_V3 > kKeptDistance && !FiringWait;
    if (closesIn) advance(Speed);
    turn(turnRate);

    Firing_timer += frameTime();
    if (Firing_timer >= kChargeSeconds && toTag_V3 <= chargeRange) {
      Firing_timer = 0;
      FiringWait = true;
    }
    play(closesIn || FiringWait ? "Run" : "Wait");
    if (!FiringWait) return;
    advance(-0.5f * Speed);
    if (hasPassed(FiringWait_timer, kWindUpSeconds)) dash();
  }

  void bite() override {}

  void die() override {
    teeth.shots->activate(false);
    windUpWarning->activate(false);
    Creature::die();
  }

 private:
  void dash() {
    FiringWait = false;
    Firing = Hit_on = true;
    Firing_timer = 0;
    dart(object().up() * kDashSpeed);
    teeth.arm(shooter()).activate(true);
    play("Hit");
  }

  bool FiringWait = false;  // it winds up
  bool Hit_on = false;      // the horn hurts
  float FiringWait_timer = 0, Hit_timer = 0;
};
COMPONENT(Npc_ArmoredCentrosaurus);

// The same from further off, and with a temper: it may turn on somebody who only lingers near it.
class Npc_WhiteRhinoceros : public Npc_ArmoredCentrosaurus {
 protected:
  void everySecond() override {
    Npc_ArmoredCentrosaurus::everySecond();
    if (oneIn(100) && toPlayer_V3 <= kTemperRange) on = true;
  }
};
COMPONENT(Npc_WhiteRhinoceros);

void Herd::fields(Fields& f) {
  f("names", names);
  f("reach", reach);
}

std::vector<Ref<Enemy>> Herd::near(const Object& caller) const {
  std::vector<Ref<Enemy>> members;
  for (const Ref<Object>& unit : Game::Npc_all) {
    Enemy* member = unit ? unit->find<Enemy>() : nullptr;
    if (member && member->hasStarted() && std::ranges::count(names, member->stats().Name) > 0 &&
        distance(unit->place(), caller.place()) <= reach)
      members.push_back(*member);
  }
  return members;
}

bool Herd::calls(const Object& caller) {
  if (!hasPassed(Help_timer, kCallSeconds)) return false;
  for (const Ref<Enemy>& member : near(caller))
    if (member->breakPeace()) spawnPrefab("Tip_Find_obj", member->object().place()).parent(&member->object());
  return true;
}

void Stampede::pass(float toTarget) {
  if (toTarget <= 1) {
    on = false;
    timer = 0;
  } else if (hasPassed(timer, kWalkSeconds)) {
    on = true;
  }
}

// It walks at first and then breaks into a run. Its tusks stun, its wounds close, and it rouses its king and queen.
class Npc_Mammoth : public Creature {
 public:
  Herd herd;
  Ref<Object> Effect_track;  // the dust of its run

  void fields(Fields& f) override {
    Creature::fields(f);
    f("herd", herd);
    f("Effect_track", Effect_track);
  }

  void validate(Problems& problems) override {
    Creature::validate(problems);
    problems.require(bool(Effect_track), "it needs an Effect_track");
  }

 protected:
  void alive() override {
    Creature::alive();
    RoleAttributes& own = stats();
    if (hasPassed(HpUp_timer, kHealingSeconds) && own.Hp > 0 && own.Hp < own.Hp_max)
      own.HpUp(toInt(float(own.Hp_max) * 0.001f));
    showRun(stampede.on && isEngaged() && !Firing && !own.State_Inaction);
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3);
    herd.calls(object());
    if (Firing) return;
    stampede.pass(toTag_V3);
    play("Run");
    advance(Speed * stampede.pace(toTag_V3));
    turn(stampede.on ? Stampede::turnRate : turnRate);
  }

  void bite() override {
    Creature::bite();
    play("Hit");
  }

  void die() override {
    showRun(false);
    Creature::die();
  }

 private:
  void showRun(bool shown) {
    Npc_an->speed = shown ? 2 : 1;
    Effect_track->activate(shown);
  }

  Stampede stampede;
  float HpUp_timer = 0;
};
COMPONENT(Npc_Mammoth);
