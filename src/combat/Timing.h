#pragma once
#include "engine/world.h"

// Runs a clock on by this frame. When it has reached the period it starts again from 0, and this is true.
inline bool lapses(float& clock, float period) {
  clock += engine::frameTime();
  if (clock < period - 1e-4f) return false;  // sixty steps add up to a hair less than a second
  clock = 0;
  return true;
}
