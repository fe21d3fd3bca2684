#pragma once

// The three people the hunter becomes in his dreams. Nobody dreams yet.

#include "engine/engine.h"

// Body 2.
class Player_2 : public Component {
 public:
  static inline bool Dead = false;
  static inline bool Firing = false;
  static inline bool Skill_3_on = false;
};

// Body 3.
class Player_3 : public Component {
 public:
  static inline bool Dead = false;
  static inline bool Firing = false;
  static inline bool IsRun = false;
};

// Body 6.
class Player_4 : public Component {
 public:
  static inline bool Dead = false;
  static inline bool Firing = false;
  static inline bool Skill_3_on = false;
};
