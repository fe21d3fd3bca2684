#include "party/Footprints.h"

#include <algorithm>
#include <cmath>

#include "core/Game.h"
#include "core/Pacing.h"
#include "units/Fighter.h"

namespace {

constexpr float kStride = 0.8f, kLookEvery = 0.2f;
constexpr float kForesight = 2;    // he begins to go round a body so far off
constexpr float kOwnPlace = 0.1f;  // but not if it is the player that he goes to
constexpr std::size_t kMostPrints = 50;
constexpr float kElbowRoom = 0.35f;

float outerRadius(const Collider& shape) {
  float radius = std::max(shape.radius(), length(shape.box()) / 2);
  for (const Vec2 corner : shape.polygon()) radius = std::max(radius, length(corner));
  return radius * std::abs(shape.object().scale().x);
}

// Where the body is in the way of `course`, turns that to the one which just passes it on this side: 90 its left, -90
// its right. No if he does not fit between it and a wall there.
bool passes(const Object& body, const Object& walker, float way, float side, float& course) {
  const Collider* hull = body.find<Collider>();
  if (!hull) return true;
  const float size = walker.get<Collider>().radius(), room = outerRadius(*hull) + size;
  const Vec2 middle = hull->centre(), toBody = middle - walker.place(), outward = direction(course + side);
  const float ahead = dot(toBody, direction(course));
  if (ahead <= 0 || ahead > std::min(way - kOwnPlace, room + kForesight)) return true;
  if (std::abs(dot(toBody, outward)) >= room) return true;

  const float tangent = std::sqrt(std::max(squaredLength(toBody) - room * room, 0.f));
  course = heading({}, normalized(toBody) * tangent + rotated(normalized(toBody), side) * room, course);
  const Vec2 flank = hull->nearestPoint(middle + outward * 20);
  return !castRay(middle, flank + outward * (2 * size), wallsFor(walker));
}

}  // namespace

// He slips past what he only brushes.
bool isWayFree(const Object& follower, Vec2 to) {
  const Query walls = wallsFor(follower);
  const Vec2 from = follower.place();
  const Vec2 side = rotated(normalized(to - from), 90) * (0.7f * follower.get<Collider>().radius());
  return !castRay(from + side, to + side * 0.3f, walls) && !castRay(from - side, to - side * 0.3f, walls);
}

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

float headingPastPlayer(const Object& walker, Vec2 goal) {
  const Vec2 from = walker.place();
  return headingPastPlayer(walker, heading(from, goal, walker.angle()), distance(from, goal));
}

float headingPastPlayer(const Object& walker, float wanted, float way) {
  float best = wanted, least = INFINITY;
  for (const float side : {90.f, -90.f}) {
    float course = wanted, detour = 0;
    for (int look = 0; look < 2; ++look)  // they often stand side by side, with no way through between them
      for (const Ref<Object>& body : {Game::Player_obj, Game::Player_tank_obj_Tag, Game::Player_RentTank_obj_Tag})
        if (body && body->isActive() && !passes(*body, walker, way, side, course)) detour = 360;
    detour += std::abs(angleBetween(wanted, course));
    if (detour >= least) continue;
    best = course;
    least = detour;
  }
  return best;
}

bool isAtPlayersSide(const Object& walker) {
  const Collider* hull = Game::Player_obj ? Game::Player_obj->find<Collider>() : nullptr;
  return hull &&
         distance(walker.place(), hull->nearestPoint(walker.place())) < walker.get<Collider>().radius() + kElbowRoom;
}
