// How fast the own tank drives and turns in this frame, with all that its engine and its control system add.
#include <algorithm>

#include "combat/aim/Sides.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "vehicles/Player.h"

namespace {

// Swings a remembered direction by a share of the angle toward a new one.
Vec2 swing(Vec2 from, Vec2 to, float share) {
  if (from == Vec2{}) return to;
  return rotated(from, angleBetween(heading({}, from), heading({}, to)) * clamp(share, 0, 1));
}

}  // namespace

float Player::forwardSpeed(float base) const {
  return (Auto_MoveSpeed_value + base) * MoveSpeed_rate * Move_Speed_InHit * Change_MoveSpeed *
         MoveSpeed_StartAcceleration_value * Power_Strengthen_Value * (MoveRateUp_all + 1);
}

void Player::updateSpeeds() {
  cruise();
  shiftGearbox(SpeedStart, SpeedMax);
  weighArmour(OverloadOperation_on);
  runAuxiliaryEngine(MoveSpeed_min);
  burstFromStandstill(MoveSpeed_StartAcceleration_on);
  runAfterburner();
  if (PerfectDrift_on) drift();

  const float base = Move_SpeedValue + float(MoveUp_all);
  Move_Speed = isLabouring() ? forwardSpeed(base * 0.5f) * SpOverload : forwardSpeed(base);
  if (Game::BackUp != Skill_R_tip) Auto_MoveSpeed_value = 0;
  changeGear(2, clamp(0.5f, MoveSpeed_min, 1));
  refreshAttacks();
}

// The faster the engine, the nimbler the hull; speed that it has gathered by cruising takes that away again.
float Player::hullTurnSpeed(float cruising) const {
  const float agility = Move_SpeedValue * 0.5f;
  return Rot_Speed_InHit * SpOverload * (clamp(agility - cruising, -0.8f, agility) + 1) * 100;
}

void Player::cruise() {
  bool atTopSpeed = false;
  if (!Auto_MoveSpeed_on || !engineWorks()) {
    MoveRot_Speed = hullTurnSpeed(0);
    Auto_MoveSpeed_value = 0;
  } else {
    const bool straight = !Game::BackUp && rollsFreely() && isWithinAngle(Auto_MoveSpeed_up, object().up(), 30);
    const float gain = frameTime() * Move_SpeedValue * (straight ? 0.15f : -0.8f);
    Auto_MoveSpeed_value = clamp(Auto_MoveSpeed_value + gain, 0, Move_SpeedValue);
    if (!straight) MoveRot_Speed = hullTurnSpeed(Auto_MoveSpeed_value);
    atTopSpeed = straight && Auto_MoveSpeed_value >= std::max(3.f, Move_SpeedValue);
    Auto_MoveSpeed_up = swing(Auto_MoveSpeed_up, object().up(), frameTime() * 0.5f);
  }
  showAttached(Auto_MoveSpeed_effect_obj, "Prefabs/Auto_MoveSpeed_Effect_obj", atTopSpeed);
}

void Player::runAfterburner() {
  const bool charged = Power_Strengthen_on && engineWorks() && Power_Strengthen_ValueUp > 99;
  Power_Strengthen_Value = charged ? Power_Strengthen_SpeedMax : 1;
  Power_Strengthen_buff_on = charged && rollsFreely();
  showAttached(Power_Strengthen_effect_obj, "Prefabs/Power_Strengthen_effect_obj", Power_Strengthen_buff_on);
  if (charged && (Hitting || Game::Player_Sniper)) Power_Strengthen_ValueUp = 0;
}

void Player::drift() {
  if (PerfectDrift_can && !Game::BackUp && rollsFreely() && !isWithinAngle(PerfectDrift_up, direction(Rot_z), 100)) {
    PerfectDrift_can = false;
    // What it drives does not show in its body's velocity, which is only what it slides besides.
    const float speed = Move_Speed + length(object().get<Body>().velocity);
    if (Move_Speed >= 3 || speed >= 6 || Auto_MoveSpeed_value >= std::max(3.f, Move_SpeedValue)) beginDrift(speed);
  }
  PerfectDrift_up = swing(PerfectDrift_up, object().up(), frameTime());
  if (!PerfectDrift_ing) return;

  stats().Canying_on = true;
  PerfectDrift_up = Auto_MoveSpeed_up = object().up();
  PerfectDrift_BeFore = object().place();
  MoveRot_Speed = 2 * hullTurnSpeed(0);
}

void Player::beginDrift(float speed) {
  PerfectDrift_ing = true;
  PerfectDrift_magnitude = speed;
  Game::BulletTime_on = true;
  Game::BulletTime = 0.1f;
  stats().SuperArmor_value = 4;
  if (!object().find<Buff_EarthquakeUp>()) object().add<Buff_EarthquakeUp>().Input({.peak = 1.01f, .rise = 0.2f});
}

// Eight units of unbroken forward driving earn the next drift.
void Player::earnDrift() {
  if (!PerfectDrift_on || PerfectDrift_can || PerfectDrift_ing) return;
  if (Game::BackUp || !engineWorks() || !rollsFreely() || PerfectDrift_BeFore == Vec2{})
    PerfectDrift_BeFore = object().place();
  PerfectDrift_can = distance(object().place(), PerfectDrift_BeFore) >= 8;
}

void Player::endDrift() {
  if (!PerfectDrift_ing || !hasPassed(PerfectDrift_ing_timer, 0.3f)) return;
  PerfectDrift_ing = false;
  object().get<Body>().velocity += object().up() * PerfectDrift_magnitude;
}

void Player::showAttached(Ref<Object>& effect, const char* path, bool shown) {
  if (shown && !effect) effect = instantiateIn(load(path), object());
  if (effect) effect->activate(shown);
}
