#include "engine/draw/light.h"

#include "engine/draw/camera.h"
#include "engine/draw/painter.h"
#include "engine/world.h"

namespace engine {

static const ComponentName lightName("light", detail::creatable<Light>());
static const ComponentName darknessName("darkness", detail::creatable<Darkness>());

void Light::fields(Fields& f) {
  f("radius", radius);
  f("colour", colour);
  f("cone", cone);
  f("flicker", flicker);
}

void Light::shine(Painter& painter) {
  const Pose pose = object().drawnPose();
  const float reach = radius * std::abs(pose.scale.y);
  if (!painter.sees(pose.place, reach)) return;

  const double time = gameTime() + double(serial()) * 1.7;
  const float waver = float(std::sin(time * 11) + std::sin(time * 17.3) + 2) / 4;
  const Color strength = colour.withAlpha(colour.a * (1 - flicker * waver));
  static Art &pool = Art::named("pool"), &headlight = Art::named("cone");
  if (cone)
    painter.picture(headlight, Frame::of(pose.place + direction(pose.angle) * (reach / 2), {reach, reach}, pose.angle),
                    strength);
  else
    painter.picture(pool, Frame::of(pose.place, Vec2{reach, reach} * 2, 0), strength);
}

void Darkness::fields(Fields& f) {
  Sprite::fields(f);
  f("tint", tint);
  f("clear", clear);
}

void Darkness::paint(Painter& painter) {
  gpu::beginLights(mix(Color{}, tint, colour.a * fade));
  if (clear > 0) {
    // The pool is at half its strength where the clear circle ends.
    const Pose pose = object().drawnPose();
    const float across = 2.9f * clear * std::abs(pose.scale.y);
    painter.picture(Art::named("pool"), Frame::of(pose.place, {across, across}, 0), {});
  }
  if (painter.camera().smallest == 0)  // on a map, lights would pass for markers
    for (Drawable* drawable : all()) drawable->shine(painter);
  gpu::endLights();
}

}  // namespace engine
