#pragma once
// What everything that the player steers asks of the controls.

#include <algorithm>
#include <array>
#include <utility>

#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/input.h"
#include "engine/ui/controls.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/UI_2Jqv.h"

// Stick and keys speak of the screen, which may be turned.
inline float viewAngle() { return UI_fire::Camera_Tag ? UI_fire::Camera_Tag->angle() : 0; }

inline bool hasTappedSpot() { return Game::Move_TagPos != Game::Null_V3 && Game::Move_TagPos != Game::Zero_V3; }

// A menu or a conversation has taken the player's hands off the controls.
inline bool areHandsFull() { return UI_fire::UI_open || UI_2Jqv::on || UI_NpcSay::NpcSay_on; }

// Nor does he go on to a tapped spot then, or under a notice, which leaves him stick and keys.
inline bool isPanelOpen() { return areHandsFull() || UI_All::Panel_3Jqv_Tip_on; }

// The player still holds what moved another body. It moves nobody until he has let go, turned the stick elsewhere or
// pressed another key.
inline bool isGripStale = false;

inline Vec2 padStick() { return isGripStale ? Vec2{} : input::stick(); }
inline Vec2 screenStick() { return isGripStale ? Vec2{} : engine::ui::Joystick::value(); }

struct MoveKeys {
  bool up = isHeld(UI_2Jqv_SetKeyCode::Move_Up);
  bool down = isHeld(UI_2Jqv_SetKeyCode::Move_Down);
  bool left = isHeld(UI_2Jqv_SetKeyCode::Move_Left);
  bool right = isHeld(UI_2Jqv_SetKeyCode::Move_Right);

  bool any() const { return up || down || left || right; }
  static bool anyWentDown() {
    using Keys = UI_2Jqv_SetKeyCode;
    return std::ranges::any_of(std::array{Keys::Move_Up, Keys::Move_Down, Keys::Move_Left, Keys::Move_Right},
                               input::wentDown);
  }
  // Vehicles and people differ in their heading for down and right.
  float screenAngle(float downRight) const {
    if (up && left) return 45;
    if (up && right) return 315;
    if (down && left) return 135;
    if (down && right) return downRight;
    return right ? 270 : down ? 180 : left ? 90 : 0;
  }

 private:
  static bool isHeld(Key key) { return !isGripStale && input::isDown(key); }
};

inline bool holdsControls() { return MoveKeys().any() || padStick() != Vec2{} || screenStick() != Vec2{}; }

// Once a frame.
inline void followGrip(bool changesBody) {
  constexpr float kSameWay = 0.87f;  // the cosine of 30°
  static Vec2 oldStick;
  const bool wasStale = std::exchange(isGripStale, false);
  const Vec2 stick = screenStick() == Vec2{} ? padStick() : screenStick();
  if (changesBody) oldStick = stick;
  const bool pointsElsewhere = dot(stick, oldStick) < kSameWay * length(stick) * length(oldStick);
  isGripStale = (changesBody || wasStale) && holdsControls() && !pointsElsewhere && !MoveKeys::anyWentDown();
}
