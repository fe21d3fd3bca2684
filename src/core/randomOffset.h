#pragma once

#include "engine/engine.h"

// A whole number of steps on each axis, from -steps up to but without +steps.
inline Vec2 randomOffset(int steps, float step = 1) {
  return Vec2{float(randomInt(-steps, steps)), float(randomInt(-steps, steps))} * step;
}
