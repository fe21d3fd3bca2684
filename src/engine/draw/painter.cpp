/*
 * Maps places of the world or of the logical screen to window pixels and writes textured quads
 * there. A painter holds one linear mapping: an origin, a centre and the pixel ways of one unit
 * along x and y. The picture calls choose a texture fine enough for their size on the window and
 * end in fill(), while band() writes its own quads. paintView() gathers what a camera sees, sorts
 * it and lets each drawable paint itself through one shared painter.
 */
#include "engine/draw/painter.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/draw/drawable.h"

namespace engine {

// The ways are half the size, since they lead from the middle to an edge; a negative width or
// height therefore mirrors the picture.
Frame Frame::of(Vec2 centre, Vec2 size, float angle) {
  const Vec2 up = angle == 0 ? Vec2{0, 1} : direction(angle);
  return {centre, Vec2{up.y, -up.x} * (size.x / 2), up * (size.y / 2)};
}

// sizeIn() serves as half the height of the view: 9 units in a window 720 pixels high give 360 / 9
// = 40 pixels a unit. The least size of 0.01 prevents a division by zero.
Painter::Painter(const Camera& camera, Rect window)
    : camera_(&camera), origin_(window.centre()), scale_(window.height / 2 / std::max(camera.sizeIn(window), 0.01f)) {
  const Pose pose = camera.object().drawnPose();
  const Vec2 up = direction(pose.angle);
  centre_ = pose.place;
  xAxis_ = Vec2{up.y, -up.x} * scale_;
  // The window's y runs down and the world's runs up, so for an unturned camera one unit up
  // becomes {0, -scale_}.
  yAxis_ = Vec2{-up.x, -up.y} * scale_;
  const Vec2 view = window.size() / scale_, slant{std::abs(up.x), std::abs(up.y)};
  // The upright box round the turned view: 16 by 9 units turned by 90 degrees need 9 by 16.
  bounds_ = Rect::around(centre_, {view.x * slant.y + view.y * slant.x, view.x * slant.x + view.y * slant.y});
}

// Here y keeps its direction, and camera_ stays null, so camera() must not be called on such a
// painter.
Painter::Painter(Rect window)
    : origin_{window.x, window.y}, scale_(window.height / screen::size().y), bounds_(screen::whole()) {
  xAxis_ = {scale_, 0};
  yAxis_ = {0, scale_};
}

Painter& Painter::canvas() {
  static Painter painter(screen::whole());
  return painter;
}

void Painter::paintView(const Camera& camera, Rect window) {
  struct Entry {
    float depth;
    std::uint64_t serial;
    Drawable* drawable;
  };
  // Kept between calls for its storage, so no paint() may lead back into paintView().
  static std::vector<Entry> seen;
  seen.clear();
  Painter painter(camera, window);
  for (Drawable* drawable : Drawable::all())
    if (drawable->inView(painter) && camera.sees(drawable->object()))
      seen.push_back({drawable->object().depth(), drawable->serial(), drawable});
  // std::sort may reorder equals, so the serial decides between equal depths and keeps their order
  // the same from frame to frame.
  std::sort(seen.begin(), seen.end(), [](const Entry& a, const Entry& b) {
    return a.depth != b.depth ? a.depth > b.depth : a.serial < b.serial;
  });

  if (camera.background.a > 0) gpu::clear(camera.background);
  const Art::Hurry hurry;
  for (const Entry& entry : seen) entry.drawable->paint(painter);
}

Rect Painter::toPixels(Rect box) const {
  const Vec2 corner = toPixels(Vec2{box.x, box.y});
  return {corner.x, corner.y, box.width * scale_, box.height * scale_};
}

// Pixels for one unit of the picture's own size, along the more demanding axis. A picture 64 wide
// in a frame 2 units wide at 40 pixels a unit needs 2 * 40 * 1 / 64 = 1.25.
float Painter::scaleFor(const Art& art, const Frame& frame) const {
  const Vec2 size = art.size();
  return 2 * scale_ *
         std::sqrt(
             std::max(squaredLength(frame.right) / (size.x * size.x), squaredLength(frame.up) / (size.y * size.y)));
}

void Painter::fill(const atlas::Region& region, const Frame& frame, gpu::Tint tint) {
  const Vec2 centre = toPixels(frame.centre), right = wayInPixels(frame.right), up = wayInPixels(frame.up);
  gpu::Vertex* corners = gpu::quad(region.texture);
  corners[0] = {centre - right + up, region.from, tint};
  corners[1] = {centre + right + up, {region.to.x, region.from.y}, tint};
  corners[2] = {centre + right - up, region.to, tint};
  corners[3] = {centre - right - up, {region.from.x, region.to.y}, tint};
}

void Painter::picture(Art& art, const Frame& frame, Color colour, bool additive) {
  fill(art.region(scaleFor(art, frame)), frame, gpu::tint(colour, additive));
}

void Painter::repeated(Art& art, const Frame& frame, const Material& material, Color colour, bool additive) {
  // The offset counts from the lower left, like the world.
  const Vec2 from{material.offset.x, 1 - material.offset.y - material.tiling.y};
  // Each repeat fills only a part of the frame, so four across need a quarter of the fineness.
  const float repeats = std::max({std::abs(material.tiling.x), std::abs(material.tiling.y), 1.f});
  fill({art.repeating(scaleFor(art, frame) / repeats), from, from + material.tiling}, frame,
       gpu::tint(colour, additive));
}

void Painter::shadow(Art& art, const Frame& frame, float fall, float alpha) {
  if (camera_ && camera_->smallest > 0) return;  // maps do without
  const Art::Shadow& shadow = art.shadow();
  fill(shadow.region, {frame.centre + Vec2{fall, -fall}, frame.right * shadow.growth.x, frame.up * shadow.growth.y},
       {0, 0, 0, clamp(alpha, 0, 1) / 3});
}

void Painter::band(Art& art, std::span<const Rib> ribs, bool repeats, bool additive) {
  if (ribs.size() < 2) return;
  float widest = 0;
  for (const Rib& rib : ribs) widest = std::max(widest, rib.width);
  const float fineness = widest * scale_ / art.size().y;
  const atlas::Region region = repeats ? atlas::Region{art.repeating(fineness), {0, 0}, {1, 1}} : art.region(fineness);

  gpu::Vertex left{}, right{};
  for (std::size_t i = 0; i < ribs.size(); ++i) {
    const Rib& rib = ribs[i];
    const Vec2 before = ribs[i > 0 ? i - 1 : i].place, after = ribs[std::min(i + 1, ribs.size() - 1)].place;
    // The mean of the ways in and out. Both neighbouring quads share the cross-section built on
    // it, so a bend shows no gap.
    const Vec2 ahead = normalized(normalized(rib.place - before) + normalized(after - rib.place));
    const Vec2 side = Vec2{-ahead.y, ahead.x} * (rib.width / 2);
    const gpu::Tint tint = gpu::tint(rib.colour, additive);
    const gpu::Vertex nextLeft{toPixels(rib.place + side), region.at({rib.along, 0}), tint};
    const gpu::Vertex nextRight{toPixels(rib.place - side), region.at({rib.along, 1}), tint};
    if (i > 0 && sees(rib.place, distance(before, rib.place) + widest)) {
      gpu::Vertex* corners = gpu::quad(region.texture);
      corners[0] = left, corners[1] = nextLeft, corners[2] = nextRight, corners[3] = right;
    }
    // Kept even when the quad was out of view, because the next one starts from these corners.
    left = nextLeft, right = nextRight;
  }
}

}  // namespace engine
