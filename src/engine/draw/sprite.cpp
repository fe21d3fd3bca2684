/*
 * Shows one picture as a flat quad at its object's place. inView() rejects a sprite that is unset,
 * transparent, too small for the camera or out of its sight, and paint() turns pose, offset and
 * flips into a frame for the Painter. Both take the dimensions from extent(). paint() doesn't test
 * for an empty art itself, so it relies on inView() having said no.
 */
#include "engine/draw/sprite.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/draw/painter.h"

namespace engine {

static const ComponentName name("sprite", detail::creatable<Sprite>());

// A picture with less alpha than this changes no pixel.
constexpr float kFaintest = 0.002f;

void Sprite::fields(Fields& f) {
  f("art", art);
  f("size", size);
  f("height", height);
  f("offset", offset);
  f("colour", colour);
  f("additive", additive);
  f("flipX", flipX);
  f("flipY", flipY);
  f("shadow", shadow);
  f("material", material);
}

void Sprite::validate(Problems& problems) { Art::require(problems, art); }

// The name is compared on each call, so art may be assigned at any time and the next call looks
// the new picture up.
Art& Sprite::picture() const {
  if (!picture_ || picture_->name() != art) picture_ = &Art::named(art);
  return *picture_;
}

// With size 3 and height 0, a picture of 200 by 100 pixels measures 3 by 1.5 units; with height 2
// it is stretched to 3 by 2.
Vec2 Sprite::extent() const {
  if (art.empty()) return {size, height};
  const Vec2 canvas = picture().size();
  const float width = size > 0 ? size : canvas.x * kUnitsPerArtPixel;
  return {width, height > 0 ? height : width * canvas.y / canvas.x};
}

void Sprite::showSameAs(const Sprite& other) {
  art = other.art;
  size = other.size;
  height = other.height;
  offset = other.offset;
  flipX = other.flipX;
  flipY = other.flipY;
}

bool Sprite::inView(const Painter& painter) const {
  if (art.empty() || colour.a * fade < kFaintest) return false;
  const Pose& pose = object().pose();
  const float scale = std::max(std::abs(pose.scale.x), std::abs(pose.scale.y));
  const Vec2 whole = extent() * scale;
  if (std::max(whole.x, whole.y) < painter.camera().smallest) return false;
  // One unit more for the way between two steps.
  return painter.sees(pose.place,
                      (whole.x + whole.y) / 2 + (std::abs(offset.x) + std::abs(offset.y)) * scale + shadow + 1);
}

void Sprite::paint(Painter& painter) {
  const Pose pose = object().drawnPose();
  const Frame axes = Frame::of(pose.place, pose.scale * 2, pose.angle);
  const Vec2 half = extent() / 2;
  // A flip negates just the half axis, so the picture is mirrored about its own middle and the
  // offset keeps its side.
  const Frame frame{pose.place + axes.right * offset.x + axes.up * offset.y, axes.right * (flipX ? -half.x : half.x),
                    axes.up * (flipY ? -half.y : half.y)};
  const Color shown = colour.withAlpha(colour.a * fade);
  // The shadow goes first so that the picture covers it, and it takes the faded alpha to vanish
  // together with the picture.
  if (shadow > 0) painter.shadow(picture(), frame, shadow, shown.a);
  if (material.empty())
    painter.picture(picture(), frame, shown, additive);
  else
    painter.repeated(picture(), frame, engine::material(material), shown, additive);
}

}  // namespace engine
