#include "party/Footprints.h"

#include <algorithm>
#include <cmath>

#include "core/Game.h"
#include "core/Pacing.h"
#include "units/Fighter.h"

namespace {

constexpr float kStride = 0.8f, kLookEvery = 0.2f;
constexpr float kForesight = 2;    // he begins to go round the player so far off
constexpr float kOwnPlace = 0.1f;  // but not if it is the player that he goes to
constexpr std::size_t kMostPrints = 50;
constexpr float kElbowRoom = 0.35f;

// For the follower's whole width, or nearly: he slips past what he only brushes.
bool isWayFree(const Object& follower, Vec2 to) {
  const Query walls = wallsFor(follower);
  const Vec2 from = follower.place();
  const Vec2 side = rotated(normalized(to - from), 90) * (0.7f * follower.get<Collider>().radius());
  return !castRay(from + side, to + side * 0.3f, walls) && !castRay(from - side, to - side * 0.3f, walls);
}

float outerRadius(const Collider& shape) {
  float radius = std::max(shape.radius(), length(shape.box()) / 2);
  for (const Vec2 corner : shape.polygon()) radius = std::max(radius, length(corner));
  return radius * std::abs(shape.object().scale().x);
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

float headingPastPlayer(const Object& walker, float wanted, float way) {
  const Collider* hull = Game::Player_obj ? Game::Player_obj->find<Collider>() : nullptr;
  if (!hull) return wanted;
  const float room = outerRadius(*hull) + walker.get<Collider>().radius();
  const Vec2 toPlayer = hull->centre() - walker.place();
  const float ahead = dot(toPlayer, direction(wanted)), toTheLeft = dot(toPlayer, direction(wanted + 90));
  if (ahead <= 0 || ahead > std::min(way - kOwnPlace, room + kForesight) || std::abs(toTheLeft) >= room) return wanted;

  const float tangent = std::sqrt(std::max(squaredLength(toPlayer) - room * room, 0.f));
  const Vec2 outward = rotated(normalized(toPlayer), toTheLeft > 0 ? -90 : 90);
  return heading({}, normalized(toPlayer) * tangent + outward * room, wanted);
}

bool isAtPlayersSide(const Object& walker) {
  const Collider* hull = Game::Player_obj ? Game::Player_obj->find<Collider>() : nullptr;
  return hull &&
         distance(walker.place(), hull->nearestPoint(walker.place())) < walker.get<Collider>().radius() + kElbowRoom;
}
