/*
 * Draws bands through a row of ribs, each with a place, a width, a colour and the way covered so
 * far. A line builds its ribs afresh from its points at each paint. A trail gathers marks as its
 * object moves, in advance, and paints them from newest to oldest. Both end in paintBand, which
 * turns the way into texture positions.
 */
#include "engine/draw/line.h"

#include "engine/draw/painter.h"

namespace engine {

static const ComponentName lineName("line", detail::creatable<Line>());
static const ComponentName trailName("trail", detail::creatable<Trail>());

void Ribbon::fields(Fields& f) {
  f("art", art);
  f("width", width);
  f("endWidth", endWidth);
  f("colour", colour);
  f("endColour", endColour);
  f("additive", additive);
  f("tile", tile);
  f("material", material);
}

void Ribbon::validate(Problems& problems) { Art::require(problems, art); }

// Overwrites `along` in the ribs it is given, so a list can be painted just once.
void Ribbon::paintBand(Painter& painter, std::vector<Rib>& ribs) const {
  if (ribs.size() < 2) return;
  // A trail's ribs run backward, so `whole` may be negative. The signs cancel: from 6 to 2, a rib
  // at 4 lies at 0.5. With a `tile` of 2 it lies at 2, whatever the ends are, so the pattern stays
  // put while a trail shortens.
  const float first = ribs.front().along, whole = ribs.back().along - first;
  if (whole == 0) return;
  const Material repeat = material.empty() ? Material{} : engine::material(material);
  for (Rib& rib : ribs)
    rib.along = (tile > 0 ? rib.along / tile : (rib.along - first) / whole) * repeat.tiling.x + repeat.offset.x;
  painter.band(Art::named(art.empty() ? "band" : art), ribs, tile > 0 || !material.empty(), additive);
}

void Line::fields(Fields& f) {
  Ribbon::fields(f);
  f("points", points);
  f("local", local);
}

void Line::paint(Painter& painter) {
  const Pose pose = object().drawnPose();
  std::vector<Rib> ribs;
  float way = 0;
  for (const Vec2 point : points) {
    const Vec2 place = local ? pose.place + rotated(scaled(point, pose.scale), pose.angle) : point;
    if (!ribs.empty()) way += distance(ribs.back().place, place);
    ribs.push_back({place, width, colour, way});
  }
  // No points, or all in one place: the shares below would divide by zero. They need the whole
  // length, hence the second loop.
  if (way == 0) return;
  for (Rib& rib : ribs) {
    rib.width = mix(width, lastWidth(), rib.along / way);
    rib.colour = mix(colour, lastColour(), rib.along / way);
  }
  paintBand(painter, ribs);
}

void Trail::fields(Fields& f) {
  Ribbon::fields(f);
  f("seconds", seconds);
  f("spacing", spacing);
  f("emitting", emitting);
}

void Trail::disabled() {
  Ribbon::disabled();
  clear();
}

// The oldest mark goes when the one after it has expired, so the last stretch stays until both its
// ends are too old.
void Trail::advance(float elapsed) {
  constexpr float kJump = 8;  // farther in one frame, and it was put there
  clock_ += elapsed;
  while (!marks_.empty() && clock_ - marks_[marks_.size() > 1 ? 1 : 0].born > seconds) marks_.pop_front();
  // Comes after the removal, so old marks still fade while nothing new is added; the next mark
  // then starts a separate piece.
  if (!emitting) {
    broken_ = true;
    return;
  }
  const Vec2 place = object().drawnPose().place;
  const float gap = marks_.empty() ? 0 : distance(marks_.back().place, place);
  if (marks_.empty() || broken_ || gap > kJump)
    marks_.push_back({place, clock_, 0, false});
  else if (gap >= spacing)
    marks_.push_back({place, clock_, marks_.back().way + gap, true});
  broken_ = false;
}

void Trail::paint(Painter& painter) {
  if (marks_.empty()) return;
  const Color last = endColour.a < 0 ? colour.withAlpha(0) : endColour;
  std::vector<Rib> ribs;
  const Vec2 head = object().drawnPose().place;
  const float ahead = distance(marks_.back().place, head);
  // Bridges the gap to the object until it is wide enough for a mark of its own.
  if (!broken_ && ahead > 0.001f && ahead < spacing) ribs.push_back({head, width, colour, marks_.back().way + ahead});
  for (auto mark = marks_.rbegin(); mark != marks_.rend(); ++mark) {
    const float age = seconds > 0 ? (clock_ - mark->born) / seconds : 1;
    ribs.push_back({mark->place, mix(width, lastWidth(), age), mix(colour, last, age), mark->way});
    // `joined` ties a mark to the older one before it, so an unjoined mark is the last rib of its
    // piece.
    if (mark->joined) continue;
    paintBand(painter, ribs);
    ribs.clear();
  }
  // The oldest mark may still be joined to one already removed; its piece is painted here.
  paintBand(painter, ribs);
}

}  // namespace engine
