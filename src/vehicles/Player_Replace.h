#pragma once

#include "engine/engine.h"

// The look of the own tank: its paint and the hull of the mounted chassis.
class Player_Replace : public Component {
 public:
  static inline bool ReTurn = false;  // asks for the look to be rebuilt
};
