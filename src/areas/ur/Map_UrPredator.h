#pragma once

#include "engine/engine.h"

// The raiders' castle behind Ur.
class Map_UrPredator : public Component {
 public:
  static inline bool IsFind = false;  // its alarm has been raised
};
