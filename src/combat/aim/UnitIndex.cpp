/*
 * Builds a balanced tree over the places of the active units, at most once per frame. It needs no
 * links: the middle node of a range is its root and the two halves are its subtrees. around
 * refreshes it, then walks it and skips ranges that gapTo puts beyond the reach.
 */
#include "combat/aim/UnitIndex.h"

#include <algorithm>
#include <limits>

void UnitIndex::refresh() {
  // Later searches in a frame reuse these places, even if units have moved since.
  if (builtIn == frameCount()) return;
  builtIn = frameCount();
  nodes.clear();
  for (std::size_t i = 0; i < units.size(); ++i)
    if (const Object* unit = units[i].get(); unit && unit->isActive()) nodes.push_back({unit->place(), int(i)});
  build(0, int(nodes.size()));
}

void UnitIndex::build(int begin, int end) {
  if (begin == end) return;
  Vec2 low = nodes[begin].place, high = low;
  for (int i = begin; i < end; ++i) {
    const Vec2 place = nodes[i].place;
    low = {std::min(low.x, place.x), std::min(low.y, place.y)};
    high = {std::max(high.x, place.x), std::max(high.y, place.y)};
  }
  const float Vec2::*axis = high.x - low.x >= high.y - low.y ? &Vec2::x : &Vec2::y;
  const int middle = (begin + end) / 2;
  std::nth_element(nodes.begin() + begin, nodes.begin() + middle, nodes.begin() + end,
                   [axis](const Node& a, const Node& b) { return a.place.*axis < b.place.*axis; });
  // Written after the sorting, which moves whole nodes and would carry the box away.
  nodes[middle].low = low;
  nodes[middle].high = high;
  build(begin, middle);
  build(middle + 1, end);
}

float UnitIndex::gapTo(int begin, int end, Vec2 place) const {
  if (begin == end) return std::numeric_limits<float>::infinity();
  const Node& box = nodes[(begin + end) / 2];
  return distance(place, {clamp(place.x, box.low.x, box.high.x), clamp(place.y, box.low.y, box.high.y)});
}
