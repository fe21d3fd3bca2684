// The player looks through the dog's eyes, and his taps, keys and stick steer it in place of the hunter.
#include "hud/Steering.h"
#include "party/dogs/Apc_Pet.h"

namespace {

constexpr float kLinkWeakens = 30, kLinkBreaks = 40;

}  // namespace

bool Apc_Pet::isSteered() const { return Game::Pet_UseSee_on && Game::User_Num == kHunter && !stats().State_Inaction; }

void Apc_Pet::stayLinked() {
  turret.rest(*this);
  if (isSteered()) {
    if (Game::Running_OnClick && Game::KeyCode_Num != kJoystick && hasTappedSpot()) {
      Rot_z = headingTo(Game::Move_TagPos);
      turn(turnRate);
      stride(1);
    }
    if (Game::KeyCode_Num == kKeyboard) steerByKeys();
    play(Game::Running_OnClick || Running_Joystick ? "Move" : "Wait");
  }

  if (toPlayer_V3 > kLinkWeakens && hasPassed(UseSee_timer, 2))
    UI_fire::Tip(UI_fire::Color_White, "接近视野临界点！", object().place(), 1);
  if (toPlayer_V3 <= kLinkBreaks && !stats().State_Inaction) return;
  Game::Pet_UseSee_on = false;
  Game::note("解除链接视野！", 1);
  UI_fire::Say_error_on = true;
}

void Apc_Pet::steerByKeys() {
  const MoveKeys keys;
  const Vec2 pad = padStick();
  Running_Joystick = keys.any() || pad != Vec2{};
  if (!Running_Joystick) return;
  Rot_z = viewAngle() + (pad != Vec2{} ? heading({}, pad) : keys.screenAngle(215));
  turn(turnRate);
  stride(1);
  Game::Running_OnClick = false;
  Game::Move_TagPos = Game::Null_V3;
}

// The stick on the screen turns it at once.
void Apc_Pet::frame() {
  if (Game::KeyCode_Num != kJoystick || Game::ActionStop || !isSteered()) return;
  const Vec2 stick = screenStick();
  const bool wasMoving = std::exchange(Running_Joystick, stick != Vec2{});
  if (Running_Joystick) {
    object().angle(viewAngle() + heading({}, stick));
    stride(length(stick));
  } else if (wasMoving) {
    Game::Running_OnClick = false;
  }
}

// Against an obstacle it only pushes, so that it slides along a wall and never through it.
void Apc_Pet::stride(float throttle) {
  if (stats().IsStay_SceneAndSceneBian_on)
    object().get<Body>().velocity += object().up() * (3 * throttle * Speed * frameTime());
  else
    advance(throttle * Speed);
}

void Apc_Pet::endFinishedWalk() {
  const bool hasArrived = !hasTappedSpot() || distance(object().place(), Game::Move_TagPos) < 0.1f;
  if ((hasArrived && Game::KeyCode_Num != kJoystick) || isPanelOpen()) Game::Running_OnClick = false;
}
