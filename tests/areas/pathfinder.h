#pragma once
// The way a player finds with his eyes: over a grid, round whatever is solid, and not along the walls.
#include <algorithm>
#include <queue>

#include "areas/reach.h"
#include "core/Game.h"

class Pathfinder {
 public:
  using Way = std::vector<Vec2>;
  using Dislike = std::function<float(Vec2)>;  // of a place, in units of detour; infinite forbids it

  // From where the controlled body is to within so much of the goal. Empty when there is none.
  Way wayTo(Vec2 goal, float within, const Dislike& dislike = {}) {
    const Traveller* now = Game::inTank() ? &kByTank : &kOnFoot;
    if (area != Game::Scene_TagObj || body != now) forget();
    area = Game::Scene_TagObj;
    body = now;

    const Cell start{toInt(std::round(Game::Player_Pos.x / step())), toInt(std::round(Game::Player_Pos.y / step()))};
    std::map<Cell, std::pair<float, Cell>> best{{start, {0, start}}};  // the cost so far, and from where
    std::set<Cell> done;
    std::priority_queue<std::pair<float, Cell>> open;
    for (open.push({0, start}); !open.empty();) {
      Cell cell = open.top().second;
      open.pop();
      if (!done.insert(cell).second) continue;
      if (distance(placeOf(cell), goal) < within) {
        Way way{placeOf(cell)};
        while (cell != start && (cell = best[cell].second) != start) way.push_back(placeOf(cell));
        std::ranges::reverse(way);
        return way;
      }
      for (const auto& [x, y] : {Cell{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) {
        const Cell next{cell.first + x, cell.second + y};
        if (done.contains(next) || std::isinf(toil(next))) continue;
        const Vec2 place = placeOf(next);
        const float cost =
            best[cell].first + distance(place, placeOf(cell)) * (toil(next) + (dislike ? dislike(place) : 0));
        if (std::isinf(cost) || (best.contains(next) && best[next].first <= cost)) continue;
        best[next] = {cost, cell};
        open.push({-cost - distance(place, goal), next});
      }
    }
    return {};
  }

  // Something has moved, or lies there now.
  void forget() { toils.clear(); }

  // Of what stands still and stops this body. Companions step aside, and whoever is on foot can be shoved.
  static bool isClear(Vec2 place, float radius, const Traveller& body = kByTank) {
    Query solids{.layers = 0, .triggers = false, .ignore = Game::Player_obj.get()};
    for (int layer = 0; layer < 32; ++layer) solids.layers |= unsigned(layersMeet(body.layer, layer)) << layer;
    return std::ranges::all_of(overlapCircle(place, radius, solids), [](const Collider* solid) {
      const Body* moved = solid->body();
      if (!moved) return false;
      const std::string& tag = moved->object().tag();
      const bool canBeShoved = moved->kind == Body::Kind::Dynamic && !moved->freezePosition;
      return tag == Tag::Npc || tag == Tag::Apc || (canBeShoved && moved->object().layer() == Layer::SmallUnit);
    });
  }

 private:
  using Cell = std::pair<int, int>;

  float step() const { return body == &kByTank ? 1 : 0.4f; }
  Vec2 placeOf(Cell cell) const { return Vec2{float(cell.first), float(cell.second)} * step(); }

  float toil(Cell cell) {
    const auto [known, isNew] = toils.try_emplace(cell, INFINITY);
    const Vec2 place = placeOf(cell);
    if (isNew && isClear(place, body->radius * 1.2f, *body) && body->canStandOn(groundAt(place)))
      known->second = isClear(place, body->radius * 2, *body) ? 1 : 2.5f;
    return known->second;
  }

  Ref<Object> area;
  const Traveller* body = nullptr;
  std::map<Cell, float> toils;
};
