#pragma once

#include "engine/engine.h"

// Body 3.
class Player_3 : public Component {
 public:
  static inline bool Dead = false;
  static inline bool Firing = false;
  static inline bool IsRun = false;
};
