/*
 * Gives flat pictures height by moving them away from the middle of the view, the more the higher
 * they are.
 */
#include "units/Storey.h"

#include <algorithm>

#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "engine/draw/draw.h"

COMPONENT(Storey);

Vec2 seenAt(Vec2 place, float height) {
  const Vec2 aside = place - MainCamera::MainCamera_Pos;
  // At height 4 a place 10 from the middle moves by 0.6. From 15 outward the shift stays at 0.9,
  // and the inner maximum prevents a division by zero.
  return place + aside * (0.015f * height * std::min(1.f, 15 / std::max(length(aside), 1.f)));
}

void Storey::fields(Fields& f) {
  f("height", height);
  f("risen", risen);
  f("roof", roof);
}

void Storey::started() {
  home = object().localPlace();
  if (const auto* picture = object().find<Sprite>()) shadow = picture->shadow;
}

void Storey::lateFrame() {
  // Reckoned from home each time, so the shifts don't add up.
  object().place(seenAt(object().parent()->toWorld(home), height * risen));
  if (auto* picture = object().find<Sprite>()) picture->shadow = shadow * risen;
  if (!roof) return;
  opacity = moveToward(opacity, roof->contains(Game::Player_Pos) ? 0.12f : 1, 2 * frameTime());
  object().eachBelow<Sprite>([&](Sprite& picture) { picture.fade = opacity; });
}
