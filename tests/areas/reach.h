/*
 * Floods a half-unit grid outwards from a starting point and then answers which places and
 * triggers a body of a given radius and layer can get to. The two spreading methods add to the
 * same sets, so they may be called one after another, while includes and touches just read what
 * has been filled so far. Traveller holds the rule for the ground and groundAt supplies the tags
 * under a point.
 */
#pragma once
// Everywhere a body can get to in the area that stands, on a grid.
#include <algorithm>
#include <set>

#include "combat/aim/Sides.h"
#include "support/testing.h"

struct Traveller {
  const char* name;
  float radius;
  int layer;

  // Water holds only ships, and ships only water; ground for people stops vehicles.
  bool canStandOn(const std::set<std::string>& ground) const {
    // Dry ground wins over water: where Land and Water overlap, a ship is refused. No tags at all
    // refuse every layer.
    const bool dry = ground.contains(Tag::Land) || ground.contains(Tag::Ice);
    if (layer == Layer::WaterUnit) return !dry && ground.contains(Tag::Water);
    return ground.contains(Tag::OnlyHuman) ? layer == Layer::SmallUnit : dry;
  }
};
inline constexpr Traveller kByTank{"a tank", 0.7f, Layer::LargeUnit}, kOnFoot{"the hunter", 0.3f, Layer::SmallUnit},
    kByShip{"a ship", 1.2f, Layer::WaterUnit};

inline std::set<std::string> groundAt(Vec2 place) {
  std::set<std::string> tags;
  for (const Collider* zone : overlapCircle(place, 0, {.layers = 1u << Layer::GroundZone}))
    tags.insert(zone->object().tag());
  return tags;
}

class Reach {
 public:
  static constexpr float kCell = 0.5f;

  explicit Reach(const Traveller& body) : body_(body) {}
  explicit Reach(Vec2 start) : Reach(kByTank) { spreadFrom(start); }

  void spreadFrom(Vec2 start) {
    Query solids{.layers = 0, .triggers = false};
    // One bit for each of the 32 layers, set where the body's layer collides with it.
    for (int layer = 0; layer < 32; ++layer) solids.layers |= unsigned(layersMeet(body_.layer, layer)) << layer;
    for (std::vector<Cell> open{cellOf(start)}; !open.empty();) {
      const auto [x, y] = open.back();
      open.pop_back();
      const Vec2 place = Vec2{float(x), float(y)} * kCell;
      // The cell is marked as tried before the test for obstacles, so a blocked cell is not
      // queried again from its other neighbours and the loop comes to an end.
      if (!tried_.insert({x, y}).second || !overlapCircle(place, body_.radius, solids).empty()) continue;
      const std::set<std::string> ground = groundAt(place);
      // A place without ground means a gap in the border. The spread stops here, since beyond it
      // nothing would hold it back.
      if (ground.empty()) {
        ADD_FAILURE() << body_.name << " gets to " << place.x << ", " << place.y << ", where there is no ground";
        return;
      }
      if (!body_.canStandOn(ground)) continue;
      cells_.insert({x, y});
      open.insert(open.end(), {{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}});
    }
  }

  // Wherever a ship can lie with its gangway on the shore.
  void spreadFromGangways(const Reach& ships) {
    constexpr float kToGangway = 4.7f;
    for (const auto& [x, y] : ships.cells_) {
      if (x % 2 != 0 || y % 2 != 0) continue;
      const Vec2 ship = Vec2{float(x), float(y)} * kCell;
      // The ground is tested before spreading, so a gangway that ends over nothing is passed over
      // instead of being reported as a failure.
      for (const Vec2 way : {Vec2{0, 1}, {0, -1}, {1, 0}, {-1, 0}})
        if (const Vec2 end = ship + way * kToGangway; !includes(end) && body_.canStandOn(groundAt(end)))
          spreadFrom(end);
    }
  }

  bool includes(Vec2 place) const { return cells_.contains(cellOf(place)); }
  bool touches(const Collider& trigger) const {
    // Grown by 1.5 on every side, which is more than the largest radius above, 1.2.
    const Rect near = Rect::around(trigger.bounds().centre(), trigger.bounds().size() + Vec2{3, 3});
    for (float x = near.x; x < near.x + near.width; x += kCell)
      for (float y = near.y; y < near.y + near.height; y += kCell)
        if (includes({x, y}) && distance(trigger.nearestPoint({x, y}), {x, y}) < body_.radius) return true;
    return false;
  }

 private:
  using Cell = std::pair<int, int>;
  // Rounds to the nearest cell: 1.2 / 0.5 = 2.4 gives cell 2, whose middle lies at 1.0.
  static Cell cellOf(Vec2 place) { return {int(std::lround(place.x / kCell)), int(std::lround(place.y / kCell))}; }

  Traveller body_;
  std::set<Cell> tried_, cells_;
};
