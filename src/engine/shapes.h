#pragma once
// The geometry under colliders: everything is made of convex pieces with rounded edges.
#include <algorithm>
#include <array>
#include <optional>
#include <span>
#include <vector>

#include "engine/numbers.h"

namespace engine {

struct Box {
  float left = 0, bottom = 0, right = 0, top = 0;

  static Box around(Vec2 p, float reach) { return {p.x - reach, p.y - reach, p.x + reach, p.y + reach}; }
  bool meets(const Box& b) const {
    return (left <= b.right) & (b.left <= right) & (bottom <= b.top) & (b.bottom <= top);
  }
  Box joined(const Box& b) const {
    return {std::min(left, b.left), std::min(bottom, b.bottom), std::max(right, b.right), std::max(top, b.top)};
  }
  Box swept(Vec2 by) const { return joined({left + by.x, bottom + by.y, right + by.x, top + by.y}); }
  Box grown(float by) const { return {left - by, bottom - by, right + by, top + by}; }
};

// One corner is a circle, two are a stretch of wall, more a polygon.
struct Piece {
  Piece() = default;
  Piece(Vec2 centre, float radius) : corners{centre}, count(1), radius(radius), box(Box::around(centre, radius)) {}
  Piece(std::initializer_list<Vec2> points, float radius);

  std::array<Vec2, 4> corners;  // counter-clockwise
  int count = 0;
  float radius = 0;
  Box box;

  Vec2 nearestPoint(Vec2 to) const;  // `to` itself when it lies inside
  bool touches(const Piece& other, float slack = 0) const;

  struct Hit {
    float share;  // of the way
    Vec2 normal;
  };
  // Where a circle of radius `reach` that begins outside meets it first.
  std::optional<Hit> cast(Vec2 from, Vec2 way, float reach) const;
  // The share of its last `way` at which it first touched the other piece, if it did.
  std::optional<float> firstTouch(Vec2 way, const Piece& other) const;

 private:
  Vec2 nearestOfCore(Vec2 to) const;
  bool hasGapBefore(const Piece& other) const;
};

// Corners of the triangles that fill an outline; none when it crosses itself.
std::vector<std::array<int, 3>> triangulate(std::span<const Vec2> outline);

}  // namespace engine
