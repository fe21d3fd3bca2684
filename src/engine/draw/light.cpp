/*
 * Lays darkness over the picture and lets lamps cut through it. Darkness does the driving: it
 * opens the light layer, adds its own clear circle, asks each drawable to shine, and closes the
 * layer, which multiplies the picture. Lamps paint nothing on their own turn; their glow is added
 * in a second round, after the layer is closed, or it would be multiplied too.
 */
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

void Light::glow(Painter& painter, float strength) { cast(painter, cone ? strength / 2 : strength, true); }

void Light::cast(Painter& painter, float share, bool additive) {
  const Pose pose = object().drawnPose();
  const float reach = radius * std::abs(pose.scale.y);
  if (!painter.sees(pose.place, reach)) return;

  const double time = gameTime() + double(serial()) * 1.7;
  // Runs from 0 to 1, so a flicker of 0.3 takes away up to 30 percent. The serial number in the
  // time keeps lamps from wavering in step.
  const float waver = float(std::sin(time * 11) + std::sin(time * 17.3) + 2) / 4;
  // A glow is the light's colour at its purest, and gathers round the source.
  const Color strength = (additive ? colour * colour : colour).withAlpha(share * colour.a * (1 - flicker * waver));
  static Art &pool = Art::named("pool"), &halo = Art::named("soft"), &headlight = Art::named("cone");
  // The cone's picture is centred half a reach ahead, which puts the lamp at its near edge; round
  // ones are centred on the lamp and two reaches wide.
  if (cone)
    painter.picture(headlight, Frame::of(pose.place + direction(pose.angle) * (reach / 2), {reach, reach}, pose.angle),
                    strength, additive);
  else
    painter.picture(additive ? halo : pool, Frame::of(pose.place, Vec2{reach, reach} * 2, 0), strength, additive);
}

void Darkness::fields(Fields& f) {
  Sprite::fields(f);
  f("tint", tint);
  f("clear", clear);
  f("sight", sight);
  f("deepestAt", deepestAt);
  f("haze", haze);
  f("glow", glow);
}

void Darkness::paint(Painter& painter) {
  const float alpha = colour.a * fade;
  // With deepestAt 0.8, an alpha of 0.4 already gives 0.82. The clamp keeps the base of the power
  // from going negative.
  const float strength = deepestAt > 0 ? 1 - std::pow(1 - clamp(alpha / deepestAt, 0.f, 1.f), 2.5f) : alpha;
  gpu::beginLights(mix(Color{}, tint, strength));
  if (clear > 0) {
    // The pool is at half its strength where the clear circle ends.
    const Pose pose = object().drawnPose();
    const float across = 2.9f * clear * std::abs(pose.scale.y);
    painter.picture(Art::named("pool"), Frame::of(pose.place, {across, across}, 0), sight);
  }
  const bool lit = painter.camera().smallest == 0;  // on a map, lights would pass for markers
  // Goes through all drawables, in view or not; a lamp out of sight drops out in cast.
  if (lit)
    for (Drawable* drawable : all()) drawable->shine(painter);
  gpu::endLights(mix(Color{0, 0, 0, 1}, haze, strength));
  if (!lit || glow <= 0) return;
  for (Drawable* drawable : all())
    if (auto* light = dynamic_cast<Light*>(drawable)) light->glow(painter, glow * strength);
}

}  // namespace engine
