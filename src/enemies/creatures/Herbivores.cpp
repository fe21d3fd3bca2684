// The big grazers. They keep the peace until they are provoked, and then fight with their weight.
#include "enemies/creatures/Creature.h"

namespace {
constexpr float kKeptDistance = 3;
constexpr float kChargeSeconds = 3, kWindUpSeconds = 3, kHornSeconds = 2;
constexpr float kDashSpeed = 15;
constexpr float kTemperRange = 10;
constexpr float kHealingSeconds = 2, kWalkSeconds = 3;
constexpr float kRunningTurnRate = 120;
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

// It walks at first and then breaks into a run, in which it turns badly. Its tusks stun, and its wounds close.
class Npc_Mammoth : public Creature {
 public:
  Ref<Object> Effect_track;  // the dust of its run

  void fields(Fields& f) override {
    Creature::fields(f);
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
    showRun(Running && isEngaged() && !Firing && !own.State_Inaction);
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3);
    if (Firing) return;
    if (toTag_V3 <= 1) {
      Running = false;
      Running_timer = 0;
    } else if (hasPassed(Running_timer, kWalkSeconds)) {
      Running = true;
    }
    play("Run");
    advance(Speed * (!Running ? 1.f : toTag_V3 > 4 ? 3.f : 2.f));
    turn(Running ? kRunningTurnRate : turnRate);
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

  bool Running = false;
  float Running_timer = 0, HpUp_timer = 0;
};
COMPONENT(Npc_Mammoth);
