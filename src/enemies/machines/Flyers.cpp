/*
 * Moves two kinds of flyer, which share nothing but their style of steering: set Rot_z, then turn
 * and advance. The helicopter decides in act between sitting on its dock, flying to it and an
 * ordinary Enemy step. The saucer takes its target from its leader when it is prepared, and fights
 * only while that leader exists. One timer alternately measures how long its fields rest and how
 * long they burn.
 */
#include "enemies/machines/Flyers.h"

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/shots/Bullet_Intercept.h"
#include "core/Game.h"
#include "core/behaviours/Rotators.h"
#include "core/randomOffset.h"

namespace {

constexpr float kRotorFlying = 300, kRotorIdling = 50;
constexpr float kShadowFlying = 0.9f, kShadowDocked = 0.1f;
constexpr float kThere = 0.5f, kStrollSeconds = 10, kStrollTurnRate = 100;
constexpr float kTurnRateByDistance = 30;

constexpr float kFieldRest = 10, kFieldSeconds = 20, kFieldReach = 8;
constexpr float kBlinkSeconds = 20, kOrphanSeconds = 10;

}  // namespace

COMPONENT(Npc_TurtleHelicopter);

void Npc_TurtleHelicopter::fields(Fields& f) {
  Enemy::fields(f);
  f("gun", gun);
  f("Top_obj", Top_obj);
  f("ToPos_obj", ToPos_obj);
}

void Npc_TurtleHelicopter::validate(Problems& problems) {
  Enemy::validate(problems);
  problems.require(bool(Top_obj), "Top_obj is not set");
}

void Npc_TurtleHelicopter::act() {
  // Must come first: it ensures that a seated helicopter has a dock whose pose can be read below.
  if (!ToPos_obj) Sit_on = false;
  object().get<Collider>().trigger(Sit_on);
  Top_obj->Speed = Sit_on ? kRotorIdling : kRotorFlying;
  float& shadow = stats().Sprite_Shadow->shadow;
  shadow = moveToward(shadow, Sit_on ? kShadowDocked : kShadowFlying, frameTime());

  if (Sit_on) return object().pose(ToPos_obj->place(), ToPos_obj->angle());
  if (ToPos_obj) return flyToDock();
  Enemy::act();
}

void Npc_TurtleHelicopter::flyToDock() {
  const auto away = [&] { return distance(object().place(), ToPos_obj->place()); };
  Rot_z = headingTo(ToPos_obj->place());
  turn(turnRate);
  // Closer than Speed, the distance itself becomes the speed: 2 away at a Speed of 5 gives 2. The
  // floor of kThere keeps it from creeping ever more slowly.
  advance(clamp(away(), kThere, Speed));
  Sit_on = away() <= kThere;
}

void Npc_TurtleHelicopter::chase(Object&) {
  Rot_z = headingTo(Tag_V3);
  // A toPlayer_V3 of 2 gives a rate of 60, one of 10 gives 300.
  turn(toPlayer_V3 * kTurnRateByDistance);
  advance(Speed);
  gun.Penetrate = !Game::InSide_on;
  if (gun.bearsOn(Tag_V3 - object().place())) work(gun);
}

void Npc_TurtleHelicopter::rest() {
  const bool isThere = distance(object().place(), run_on_tag) <= kThere;
  if (isThere || hasPassed(timer_run, kStrollSeconds)) {
    // On arrival hasPassed is not even called, so the timer has to be cleared by hand.
    timer_run = 0;
    run_on_tag = object().place() + randomOffset(5);
  }
  Rot_z = headingTo(run_on_tag);
  turn(kStrollTurnRate);
  advance(Speed);
}

COMPONENT(Npc_Ufo_1);

void Npc_Ufo_1::fields(Fields& f) {
  Fighter::fields(f);
  f("FollowTagObj", FollowTagObj);
  f("Baoqi_obj", Baoqi_obj);
  f("Skill_1_obj", Skill_1_obj);
}

void Npc_Ufo_1::prepared() {
  spawnAt(Baoqi_obj, object());
  switchFields(false);
  if (const auto* leaders = FollowTagObj ? FollowTagObj->find<Find_TagObj>() : nullptr)
    object().get<Find_TagObj>().Tag_obj = leaders->Tag_obj;
}

bool Npc_Ufo_1::isEngaged() const { return FollowTagObj && Tag_obj && !Game::Dead; }

void Npc_Ufo_1::chase(Object&) {
  const auto within = [&](int part) { return toTag_V3 <= float(See_Num / part); };
  if (within(4)) Rot_temp = randomInt(0, 2);
  // The narrowest band is tested first, since it lies within all the others. With a See_Num of 48
  // the angle is 180 up to 12, 100 up to 16, 60 up to 24, 30 up to 48 and 0 beyond.
  fly(headingTo(Tag_V3) + aside(within(4) ? 180 : within(3) ? 100 : within(2) ? 60 : within(1) ? 30 : 0));

  // Burning fields end the step here, so the clock for the next blink stands still meanwhile.
  if (Skill_1_on) {
    if (hasPassed(Skill_1_timer, kFieldSeconds)) switchFields(false);
    return;
  }
  if (hasPassed(Leave_timer, kBlinkSeconds)) blink();
  Skill_1_timer += frameTime();
  // The timer runs on past kFieldRest while the target is far, so rested fields light as soon as
  // it comes within reach.
  if (Skill_1_timer < kFieldRest || toTag_V3 > kFieldReach) return;
  Skill_1_timer = 0;
  switchFields(true);
}

void Npc_Ufo_1::rest() {
  if (FollowTagObj) {
    // Only an unbroken time without a leader counts toward its end.
    Destroy_timer = 0;
    return fly(headingTo(FollowTagObj->place()));
  }
  switchFields(false);
  advance(-2 * Speed);
  if (!hasPassed(Destroy_timer, kOrphanSeconds)) return;
  spawnAt(Baoqi_obj, object());
  destroy(object());
}

void Npc_Ufo_1::fly(float newHeading) {
  object().angle(Rot_z = newHeading);
  advance(Speed);
}

void Npc_Ufo_1::blink() {
  spawnAt(Baoqi_obj, object());
  object().place(object().place() + randomOffset(20));
}

void Npc_Ufo_1::switchFields(bool on) {
  Skill_1_on = on;
  for (Attack& field : Skill_1_obj) {
    // Armed afresh at each lighting, before the shots become active, so that they carry the
    // current shooter's values.
    if (on) field.arm(shooter());
    field.shots->activate(on);
  }
}

// It also shoots down the missiles that are meant for its leader.
class Npc_Ufo_2 : public Npc_Ufo_1 {
  void prepared() override {
    Npc_Ufo_1::prepared();
    if (auto* guard = object().find<Bullet_Intercept>(); guard && FollowTagObj) guard->Tag_UserObj = FollowTagObj;
  }
};
COMPONENT(Npc_Ufo_2);
