#pragma once

#include <algorithm>

#include "engine/engine.h"

inline const std::string kNoClock = "--:--:--";

// A length of time: 1:02:05
inline std::string clockText(int seconds, int hourDigits = 1) {
  seconds = std::max(seconds, 0);
  return join(padded(seconds / 3600, hourDigits), ":", padded(seconds / 60 % 60, 2), ":", padded(seconds % 60, 2));
}

// A short one: 02:07
inline std::string stopwatchText(float seconds) {
  const int whole = std::max(toInt(seconds), 0);
  return join(padded(whole / 60 % 60, 2), ":", padded(whole % 60, 2));
}
