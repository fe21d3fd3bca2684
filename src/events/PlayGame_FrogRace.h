#pragma once

#include "engine/engine.h"

// The frog race. No bookmaker takes bets yet.
class PlayGame_FrogRace : public Component {
 public:
  static inline bool ReStart_on = false;     // a race is about to begin
  static inline float ReStart_on_timer = 0;  // s until it does
  static inline int Round = 0;
};
