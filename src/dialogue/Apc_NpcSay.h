#pragma once

#include "engine/engine.h"

// A figure the player can talk to.
class Apc_NpcSay : public Component {
 public:
  static inline int thisTask_Num = 0;  // the figure that wears the main quest's marker; 0: none
};
