#pragma once
#include <algorithm>

#include "areas/pathfinder.h"

// Over the plate that the marks on the floor point to, lock by lock.
inline Pathfinder::Way wayThroughLocks(bool eastward) {
  Pathfinder::Way way;
  for (const Vec2 plate : {Vec2{-40, 1}, {-20, -3}, {0, 3}, {20, -1}, {40, 1}})
    way.insert(way.end(), {{plate.x - 6, 0}, plate - Vec2{2.4f, 0}, plate + Vec2{2.4f, 0}, {plate.x + 6, 0}});
  if (!eastward) std::ranges::reverse(way);
  way.push_back({eastward ? 63.f : -58.f, 0});
  return way;
}
