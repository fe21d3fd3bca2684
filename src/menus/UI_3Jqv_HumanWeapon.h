#pragma once

#include "engine/engine.h"

// The list of the hunter's hand weapons.
class UI_3Jqv_HumanWeapon : public Component {
 public:
  static inline bool on = false;      // the popup is open
  static inline bool ReTurn = false;  // request: refresh the list
};
