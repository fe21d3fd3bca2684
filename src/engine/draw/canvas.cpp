/*
 * Draws the interface as textured quads: boxes come in logical-screen units and Painter::canvas()
 * turns them into window pixels. Straight-edged pieces go through `paint`, which lays a share of
 * an atlas region over a box, while round fills go through `sector`; both write their corners into
 * the batch that gpu::quad hands out. Text and camera views are passed on to the font code and the
 * Painter. The clips form a stack shared by the whole file, so each pushClip needs its popClip.
 */
#include "engine/draw/canvas.h"

#include <algorithm>

#include "engine/draw/font.h"

namespace engine::canvas {
namespace {

// The clips that were in force before each pushClip, innermost last.
std::vector<Rect> outerClips;
bool stillIsWhole = false;  // no picture was on its way when it was taken

// The tighter side decides the scale: art of 100 by 50 in a box of 200 by 50 is stretched by 2 and
// by 1, so with a canvas scale of 2 the region is asked for at 4.
const atlas::Region& regionFor(Art& art, Rect box) {
  return art.region(std::max(box.width / art.size().x, box.height / art.size().y) * Painter::canvas().scale());
}

Vec2 within(Rect box, Vec2 share) { return Vec2{box.x, box.y} + scaled(box.size(), share); }

// `part` of the region, in shares, over `box`.
void paint(const atlas::Region& region, Rect part, Rect box, Color top, Color bottom) {
  // Slices can come out empty or negative, as the middle of a nineSlice does in a box narrower
  // than two borders; they are dropped, since a negative size would mirror them.
  if (box.width <= 0 || box.height <= 0) return;
  gpu::Vertex* vertex = gpu::quad(region.texture);
  // The corners go round from the top left, the order that the index pattern 0 1 2, 0 2 3 in
  // gpu::open relies on. The bottom pair takes the other colour, and the GPU blends in between.
  for (const Vec2 share : {Vec2{0, 0}, {1, 0}, {1, 1}, {0, 1}})
    *vertex++ = {Painter::canvas().toPixels(within(box, share)), region.at(within(part, share)),
                 gpu::tint(share.y == 0 ? top : bottom)};
}

// In eighths of a turn, each of which ends on the middle or a corner of the box's edge.
void sector(const atlas::Region& region, Rect box, float amount, float sense, Color colour) {
  // Dividing by the larger part of the direction pushes the point out to the edge of the unit
  // square: 0 turns gives (0.5, 0), the middle of the top, and 0.125 clockwise gives (1, 0), the
  // top right corner.
  const auto onEdge = [&](float turns) {
    const Vec2 way{sense * std::sin(turns * 2 * kPi), -std::cos(turns * 2 * kPi)};
    return Vec2{0.5f, 0.5f} + way / (2 * std::max(std::abs(way.x), std::abs(way.y)));
  };
  // An amount of 0.3 makes three wedges, ending at 0.125, 0.25 and 0.3. A longer step would cut
  // across a corner of the box.
  for (float from = 0; from < amount; from += 0.125f) {
    const Vec2 to = onEdge(std::min(from + 0.125f, amount));
    gpu::Vertex* vertex = gpu::quad(region.texture);
    // A wedge is a triangle, so its last corner is given twice and the quad's second half has no
    // area.
    for (const Vec2 share : {Vec2{0.5f, 0.5f}, onEdge(from), to, to})
      *vertex++ = {Painter::canvas().toPixels(within(box, share)), region.at(share), gpu::tint(colour)};
  }
}

}  // namespace

void picture(const std::string& art, Rect box, Color colour, float angle, bool additive) {
  if (art.empty() || colour.a <= 0) return;
  Painter::canvas().picture(Art::named(art), Frame::of(box.centre(), {box.width, -box.height}, -angle), colour,
                            additive);
}

void nineSlice(const std::string& art, Rect box, float border, Color colour) {
  if (art.empty()) return;
  Art& picture = Art::named(art);
  const atlas::Region region = picture.region(Painter::canvas().scale());
  // Held to half the picture, so that slices from opposite sides never overlap in it: a border of
  // 10 on a width of 40 is 0.25, one of 30 becomes 0.5 and leaves no middle.
  const Vec2 edge{std::min(0.5f, border / picture.size().x), std::min(0.5f, border / picture.size().y)};
  const float u[] = {0, edge.x, 1 - edge.x, 1}, v[] = {0, edge.y, 1 - edge.y, 1};
  const float x[] = {box.x, box.x + border, box.x + box.width - border, box.x + box.width};
  const float y[] = {box.y, box.y + border, box.y + box.height - border, box.y + box.height};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      paint(region, {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]},
            {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]}, colour, colour);
}

void partial(const std::string& art, Rect box, Fill fill, float amount, Color colour) {
  // Written this way round so that a NaN is turned away too.
  if (!(amount > 0)) return;
  amount = std::min(amount, 1.f);
  const atlas::Region region = art.empty() ? atlas::white() : regionFor(Art::named(art), box);
  if (fill == Fill::Clockwise || fill == Fill::CounterClockwise)
    return sector(region, box, amount, fill == Fill::Clockwise ? 1 : -1, colour);

  // In the order of the first four fills. The same part is cut from picture and box, so the
  // picture is uncovered, not squeezed: FromRight at 0.25 shows the last quarter in its own place.
  const Rect parts[] = {{0, 0, amount, 1}, {1 - amount, 0, amount, 1}, {0, 1 - amount, 1, amount}, {0, 0, 1, amount}};
  const Rect part = parts[int(fill)];
  const Vec2 corner = within(box, {part.x, part.y});
  paint(region, part, {corner.x, corner.y, box.width * part.width, box.height * part.height}, colour, colour);
}

void rectangle(Rect box, Color colour) { gradient(box, colour, colour); }

void gradient(Rect box, Color top, Color bottom) {
  if (top.a > 0 || bottom.a > 0) paint(atlas::white(), {0, 0, 1, 1}, box, top, bottom);
}

void text(const std::string& text, Rect box, const TextStyle& style, Anchor anchor) {
  // The anchor counts 0, 1, 2, so half of it is the share of free height left above: with 60 to
  // spare, Middle moves the text down by 30 and Bottom by 60. Text that is too tall makes this
  // negative and sticks out at the top.
  const float spare = anchor == Anchor::Top ? 0 : box.height - engine::text::measure(text, style, box.width).y;
  font::paint(Painter::canvas(), text, style, box.width, {box.x, box.y + spare * float(anchor) / 2}, {1, 0}, {0, 1},
              true);
}

void view(const Camera& camera, Rect box) {
  pushClip(box);
  Painter::paintView(camera, Painter::canvas().toPixels(box));
  popClip();
}

void stillView(const Camera& camera, Rect box, bool anew) {
  const Rect exact = Painter::canvas().toPixels(box);
  // Whole pixels, because the kept copy is made of whole pixels and is only reused for exactly the
  // same piece.
  const Rect piece{std::round(exact.x), std::round(exact.y), std::round(exact.width), std::round(exact.height)};
  if (!anew && stillIsWhole && gpu::paintKept(piece)) return;
  // If the count grows while the view is drawn, some art was not ready. That view is not kept, and
  // the next call draws again.
  const int standIns = Art::standIns();
  view(camera, box);
  stillIsWhole = Art::standIns() == standIns;
  if (stillIsWhole) gpu::keep(piece);
}

void pushClip(Rect box) {
  const Rect outer = gpu::clip(), inner = Painter::canvas().toPixels(box);
  outerClips.push_back(outer);
  // The overlap of both boxes: an outer clip from 0 to 100 and an inner one from 80 to 120 leave
  // 80 to 100. Boxes that do not meet give a size of zero, which hides everything.
  const float left = std::max(outer.x, inner.x), top = std::max(outer.y, inner.y);
  gpu::clip({left, top, std::max(0.f, std::min(outer.x + outer.width, inner.x + inner.width) - left),
             std::max(0.f, std::min(outer.y + outer.height, inner.y + inner.height) - top)});
}

void popClip() {
  if (outerClips.empty()) return;
  gpu::clip(outerClips.back());
  outerClips.pop_back();
}

}  // namespace engine::canvas
