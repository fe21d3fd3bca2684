#pragma once
#include <algorithm>
#include <vector>

#include "engine/engine.h"

// The units of one list, sorted by place into a tree, so that a search looks only at those near it.
class UnitIndex {
 public:
  explicit UnitIndex(const std::vector<Ref<Object>>& units) : units(units) {}

  // Calls visit(unit, its position in the list, its distance) for those no farther than `reach`, the near ones tending
  // to come first. The visitor may shorten the reach.
  template <class Visit>
  void around(Vec2 place, const float& reach, Visit visit) {
    refresh();
    walk(0, int(nodes.size()), place, reach, visit);
  }

 private:
  // The node in the middle of a range stands for that range.
  struct Node {
    Vec2 place;
    int position;
    Vec2 low, high;  // the box round its whole range
  };

  const std::vector<Ref<Object>>& units;
  std::vector<Node> nodes;
  std::uint64_t builtIn = ~0ull;  // the frame

  void refresh();
  void build(int begin, int end);
  float gapTo(int begin, int end, Vec2 place) const;

  template <class Visit>
  void walk(int begin, int end, Vec2 place, const float& reach, Visit& visit) const {
    if (begin == end || gapTo(begin, end, place) > reach) return;
    const int middle = (begin + end) / 2;
    const Node& node = nodes[middle];
    if (const float away = distance(node.place, place); away <= reach && node.position < int(units.size())) {
      if (Object* unit = units[node.position].get()) visit(*unit, node.position, away);
    }
    const bool lowerFirst = gapTo(begin, middle, place) <= gapTo(middle + 1, end, place);
    if (lowerFirst) walk(begin, middle, place, reach, visit);
    walk(middle + 1, end, place, reach, visit);
    if (!lowerFirst) walk(begin, middle, place, reach, visit);
  }
};
