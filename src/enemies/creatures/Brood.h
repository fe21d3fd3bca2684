#pragma once

#include "engine/engine.h"

// Sits on a unit that calls little crabs, and counts those that are alive. They report their death to it.
class Brood : public Component {
 public:
  int LittleCrab_max = 0;

  // A copy of the crab at the place and heading of the point.
  Object& call(const Object& crab, const Object& point);
};
