#include "hero/dreams/DreamFighters.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"

COMPONENT(Player_2);
COMPONENT(Player_4);

namespace {
constexpr float kShotInterval = 0.2f;
constexpr float kAimSeconds = 0.3f;
}  // namespace

// ---- what both have in common ----

void DreamFighter::started() {
  Dreamer::started();
  Skill_1_on = Skill_2_on = Skill_3_on = Skill_4_on = false;
}

Walker::Gait DreamFighter::gait() const {
  Gait gait = Dreamer::gait();
  gait.attacking = Skill_3_on;
  gait.dodging = Skill_1_on || Skill_2_on || Skill_4_on;
  return gait;
}

void DreamFighter::act() {
  if (Game::IsScene_Catch_on)
    useGrip();
  else if (!Game::Safe_on)
    useSkills();
  if (!keepsPose()) animate();
}

void DreamFighter::useGrip() {
  if (!Game::IsScene_Catch_obj || !(Skill_3_on || Firing)) return;
  begin("Hit2");
  throwOrEscape(3, 6, 200);
}

void DreamFighter::lookOut() { Game::IsFire = toTag_V3 <= See_Num || stats().Debuff_Confusion_on; }

void DreamFighter::upkeep() {
  if (stats().IsNeutral && (Skill_1_on || Skill_2_on || Skill_3_on)) dropDisguise();
}

Shooter DreamFighter::shooter() const {
  const RoleAttributes& own = stats();
  return {.user = object(),
          .side = own.HitTag,
          .name = own.Name,
          .attackUp = own.Buff_AtkUp_Value,
          .attackRateUp = own.Buff_AtkRateUp_Value,
          .target = Tag_obj};
}

void DreamFighter::begin(const char* state) {
  Player_an->restart(state);
  Firing = true;
  Skill_1_on = Skill_2_on = Skill_3_on = Skill_4_on = false;
  Game::Running_OnClick = Running_Joystick = false;
}

void DreamFighter::holdPose(const char* state) {
  Player_an->play(state);
  Skill_1_on = Skill_2_on = Skill_4_on = false;
}

void DreamFighter::retreat(float speed) {
  stats().Canying_on = true;
  straighten();
  push(-speed);
}

// ---- the one from the institute ----

void Player_2::fields(Fields& f) {
  DreamFighter::fields(f);
  f("Skill_1_obj", Skill_1_obj);
  f("Skill_2_obj", Skill_2_obj);
  f("Skill_3_obj", Skill_3_obj);
  f("Skill_2_hitdian", Skill_2_hitdian);
  f("Skill_3_hitdian", Skill_3_hitdian);
  f("Skill_2_an_1", Skill_2_an_1);
  f("Skill_2_an_2", Skill_2_an_2);
  f("Skill_3_an", Skill_3_an);
  f("Trail_obj", Trail_obj);
}

void Player_2::validate(Problems& problems) {
  DreamFighter::validate(problems);
  requireStates(problems, "Player_an", Player_an, {"Hit1", "Hit2", "Roll"});
  for (const Ref<Animator>& weapon : {Skill_2_an_1, Skill_2_an_2, Skill_3_an})
    requireStates(problems, "a weapon", weapon, {"fire"});
  problems.require(Skill_2_hitdian && Skill_3_hitdian && Trail_obj, "it needs its hit points and its trail");
}

void Player_2::upkeep() {
  DreamFighter::upkeep();
  if (!Firing) Trail_obj->activate(false);
}

void Player_2::useSkills() {
  if (Skill_1_on) dashSlash();
  if (Firing) return;
  if (Skill_2_on) return strike();
  if (Skill_4_on) {
    begin("Roll");
    Trail_obj->activate(true);
    return retreat(4);
  }
  if (Skill_3_on)
    keepFiring();
  else
    Skill_3_on_cd = kShotInterval;  // the first shot of the next burst leaves at once
}

// It goes through all who stand in the way, even out of another action.
void Player_2::dashSlash() {
  begin("Hit2");
  Trail_obj->activate(true);
  instantiateIn(Skill_1_obj.arm(shooter()), object());
  dash(5);
}

void Player_2::strike() {
  begin("Hit2");
  (oneIn(2) ? Skill_2_an_1 : Skill_2_an_2)->restart("fire");
  faceTarget();
  straighten();
  push(1);
  instantiateIn(Skill_2_obj.arm(shooter()), *Skill_2_hitdian);
}

void Player_2::keepFiring() {
  holdPose("Hit1");
  if (!hasPassed(Skill_3_on_cd, kShotInterval)) return;
  aimAtTarget();
  Skill_3_an->restart("fire");
  Skill_3_obj.release(shooter(), *Skill_3_hitdian);
}

// ---- the mercenary ----

void Player_4::fields(Fields& f) {
  DreamFighter::fields(f);
  f("Skill_1_obj", Skill_1_obj);
  f("Skill_2_obj", Skill_2_obj);
  f("Skill_1_hitdian", Skill_1_hitdian);
  f("Skill_2_hitdian", Skill_2_hitdian);
  f("Skill_1_an", Skill_1_an);
  f("Skill_2_an", Skill_2_an);
}

void Player_4::validate(Problems& problems) {
  DreamFighter::validate(problems);
  requireStates(problems, "Player_an", Player_an, {"Fire", "Skill1_1", "Skill1_2", "Skill2_1", "Back"});
  requireStates(problems, "Skill_1_an", Skill_1_an, {"fire"});
  problems.require(Skill_2_an.size() == 2, "Skill_2_an needs two gauntlets");
  for (const Ref<Animator>& gauntlet : Skill_2_an) requireStates(problems, "a gauntlet", gauntlet, {"fire"});
  problems.require(Skill_1_hitdian && Skill_2_hitdian, "it needs its hit points");
}

// He sees every blow coming.
void Player_4::lookOut() {
  DreamFighter::lookOut();
  Game::IsReactionTime_on = true;
}

// Walking turns his shoulders back; so he takes aim anew every frame.
void Player_4::upkeep() {
  DreamFighter::upkeep();
  if (!isAiming) return;
  expire(isAiming, aimingTime, kAimSeconds);
  if (isAiming && !Firing && !Skill_3_on)
    aimAtTarget();
  else
    straighten();
}

void Player_4::useSkills() {
  if (Firing) return;
  if (Skill_1_on) return shoot();
  if (Skill_2_on) return strike();
  if (Skill_3_on) return holdPose("Skill2_1");
  if (!Skill_4_on) return;
  begin("Back");
  retreat(3);
}

void Player_4::shoot() {
  aimAtTarget();
  Skill_1_an->restart("fire");
  Skill_1_obj.release(shooter(), *Skill_1_hitdian);
  holdPose("Fire");
  isAiming = true;
  aimingTime = 0;
}

void Player_4::strike() {
  const int hand = std::exchange(Skill_2_temp, 1 - Skill_2_temp);
  begin(hand == 0 ? "Skill1_1" : "Skill1_2");
  Skill_2_an[hand]->restart("fire");
  faceTarget();
  straighten();
  Skill_2_obj.release(shooter(), *Skill_2_hitdian);
}
