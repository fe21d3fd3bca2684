/*
 * Geometry on convex pieces, each a core of corners swollen by a radius: nearest point, overlap,
 * and the first hit of a moving point or a moving piece; separately, an outline is cut into
 * triangles. The constructor turns corners that enclose an area counterclockwise, and the edge
 * tests rest on that. For a moving piece, firstTouch asks touches about the start, then lets cast
 * run the corners of each piece against the other.
 */
#include "engine/shapes.h"

#include <algorithm>
#include <numeric>

namespace engine {
namespace {

Vec2 outward(Vec2 edge) { return {edge.y, -edge.x}; }

// The test for no length avoids a division by zero and lets a single corner pass as a segment.
Vec2 nearestOfSegment(Vec2 a, Vec2 b, Vec2 to) {
  const float size = squaredLength(b - a);
  return size == 0 ? a : mix(a, b, dot(to - a, b - a) / size);
}

// A fan of triangles from the first corner, positive when counterclockwise; fewer than three
// corners give 0.
float doubleArea(std::span<const Vec2> outline) {
  float sum = 0;
  for (std::size_t i = 2; i < outline.size(); ++i) sum += cross(outline[i - 1] - outline[0], outline[i] - outline[0]);
  return sum;
}

}  // namespace

Piece::Piece(std::initializer_list<Vec2> points, float reach) : count(int(points.size())), radius(reach) {
  std::ranges::copy(points, corners.begin());
  if (doubleArea({corners.data(), points.size()}) < 0) std::reverse(corners.begin(), corners.begin() + count);
  box = Box::around(corners[0], radius);
  for (int i = 1; i < count; ++i) box = box.joined(Box::around(corners[i], radius));
}

Vec2 Piece::nearestOfCore(Vec2 to) const {
  if (count <= 2) return nearestOfSegment(corners[0], corners[count - 1], to);
  Vec2 best = to;
  float nearest = INFINITY;
  for (int i = 0, before = count - 1; i < count; before = i++) {
    const Vec2 edge = corners[i] - corners[before];
    // Edges that have `to` on their inner side are passed over; if none is left, `to` itself is
    // the answer.
    if (cross(edge, to - corners[before]) >= 0 && edge != Vec2{}) continue;
    const Vec2 point = nearestOfSegment(corners[before], corners[i], to);
    if (const float away = squaredLength(point - to); away < nearest) nearest = away, best = point;
  }
  return best;
}

Vec2 Piece::nearestPoint(Vec2 to) const { return moveToward(nearestOfCore(to), to, radius); }

// Does one of its edges have the whole other piece on its outer side?
bool Piece::hasGapBefore(const Piece& other) const {
  const auto beyond = [&](Vec2 point, Vec2 axis) {
    return std::all_of(other.corners.begin(), other.corners.begin() + other.count,
                       [&](Vec2 corner) { return dot(corner - point, axis) > 0; });
  };
  for (int i = 0, before = count - 1; i < count; before = i++) {
    const Vec2 edge = corners[i] - corners[before];
    // A segment is also tested past its ends: for (0,0)-(1,0) and (2,0)-(3,0) both sides give 0,
    // and only the direction (1,0) from (1,0) finds the gap, with 1 and 2.
    if (beyond(corners[i], outward(edge)) || (count == 2 && beyond(corners[i], edge))) return true;
  }
  return false;
}

bool Piece::touches(const Piece& other, float slack) const {
  if (count > other.count) return other.touches(*this, slack);
  // Two single points have no edges to show a gap, which would read as an overlap, so points are
  // left to the distances below.
  if (count > 1 && !hasGapBefore(other) && !other.hasGapBefore(*this)) return true;
  const float reach = radius + other.radius + slack;
  const auto near = [&](const Piece& a, const Piece& b) {
    for (int i = 0; i < a.count; ++i)
      if (squaredLength(b.nearestOfCore(a.corners[i]) - a.corners[i]) <= reach * reach) return true;
    return false;
  };
  // Separate cores are closest at a corner of one of them, hence both ways.
  return near(*this, other) || (count > 1 && near(other, *this));
}

std::optional<Piece::Hit> Piece::cast(Vec2 from, Vec2 way, float reach) const {
  reach += radius;
  std::optional<Hit> first;
  const auto offer = [&](float share, Vec2 normal) {
    if (share >= 0 && share <= 1 && (!first || share < first->share)) first = {share, normal};
  };
  for (int i = 0, before = count - 1; i < count; before = i++) {
    const Vec2 edge = corners[i] - corners[before], normal = normalized(outward(edge)), away = from - corners[before];
    if (const float closing = -dot(way, normal); closing > 0) {
      const float share = (dot(away, normal) - reach) / closing, along = dot(away + way * share, edge);
      if (along >= 0 && along <= squaredLength(edge)) offer(share, normal);
    }
    // Now the circle around the corner. From (-5,0) by (10,0) at a corner (0,0) with reach 1,
    // closest is 0.5 and room 1, so the share is 0.5 - 0.1 = 0.4. A `way` of zero stops here,
    // before the divisions by its length.
    if (reach == 0 || dot(away, way) >= 0) continue;
    const float closest = -dot(away, way) / squaredLength(way);
    const float room = reach * reach - squaredLength(away + way * closest);
    if (room < 0) continue;
    const float share = closest - std::sqrt(room / squaredLength(way));
    offer(share, normalized(away + way * share));
  }
  return first;
}

std::optional<float> Piece::firstTouch(Vec2 way, const Piece& other) const {
  Piece start = *this;
  // The piece stands at the end of its way, so it is taken back first. The box stays behind, but
  // touches and cast do not read it.
  for (Vec2& corner : start.corners) corner -= way;
  if (start.touches(other)) return 0;
  float first = 2;
  for (int i = 0; i < count; ++i)
    if (const auto hit = other.cast(start.corners[i], way, radius)) first = std::min(first, hit->share);
  // The other's corners move the opposite way, as seen from this piece.
  for (int i = 0; count > 1 && i < other.count; ++i)
    if (const auto hit = start.cast(other.corners[i], -way, other.radius)) first = std::min(first, hit->share);
  return first <= 1 ? std::optional(first) : std::nullopt;
}

std::vector<std::array<int, 3>> triangulate(std::span<const Vec2> outline) {
  std::vector<int> left(outline.size());
  std::iota(left.begin(), left.end(), 0);
  if (doubleArea(outline) < 0) std::ranges::reverse(left);

  // Cuts off ears: convex corners whose triangle holds no other corner.
  std::vector<std::array<int, 3>> triangles;
  for (std::size_t at = 0, tried = 0; left.size() >= 3; ++at) {
    // A whole round without a cut gives up, and the triangles found so far are dropped too.
    if (tried++ > left.size()) return {};
    at %= left.size();
    const std::array ear{left[(at + left.size() - 1) % left.size()], left[at], left[(at + 1) % left.size()]};
    const Vec2 a = outline[ear[0]], b = outline[ear[1]], c = outline[ear[2]];
    const float bend = cross(b - a, c - b);
    const auto inside = [&](int index) {
      const Vec2 p = outline[index];
      // Compared by place, not index, so that a repeated corner does not block its own ear.
      return p != a && p != b && p != c && cross(b - a, p - a) >= 0 && cross(c - b, p - b) >= 0 &&
             cross(a - c, p - c) >= 0;
    };
    // A corner on a straight line is removed without a triangle.
    if (std::abs(bend) > 1e-6f) {
      if (bend < 0 || std::ranges::any_of(left, inside)) continue;
      triangles.push_back(ear);
    }
    left.erase(left.begin() + at);
    tried = 0;
  }
  return triangles;
}

}  // namespace engine
