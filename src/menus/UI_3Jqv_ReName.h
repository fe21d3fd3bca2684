#pragma once

#include "engine/engine.h"

// The popup that renames something the player owns.
class UI_3Jqv_ReName : public Component {
 public:
  static inline bool on = false;  // the popup is open
  static inline int Num = 0;      // what is renamed: 1 the pet, 2 the ship, 3 the own tank
};
