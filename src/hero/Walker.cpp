#include "hero/Walker.h"

#include "combat/RoleAttributes.h"
#include "core/Game.h"
#include "core/Steering.h"
#include "engine/ui/controls.h"

void Walker::fields(Fields& f) { f("Player_obj", Player_obj); }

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
  ui::Joystick::isMoving() ? On_JoystickMove(ui::Joystick::value()) : On_JoystickMoveEnd();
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
  const Vec2 pad = input::stick();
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
