#include "combat/Effects.h"
#include "core/randomOffset.h"
#include "enemies/people/Brawler.h"
#include "enemies/people/Gunman.h"
#include "units/AirFallResist.h"

// The raiders' tinkerer comes closer than the riflemen, with a heavy gun of his own making.
class Npc_PredatorScience1 : public Gunman {
  void chase(Object& target) override {
    Gunman::chase(target);
    if (footing.jumps(*this, Rot_z)) turret.Paotai_rot->localAngle(0);
  }

  AirFallResist footing;
};
COMPONENT(Npc_PredatorScience1);

// The guard on standby has a cup in one hand and a baton in the other, and is as startled as you are.
class Npc_PredatorStandby : public Brawler {
  void chase(Object& target) override {
    Brawler::chase(target);
    if (!std::exchange(Say_on, true) && oneIn(3)) shout(oneIn(2) ? "什么人！？" : "等等！哎！？");
    footing.jumps(*this, Rot_z);
  }

  // He does not turn while he strikes.
  void runOn() override {
    if (!isBusy()) Brawler::runOn();
  }

  void die() override {
    Brawler::die();
    if (oneIn(2)) shout("啊……松懈了……");
  }

  AirFallResist footing;
  bool Say_on = false;
};
COMPONENT(Npc_PredatorStandby);

// The raider on a motorbike weaves round his target, kicking the bike aside at every turn. Then he bears down on it
// with his guns rattling, and rolls back when he has come too near.
class Npc_PredatorMoto1 : public Enemy {
 public:
  Gun gun;
  Ref<Object> Effect_dead2;

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("gun", gun);
    f("Effect_dead2", Effect_dead2);
  }

  void validate(Problems& problems) override {
    Enemy::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 private:
  static constexpr float kPhaseSeconds = 10, kWarningSeconds = 1;
  static constexpr float kBackSpeed = 1.5f, kTooNear = 5;
  static constexpr float kNear = 2, kThere = 0.5f;

  void prepared() override {
    Enemy::prepared();
    choosePoint();
  }

  void refreshSpeed() override { Speed = MoveSpeed_rate * (RD_on ? -kBackSpeed : Speed_temp); }

  void chase(Object&) override {
    gun.warn(Firing || Fire_timer > kPhaseSeconds - kWarningSeconds);
    Firing ? attack() : weave();
    if (hasPassed(Fire_timer, kPhaseSeconds)) Firing = !Firing;
  }

  void attack() {
    if (hasPassed(RD_timer, 1)) RD_on = toTag_V3 <= kTooNear;
    Rot_z = headingTo(Tag_V3);
    drive(turnRate);
    if (!gun.bearsOn(Tag_V3 - object().place())) return;
    gun.cool();
    if (!gun.isLoaded()) return;
    gun.fire(shooter());
    gun.Hit_cd = float(randomInt(0, 10)) * 0.02f;
    Npc_an->restart("Hit");
  }

  void weave() {
    RD_on = false;
    if (Move_v3 == Vec2{} || distance(object().place(), Move_v3) <= kNear || toTag_V3 <= kNear) {
      Move_v3 = Tag_V3 + randomOffset(5);
      leap(object().right() * float(randomInt(-2, 2)));
    }
    Rot_z = headingTo(Move_v3);
    drive(turnRate);
  }

  // One who loses his target in the middle of an attack waits for it where he is.
  void rest() override {
    if (hasPassed(timer_run, kPhaseSeconds)) choosePoint();
    if (Firing) return;
    if (distance(object().place(), run_on_tag) <= kThere) return play("Wait");
    RD_on = false;
    Rot_z = headingTo(run_on_tag);
    drive(turnRate);
  }

  void choosePoint() { run_on_tag = object().place() + randomOffset(5); }

  void holdFire() override { gun.cease(); }

  void die() override {
    Enemy::die();
    spawnAt(Effect_dead2, object());
  }

  bool Firing = false;  // an attack run
  float Fire_timer = 0;
  Vec2 Move_v3;  // where he weaves to
  bool RD_on = false;
  float RD_timer = 0;
  Vec2 run_on_tag;  // where he strolls to
  float timer_run = 0;
};
COMPONENT(Npc_PredatorMoto1);
