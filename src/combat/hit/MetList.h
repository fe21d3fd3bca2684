#pragma once
#include <algorithm>
#include <array>
#include <vector>

#include "engine/engine.h"

// The objects that a shot or a field has already dealt with. Most meet only one or two, and need no memory for it.
class MetList {
 public:
  bool has(Ref<Object> object) const {
    const auto firstEnd = first.begin() + count;
    return std::find(first.begin(), firstEnd, object) != firstEnd ||
           std::find(rest.begin(), rest.end(), object) != rest.end();
  }

  // Notes the object; false when it was there already.
  bool add(Ref<Object> object) {
    if (has(object)) return false;
    if (count < first.size()) {
      first[count++] = object;
    } else if (const auto gone = std::find(rest.begin(), rest.end(), Ref<Object>()); gone != rest.end()) {
      *gone = object;
    } else {
      rest.push_back(object);
    }
    return true;
  }

  void clear() {
    count = 0;
    rest.clear();
  }

 private:
  std::array<Ref<Object>, 4> first;
  std::size_t count = 0;
  std::vector<Ref<Object>> rest;
};
