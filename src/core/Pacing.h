#pragma once

#include "engine/engine.h"

// Adds this frame's time to `timer`. When it reaches `seconds` it begins again at 0, and the answer is yes.
inline bool hasPassed(float& timer, float seconds, float elapsed = frameTime()) {
  timer += elapsed;
  if (timer < seconds - 1e-4f) return false;  // sixty steps add up to a hair less than a second
  timer = 0;
  return true;
}

// Clears the flag when it has been set for so long.
inline void expire(bool& flag, float& timer, float seconds) {
  if (flag && hasPassed(timer, seconds)) flag = false;
}
