#include "core/view/ShakeCamera.h"

#include <algorithm>

#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/sprite.h"
#include "engine/platform.h"
#include "hud/UI_fire.h"

COMPONENT(ShakeCamera);

namespace {

constexpr float kStrongest = 5, kWeakest = 100;

// A point in a ball of radius 1, seen from above. Its dice are its own: a shake never changes the course of a fight.
Vec2 randomOffset() {
  static Dice dice;
  for (;;) {
    const Vec2 offset{dice.between(-1, 1), dice.between(-1, 1)};
    const float height = dice.between(-1, 1);
    if (squaredLength(offset) + height * height <= 1) return offset;
  }
}

}  // namespace

void ShakeCamera::SetZhendong(bool noOverlay, float strength, float seconds) {
  Zhendong = true;
  timer = 0;
  timerMax = seconds;
  Heidi_off = Heidi_off && noOverlay;
  if (strength < Value) Value = clamp(strength, kStrongest, kWeakest);
}

void ShakeCamera::fields(Fields& f) {
  f("Mount_obj", Mount_obj);
  f("Power_heidi", Power_heidi);
  f("RadialBlur_obj", RadialBlur_obj);
}

// The blow that ended the last life must not greet the next.
void ShakeCamera::started() {
  Zhendong = false;
  rest();
}

void ShakeCamera::lateFrame() {
  // A conversation stops the world but not the shakes, which are part of what it tells.
  const bool talking = UI_NpcSay::NpcSay_on && !Game::Dead;
  if (UI_fire::UI_open || (Game::ActionStop && !talking)) return;
  if (Zhendong)
    shake(talking ? realFrameTime() : frameTime());
  else
    rest();
}

void ShakeCamera::shake(float seconds) {
  offsetMount(randomOffset() / Value);
  if (!Heidi_off) Power_heidi->get<Sprite>().colour = {1, 1, 1, 0.5f};
  if (UI_fire::ZhenDong_Open == 1) platform::vibrate();
  if (hasPassed(timer, timerMax, seconds)) Zhendong = false;
  if (RadialBlur_obj && (Value <= 8 || Value >= 80)) RadialBlur_obj->activate(Value <= 8);
  Value = std::min(Value + 3 * seconds, kWeakest);
}

void ShakeCamera::rest() {
  offsetMount({});
  Heidi_off = true;
  Value = kWeakest;
  Power_heidi->get<Sprite>().colour = {1, 1, 1, 0};
  if (RadialBlur_obj) RadialBlur_obj->activate(false);
}

void ShakeCamera::offsetMount(Vec2 offset) {
  Mount_obj->localPlace(Mount_obj->localPlace() - deltaPos + offset);
  deltaPos = offset;
}
