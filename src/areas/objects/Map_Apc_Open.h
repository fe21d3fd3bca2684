#pragma once

#include "engine/engine.h"

// Lets a companion appear at its place in the story.
class Map_Apc_Open : public Component {
 public:
  static inline bool ReTurn = false;
};
