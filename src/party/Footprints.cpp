#include "party/Footprints.h"

#include <algorithm>

#include "core/Pacing.h"
#include "units/Fighter.h"

namespace {

constexpr float kStride = 0.8f, kLookEvery = 0.2f;
constexpr std::size_t kMostPrints = 50;

// For the follower's whole width, or nearly: he slips past what he only brushes.
bool isWayFree(const Object& follower, Vec2 to) {
  const Query walls = wallsFor(follower);
  const Vec2 from = follower.place();
  const Vec2 side = rotated(normalized(to - from), 90) * (0.7f * follower.get<Collider>().radius());
  return !castRay(from + side, to + side * 0.3f, walls) && !castRay(from - side, to - side * 0.3f, walls);
}

}  // namespace

void Footprints::leave(Vec2 place) {
  if (!prints.empty() && distance(prints.front(), place) < kStride) return;
  prints.push_front(place);
  if (prints.size() > kMostPrints) prints.pop_back();
}

Vec2 Footprints::Reader::next(const Object& follower, Vec2 goal) {
  if (hasPassed(sinceLook, kLookEvery)) {
    detour.reset();
    if (isWayFree(follower, goal)) return goal;
    const auto print = std::ranges::find_if(prints, [&](Vec2 place) { return isWayFree(follower, place); });
    if (print != prints.end()) detour = *print;
  }
  return detour.value_or(goal);
}
