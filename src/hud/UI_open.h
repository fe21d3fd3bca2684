#pragma once

#include "engine/engine.h"

// The button that opens and closes the menu.
class UI_open : public Component {
 public:
  static inline bool OpenGame_FrogRace_on = false;  // request: open the frog race
};
