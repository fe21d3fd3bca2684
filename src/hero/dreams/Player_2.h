#pragma once

#include "engine/engine.h"

// Body 2.
class Player_2 : public Component {
 public:
  static inline bool Dead = false;
  static inline bool Firing = false;
  static inline bool Skill_3_on = false;
};
