// The three ways to steer a vehicle (a tap on the ground, the stick, the keys) and its gear change.
#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/ui/controls.h"
#include "hud/Steering.h"
#include "hud/UI_fire.h"
#include "units/Fighter.h"
#include "vehicles/Player_Ship.h"
#include "vehicles/Vehicle.h"

void Vehicle::step() {
  if (Game::ActionStop || Dead || !isDriven() || stats().State_Inaction || isMoored()) return;
  trackTarget();
  recoverFromRecoil();
  if (Move_Disable && hasPassed(Move_Disable_timer, 1)) Move_Disable = false;
  if (!Game::IsFire && stats().Hp > 0) mend();
  workFittings();
  driveToTappedSpot();
  aimTurrets();
  driveByKeys();
}

void Vehicle::trackTarget() {
  const Find_TagObj& finder = object().get<Find_TagObj>();
  Tag_obj = finder.Tag_obj;
  toTag_V3 = finder.ToTag_obj_distance;
  Sniper_Distance = Find_TagObj::Nowhere;
  if (!Tag_obj) return;
  Tag_V3 = Tag_obj->place();
  Sniper_Distance = distance(object().place(), Tag_V3);
}

bool Vehicle::aimsAtTarget() const {
  return Tag_obj && (Game::IsFire ? !stats().Debuff_Auto_on && toTag_V3 <= See_Num : isTargetInView());
}

float Vehicle::turretStep(bool aims) const {
  return frameTime() * Rot_Speed * Rot_Speed_InHit * (!aims ? 0.5f : Game::IsFire && Game::Player_Sniper ? 1.5f : 1);
}

bool Vehicle::canMove() const {
  return !Move_Disable && !isMoored() && !Game::Player_Sniper && !stats().Debuff_Engine_on;
}

bool Vehicle::takesOrders() const {
  return isDriven() && !Dead && !Game::ActionStop && !Game::InTown && !stats().State_Inaction && canMove();
}

float Vehicle::turnStep() const { return frameTime() * MoveRot_Speed * clamp(MoveSpeed_rate, 0, 1); }

float Vehicle::pointingStep() const { return traits.slowingHampersPointing ? turnStep() : frameTime() * MoveRot_Speed; }

void Vehicle::turnHull(float most) { object().angle(turnToward(object().angle(), Rot_z, most)); }

void Vehicle::advance(float distance) {
  const Vec2 way = object().up() * (Game::BackUp ? -distance : distance);
  // Against an obstacle it only pushes, so that it slides along a wall and never through it.
  if (stats().IsStay_SceneAndSceneBian_on)
    object().get<Body>().velocity += way;
  else
    walk(object(), way);
}

void Vehicle::driveToTappedSpot() {
  if (!Game::Running_OnClick || !canMove()) return;
  if (Game::KeyCode_Num != kJoystick && Game::Running_ByOutDian_timer <= 0 && hasTappedSpot()) steerForTappedSpot();
  advance(frameTime() * Move_Speed);
}

// A ship's turning circle is wide: it would sail round a spot inside it for ever, and never come close.
void Vehicle::steerForTappedSpot() {
  const bool isNew = std::exchange(MovePos_Now, Game::Move_TagPos) != Game::Move_TagPos;
  if (isNew) turnedForSpot = 0;
  const bool circles = !isNew && (distance(object().place(), MovePos_Now) <= 1 || turnedForSpot > 180);
  MoveRot_SpeedUp = circles ? MoveRot_SpeedUp + frameTime() : 1;

  const float before = object().angle();
  Rot_z = heading(object().place(), MovePos_Now, Rot_z);
  turnHull(pointingStep() * traits.tapTurning * MoveRot_SpeedUp);
  turnedForSpot += std::abs(angleBetween(before, object().angle()));
}

void Vehicle::driveByKeys() {
  if (Game::KeyCode_Num != kKeyboard || !takesOrders()) return;
  const MoveKeys keys;
  const Vec2 pad = padStick();
  if (!keys.any() && pad == Vec2{}) {
    KeyCode_Rot_z = object().angle();  // a tapped spot or a parking place may have turned it
    return letGoOfControls();
  }

  if (Game::KeyCode_8Dir != 0) {
    if (keys.up) Game::BackUp = false;
    if (keys.down) Game::BackUp = true;
    KeyCode_Rot_z += turnStep() * float(keys.left - keys.right);
  } else if (keys.any()) {
    KeyCode_Rot_z = viewAngle() + keys.screenAngle(215);
  }
  if (pad != Vec2{}) {
    GetAxis_Pos = pad;
    KeyCode_Rot_z = viewAngle() + heading({}, pad);
  }
  driveToward(KeyCode_Rot_z, turnStep(), 1);
  Game::Running_OnClick = false;
  Game::Move_TagPos = Game::Null_V3;
}

void Vehicle::driveByStick() {
  if (ui::Joystick::justReleased() && isDriven()) {
    if (Running_Joystick) Game::Running_OnClick = false;
    letGoOfControls();
  }
  const Vec2 stick = screenStick();
  if (stick == Vec2{} || Game::KeyCode_Num != kJoystick || Game::Running_OnClick || !takesOrders()) return;
  driveToward(viewAngle() + heading({}, stick), pointingStep(), length(stick));
}

void Vehicle::driveToward(float wanted, float turn, float throttle) {
  Rot_z = wanted;
  turnHull(turn);
  (Game::BackUp ? Running_Back : Running_Joystick) = true;
  advance(throttle * frameTime() * Move_Speed);
}

void Vehicle::endFinishedTapDrive() {
  if (!Game::Running_OnClick) return;
  if (Game::KeyCode_Num == kJoystick) {
    if (hasPassed(Running_Off_Key_timer, 1)) Game::Running_OnClick = false;
  } else if (Game::Running_ByOutDian_timer <= 0) {
    if (hasTappedSpot() && distance(object().place(), Game::Move_TagPos) >= 0.1f) return;
    Game::Running_OnClick = false;
    Game::Move_TagPos = Game::Null_V3;
  }
}

void Vehicle::driveOutOfGate() {
  if (Game::Running_ByOutDian_timer <= 0) return;
  // Whoever is slower than the first tank takes longer, or he would come to rest on a ship's gangway.
  Game::Running_ByOutDian_timer -= frameTime() * clamp(Move_Speed / 1.2f, 0.5f, 1);
  object().angle(Game::Running_ByOutDian_Rot);
  KeyCode_Rot_z = Game::Running_ByOutDian_Rot;
  object().get<Body>().mass = 100'000;  // nobody blocks the gate
}

void Vehicle::changeGear(float braking, float reverseFactor) {
  const float braked = braking * frameTime();
  if (MoveSpeed_SlowDown > 0) {
    MoveSpeed_SlowDown -= braked;
    Move_Speed = -MoveSpeed_SlowDown;
  }
  if (!isDriving()) MoveSpeed_Before = std::max(MoveSpeed_Before - braked, 0.f);

  if (Game::BackUp != Skill_R_tip) {
    Skill_R_tip = Game::BackUp;
    MoveSpeed_SlowDown = traits.alive ? 0 : MoveSpeed_Before;
    MoveSpeed_Before = 0;
    UI_fire::Tip(UI_fire::Color_White, !traits.alive ? "换挡" : Game::BackUp ? "后退" : "前进", object().place(), 2);
    lurch();
  } else if (isDriving()) {
    MoveSpeed_Before = moveToward(MoveSpeed_Before, Move_Speed, 2 * frameTime());
  }

  if (RunToEnd && !isDriving()) lurch();
  RunToEnd = isDriving();
  if (Game::BackUp && MoveSpeed_SlowDown <= 0) Move_Speed *= reverseFactor;
}

// What is left of the old gear's speed carries it on a little.
void Vehicle::lurch() {
  if (MoveSpeed_SlowDown <= 0) return;
  object().get<Body>().velocity += object().up() * (Game::BackUp ? MoveSpeed_SlowDown / 5 : -MoveSpeed_SlowDown / 5);
}

void Vehicle::contactStay(const Contact& contact) {
  if (!isDriven() || !Game::inTank() || Dead) return;
  // It may arrive in an area just where the other one is parked, and nothing would drive them apart.
  if (const Vec2 place = object().place();
      contact.solid() && contact.object.find<Vehicle>() && contact.other.contains(place)) {
    object().move(object().up() * 2);
    return keepWithinWalls(object(), place);
  }

  // A tank on a gangway is offered that ship.
  if (contact.solid() || Game::IsRideUse_obj || Game::Pet_UseSee_on) return;
  const Player_Ship_Pos* gangway = contact.object.find<Player_Ship_Pos>();
  if (!gangway || !gangway->IsCanRideUse || stats().State_Inaction) return;
  if (!gangway->Ship_obj->get<RoleAttributes>().Debuff_TankNoDown_on) Game::IsRideUse_obj = gangway->Ship_obj;
}
