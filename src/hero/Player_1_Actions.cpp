// What the hunter does with his hands and feet, his weapons' skills apart.
#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Fly.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "hero/HunterFigure.h"
#include "hero/Player_1.h"
#include "hero/ZB_Player_1_SecondaryWeapon_1.h"
#include "items/Human_Weapon_all.h"
#include "items/Items_Collection_GetBox.h"

namespace {

using Hook = ZB_Player_1_SecondaryWeapon_1;

constexpr float kActionSeconds = 0.3f;

bool isHighUp(const Object& unit) {
  const auto* air = unit.find<Buff_EarthquakeUp>();
  return air && air->timerMax > 0.1f && air->timer > 0.5f * air->timerMax && air->timer < 1.5f * air->timerMax;
}

std::string standingPose() {
  const auto* spot = Game::Collecton_obj ? Game::Collecton_obj->find<Items_Collection_GetBox>() : nullptr;
  if (spot) return spot->NeedItems_1 == "Items_FishingRod" ? "Fish" : "Gather";
  return Game::Safe_on ? "Wait" : "Wait-" + Player_1::An_state;
}

}  // namespace

void Player_1::Skill_ReTurn() {
  Running_Joystick = Hit_on = Skill_on = Skill_Hitting = Skill_IsEnergyStorageing = false;
  Human_SecondaryWeapon_on = Flying = Jumping = false;
  Skill_IsLoop_SpeedUp_value = 0;
  endCharged();
  if (const Ref<Object>& rope = Human_Weapon_all::Human_SecondaryWeapon_1; rope && Hook::WaitBack)
    rope->get<Hook>().CallBack = true;
}

bool Player_1::isAirborne() const { return object().find<Buff_EarthquakeUp>(); }

int Player_1::attackAt(float rate) const {
  const RoleAttributes& own = stats();
  return toInt(rate * float(own.Buff_AtkUp_Value + Human_Atk) * (own.Buff_AtkRateUp_Value + 1));
}

Hit_Obj& Player_1::arm(Object& carrier, int attack, bool toSky, int moreCrit) const {
  Hit_Obj& hit = carrier.get<Hit_Obj>();
  hit.Input(object(), stats().HitTag, nullptr, hit.IsFixed, attack, Human_Crit + moreCrit, false, toSky, toSky, 0);
  return hit;
}

// Whether his hand and his weapon can reach a target in the sky.
void Player_1::lookUp() {
  const RoleAttributes* target = statsOf(Tag_obj);
  const bool flies = Tag_obj && ((target && target->IsInSky) || isHighUp(*Tag_obj));
  Human_Hit_ToSky = flies && isHighUp(object());
  Human_Weapon_ToSky = Human_Hit_ToSky || (flies && Weapon_CanToSky);
}

void Player_1::fight() {
  if (Hit_on && (Skill_on || Flying || Jumping || Human_SecondaryWeapon_on) && stats().SuperArmor_value < 1)
    stats().SuperArmor_value = 2;
  useWeapon();
  if (Flying && !Firing) dodge();
  if (!isAirborne()) Fly_can = true;
  if (Jumping && !Firing) jump();
  if (Human_SecondaryWeapon_on && !Firing && !Hook::WaitBack) useSecondaryWeapon();
  if (Firing || Flying || Jump_on) Hit_on = false;
  if (Hit_on) fireSidearm();
}

void Player_1::dodge() {
  Flying = false;
  if (auto* air = object().find<Buff_EarthquakeUp>()) {
    if (!std::exchange(Fly_can, false)) return;
    air->V3_lock_on = air->Rot_lock_on = false;
  }
  figure().restart("Fly-" + An_state);
  Firing = true;
  dash(10);
  Skill_ReTurn();
}

void Player_1::jump() {
  Jumping = false;
  if (isAirborne()) return;
  takeOff(0, 0, 100);
  Jump_on = true;
  figure().restart("Roll");
  straighten();
  Skill_ReTurn();
}

void Player_1::takeOff(float peak, float seconds, float referenceMass) {
  auto& air = object().add<Buff_EarthquakeUp>();
  air.Input({.peak = peak, .rise = seconds, .mass = referenceMass});
  air.IsJump = true;
}

void Player_1::fireSidearm() {
  aimAtTarget();
  figure().play(isWalking() ? "Hit-Move" : "Hit");
  if (!hasPassed(Hit_on_cd, kShotInterval)) return;
  arm(*Default_Bullet_obj, attackAt(0.2f), Human_Hit_ToSky);
  Default_Bullet_obj->get<Bullet_Fly>().Input(stats().HitTag, Human_Hit_ToSky, Human_Hit_ToSky, 1, 15, 12, true);
  spawnAt(Default_Bullet_obj, *Hit_hitdian);
}

void Player_1::useGrip() {
  if (!Game::IsScene_Catch_obj || !(Hit_on || Firing || Jump_on)) return;
  figure().restart("Fly");
  Firing = true;
  throwOrEscape(5, 4, 100);
  Skill_ReTurn();
}

void Player_1::animate() {
  const bool throughPet = Game::Pet_UseSee_on;
  if (!throughPet && (Hit_on || Firing || Flying || Jump_on)) return;

  const bool moves = isWalking() && !throughPet;
  if (Game::IsScene_Catch_on) {
    figure().play(moves && !isHeldByCatcher() ? "CatchMove" : "Catch");
  } else if (!moves) {
    if (Hook::WaitBack && !throughPet) return;
    figure().play(standingPose());
    FirstHit = false;
    FirstHit_timer = 0;
  } else if (Game::Safe_on || Dir_BackUp) {
    figure().play(Game::Safe_on && IsRun ? "Run" : "Move");
  } else {
    figure().play("Run-" + An_state);
    if (!FirstHit) FirstHit = hasPassed(FirstHit_timer, 1, frameTime() * InstantaneousReaction_speed);
  }
}

void Player_1::runActionClocks() {
  const float time = frameTime() * InstantaneousReaction_speed;
  if (Firing && hasPassed(Firing_timer, kActionSeconds, time)) Firing = false;
  if (Jump_on && hasPassed(Jump_timer, kActionSeconds, time)) Jump_on = false;
  if (Weapon_HitNum != 0 && hasPassed(Weapon_HitNum_timer, 1, time)) Weapon_HitNum = 0;
}
