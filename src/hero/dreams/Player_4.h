#pragma once

#include "engine/engine.h"

// Body 6.
class Player_4 : public Component {
 public:
  static inline bool Dead = false;
  static inline bool Firing = false;
  static inline bool Skill_3_on = false;
};
