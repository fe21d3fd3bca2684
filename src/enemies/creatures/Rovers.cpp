// Turtles with guns on their shells.
#include "combat/Effects.h"
#include "enemies/creatures/Creature.h"
#include "units/Turret.h"

// The silver rover plods straight at its target, peppers it from close by and bites what stands before it.
class Npc_Rover_1 : public Creature {
 public:
  Turret turret;
  Gun gun;

  void fields(Fields& f) override {
    Creature::fields(f);
    f("turret", turret);
    f("gun", gun);
  }

 protected:
  void chase(Object& target) override {
    Creature::chase(target);
    turret.aim(*this);
    gun.warn(toTag_V3 <= gun.reach + kWarningMargin);
    work(gun);
  }

  void holdFire() override { gun.cease(); }

  // It bites as it walks.
  void runOn() override {
    turn(turnRate);
    if (BeHitting) return;
    play("Run");
    advance(Speed);
  }

 private:
  static constexpr float kWarningMargin = 2;  // the gun's line shows this far beyond its reach
};

// The sea rover swims round its target with its face toward it and launches slow fire shells. It dives and surfaces
// when it pleases, in a fight or not.
class Npc_SeaRover1 : public Creature {
 public:
  Gun gun;                    // its axis is the body that one sees, which turns on its own
  Ref<Object> Effect_splash;  // where it dives and surfaces
  float TabIsHide = 0;        // toward the next of these

  void fields(Fields& f) override {
    Creature::fields(f);
    f("gun", gun);
    f("Effect_splash", Effect_splash);
  }

  void validate(Problems& problems) override {
    Creature::validate(problems);
    problems.require(bool(gun.axis), "its gun needs an axis");
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 protected:
  void prepare() override { TabIsHide = float(randomInt(0, 10)); }

  void alive() override {
    Creature::alive();
    if (hasPassed(TabIsHide, kDiveClock)) {
      dive(!stats().IsHide);
      TabIsHide = float(stats().IsHide ? randomInt(8, 12) : randomInt(0, 5));
    }
    if (!stats().IsHide) return;
    for (const Ref<Sprite>& picture : stats().Sprite_all) picture->colour = kShadowInTheDeep;
  }

  void chase(Object&) override {
    const float straight = headingTo(Tag_V3);
    Rot_z = straight + aside(toTag_V3 <= float(See_Num / 3) ? 20 : toTag_V3 <= float(See_Num / 2) ? 40 : 0);
    turn(turnRate);
    if (!isBusy()) {
      play("Run");
      face(straight, kFacingRate);
      advance(toTag_V3 > kTooClose ? Speed : -Speed / 2);
    }
    gun.warn(gun.isNearlyLoaded());
    if (!work(gun)) return;
    play("Hit");
    Firing = true;
  }

  void rest() override {
    if (distance(object().place(), run_on_tag) <= stroll.arrival) timer_run = INFINITY;  // it never lies still
    if (!isBusy()) face(object().angle(), turnRate);
    Creature::rest();
  }

  void holdFire() override { gun.cease(); }

  void die() override {
    if (stats().IsHide) dive(false);
    Creature::die();
  }

 private:
  static constexpr float kDiveClock = 15, kFacingRate = 120, kTooClose = 4;
  static constexpr Color kShadowInTheDeep{0, 0, 0, 0.2f};

  void face(float degrees, float rate) { gun.axis->angle(turnToward(gun.axis->angle(), degrees, rate * frameTime())); }

  void dive(bool under) {
    stats().IsHide = under;
    if (!under) stats().Sprite_ReTurn(stats().Sprite_Color_default, 0);
    spawnAt(Effect_splash, object());
  }
};

COMPONENT(Npc_Rover_1);
COMPONENT(Npc_SeaRover1);
