#include "hero/Walker.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_ThrowHit.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "hud/Steering.h"

void Walker::fields(Fields& f) {
  f("Player_obj", Player_obj);
  f("Flying_obj", Flying_obj);
}

RoleAttributes& Walker::stats() const { return object().get<RoleAttributes>(); }

bool Walker::isControlled() const { return Game::Player_obj == object(); }

bool Walker::isWalking() const { return Game::Running_OnClick || Running_Joystick; }

bool Walker::isHeldByCatcher() { return Game::IsScene_Catch_on && Game::IsScene_Catch_IsBeCatch; }

void Walker::push(float forward) { object().get<Body>().velocity += object().up() * forward; }

void Walker::stride(float wanted, float throttle) {
  const Gait now = gait();
  const float time = frameTime() * now.timeFactor;
  if (!now.busy) object().angle(turnToward(object().angle(), Rot_z = wanted, time * Rot_Speed));
  if (!now.attacking && (now.busy || now.dodging)) return;

  const float way = throttle * time * now.speed / (now.attacking ? 3.f : 1.f);
  // Against an obstacle he only pushes, so that he slides along a wall and never through it.
  if (stats().IsStay_SceneAndSceneBian_on)
    push(3 * way);
  else
    walk(object(), object().up() * way);
  if (now.attacking ? !Game::IsFire : !isHeldByCatcher()) straighten();
}

void Walker::walkByStick() {
  if (Game::KeyCode_Num != kJoystick) return;
  const Vec2 stick = screenStick();
  stick != Vec2{} ? On_JoystickMove(stick) : On_JoystickMoveEnd();
}

void Walker::On_JoystickMove(Vec2 stick) {
  Running_Joystick = true;
  stride(viewAngle() + heading({}, stick), length(stick));
}

void Walker::walkToTappedSpot() {
  if (!Game::Running_OnClick || Game::KeyCode_Num == kJoystick || !hasTappedSpot() || gait().busy) return;
  stride(heading(object().place(), Game::Move_TagPos, Rot_z), 1);
}

void Walker::walkByKeys() {
  if (Game::KeyCode_Num != kKeyboard || isHeldByCatcher()) return;
  const MoveKeys keys;
  const Vec2 pad = padStick();
  Running_Joystick = keys.any() || pad != Vec2{};
  Dir_BackUp = Game::KeyCode_8Dir != 0 && keys.down;
  if (!Running_Joystick) {
    KeyCode_Rot_z = object().angle();  // a fight or a door may turn him meanwhile
    return;
  }

  if (pad != Vec2{})
    KeyCode_Rot_z = viewAngle() + heading({}, pad);
  else if (Game::KeyCode_8Dir == 0)
    KeyCode_Rot_z = viewAngle() + keys.screenAngle(225);
  else
    KeyCode_Rot_z += frameTime() * 0.5f * Rot_Speed * gait().timeFactor * float(keys.left - keys.right);
  stride(KeyCode_Rot_z, Dir_BackUp ? -0.5f : 1);
  Game::Running_OnClick = false;
  Game::Move_TagPos = Game::Null_V3;
}

// A step may be longer than the tenth of a unit within which he has arrived.
void Walker::endFinishedWalk() {
  const Gait now = gait();
  const float near = std::max(0.1f, now.speed * now.timeFactor * kStepTime);
  if (Game::KeyCode_Num == kJoystick || !hasTappedSpot() || distance(object().place(), Game::Move_TagPos) < near)
    Game::Running_OnClick = false;
}

// ---- what he does besides ----

void Walker::trackTarget() {
  const Find_TagObj& finder = object().get<Find_TagObj>();
  Tag_obj = finder.Tag_obj;
  toTag_V3 = finder.ToTag_obj_distance;
  if (Tag_obj) Auto_rot_z = heading(object().place(), Tag_obj->place(), Auto_rot_z);
}

// Not while a blow sends him spinning.
bool Walker::hasAim() const {
  const Body& body = object().get<Body>();
  return Game::IsFire && Tag_obj && toTag_V3 <= See_Num && body.freezeRotation && !body.freezePosition;
}

void Walker::faceTarget() {
  if (!hasAim()) return;
  object().angle(Auto_rot_z);
  straighten();
}

void Walker::aimAtTarget() {
  if (hasAim()) Player_obj->angle(Auto_rot_z);
}

void Walker::dash(float speed) {
  stats().Canying_on = true;
  straighten();
  push(speed);
  spawnAt(Flying_obj, object());
}

bool Walker::followTown() {
  if (Game::InTown == InTown_on) return false;
  InTown_on = Game::InTown;
  Body& body = object().get<Body>();
  body.velocity = {};
  body.kind = InTown_on ? Body::Kind::Kinematic : Body::Kind::Dynamic;
  if (InTown_on) {
    Game::Running_OnClick = false;
    Game::Move_TagPos = Game::Null_V3;  // it lies in the area that he leaves
    toTag_V3 = Find_TagObj::Nowhere;
  }
  return true;
}

void Walker::leaveWorld() {
  object().tag(Tag::Scene);
  object().place(Game::Null_V3);
  object().get<Body>().velocity = {};
  toTag_V3 = Find_TagObj::Nowhere;
  BeHit_InOut = false;
  BeHit_InOut_timer = 0;
}

void Walker::feelHit() {
  BeHit_InOut = true;
  BeHit_InOut_timer = 0;
}

void Walker::stayAlert() {
  if (!BeHit_InOut) return;
  Game::IsFire = true;
  UI_fire::tip_on = false;
  UI_fire::tip_timer = 0;
  if (hasPassed(BeHit_InOut_timer, 10)) BeHit_InOut = false;
}

void Walker::showVitals() const {
  const RoleAttributes& own = stats();
  UI_fire::Player_Hp = own.Hp;
  UI_fire::Player_HpMax = own.Hp_max;
  UI_fire::Player_Mp = own.Mp;
  UI_fire::Player_MpMax = own.Mp_max;
  UI_fire::Player_Sp = UI_fire::Player_SpMax = 0;
}

void Walker::dropDisguise() {
  RoleAttributes& own = stats();
  own.IsNeutral = own.IsNeutral_Cancel = false;
  if (std::exchange(own.IsAlpha, false)) Game::note("解除伪装状态");
}

float Walker::paceUnderLoad(float least, float most) {
  const Body* load = Game::IsScene_Catch_obj->find<Body>();
  const float ratio = load ? object().get<Body>().mass / std::max(load->mass, 0.01f) : 0;
  Rot_Speed = ratio * 200;
  return load ? clamp(ratio, least, most) : 0;
}

void Walker::throwOrEscape(float escapeSpeed, float throwSpeed, int leastDamage) {
  Object& held = *Game::IsScene_Catch_obj;
  if (isHeldByCatcher()) {
    object().turn(180);
    dash(escapeSpeed);
  } else if (Body* load = held.find<Body>()) {
    load->velocity += object().up() * throwSpeed;
    if (!Game::Safe_on && !held.find<Bullet_ThrowHit>()) {
      auto& missile = held.add<Bullet_ThrowHit>();
      missile.User_obj = object();
      missile.HitTag = stats().HitTag;
      missile.AtkValue = toInt(load->mass * 5 + float(leastDamage));
    }
  }
  Game::IsScene_Catch_obj = nullptr;
}
