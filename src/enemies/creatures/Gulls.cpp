/*
 * Flies armed birds in one of two ways, chosen at each act: with a perch in ToPos_obj they home in
 * on it and sit, otherwise the usual step of a Creature runs. chase keeps them moving and calls
 * attack when the gun bears on the target. One bird works its gun there; the other fires and is
 * unengaged until loaded again.
 */
#include "enemies/creatures/Gulls.h"

#include <algorithm>

#include "combat/Effects.h"
#include "core/Game.h"

namespace {
constexpr float kGaitSeconds = 10;
constexpr float kTurnPerDistance = 30;  // degrees a second, for each unit between it and the player
constexpr float kPerchReach = 0.5f, kSlowestApproach = 0.5f;
}  // namespace

COMPONENT(Gull);

void Gull::fields(Fields& f) {
  Creature::fields(f);
  f("Skill_1", Skill_1);
  f("Effect_dead_inWater", Effect_dead_inWater);
  f("Effect_dead_inLand", Effect_dead_inLand);
}

void Gull::validate(Problems& problems) {
  Creature::validate(problems);
  requireStates(problems, "Npc_an", Npc_an, {"Fly", "Sit"});
}

void Gull::act() {
  if (!ToPos_obj) Sit_on = false;
  if (!Sit_on) flapOrGlide();
  object().get<Collider>().trigger(Sit_on);
  if (ToPos_obj)
    perch();
  else
    Creature::act();
  Skill_1.warn(!ToPos_obj && isEngaged() && Skill_1.bearsOn(Tag_V3 - object().place()));
}

void Gull::flapOrGlide() {
  if (!hasPassed(an_timer, kGaitSeconds)) return;
  // A random start, such as 3, leaves 7 seconds to the next change, so a flock does not flap in
  // step.
  an_timer = float(randomInt(0, 5));
  an_state = !an_state;
  play(stroll.state = an_state ? "Fly" : "Wait");
}

void Gull::perch() {
  if (Sit_on) {
    object().pose(ToPos_obj->place(), ToPos_obj->angle());
    play("Sit");
    // A full timer makes the gait change in the first step off the perch, which replaces the Sit
    // pose.
    an_timer = kGaitSeconds;
    return;
  }
  const float away = distance(object().place(), ToPos_obj->place());
  Rot_z = headingTo(ToPos_obj->place());
  turn(turnRate);
  // Slows as it nears: at Speed 3 it flies at 3 from 10 away and at 2 from 2 away.
  advance(std::max(kSlowestApproach, std::min(away, Speed)));
  Sit_on = away <= kPerchReach;
}

void Gull::chase(Object&) {
  Rot_z = headingTo(Tag_V3);
  turn(kTurnPerDistance * toPlayer_V3);
  advance(Speed);
  if (Skill_1.bearsOn(Tag_V3 - object().place())) attack();
}

void Gull::die() {
  if (stats().IsInWater) spawnAt(Effect_dead_inWater, object());
  if (stats().IsInLand) spawnAt(Effect_dead_inLand, object());
  Creature::die();
}

// It strafes its target with a gun under each wing.
class Npc_BirdAttack : public Gull {
 protected:
  void attack() override {
    Skill_1.Penetrate = !Game::InSide_on;
    work(Skill_1);
  }
};
COMPONENT(Npc_BirdAttack);

// It drops one heavy bomb from close by, and keeps away until it has the next.
class Npc_BridBomb : public Gull {
 public:
  Ref<Object> bomb;  // the picture of the one that it carries

  void fields(Fields& f) override {
    Gull::fields(f);
    f("bomb", bomb);
  }

 protected:
  void faceAtRandom() override {}
  bool isEngaged() const override { return Gull::isEngaged() && Skill_1.isLoaded(); }
  void attack() override { Skill_1.fire(shooter()); }

  void act() override {
    // Reloading cannot wait for the fight, since isEngaged stays false until it is done.
    if (!Skill_1.isLoaded()) Skill_1.cool();
    Gull::act();
    // Comes after the base step, so that a bomb just dropped vanishes from the bird at once.
    if (bomb) bomb->activate(Skill_1.isLoaded());
  }
};
COMPONENT(Npc_BridBomb);
