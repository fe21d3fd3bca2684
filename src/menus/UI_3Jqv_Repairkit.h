#pragma once

#include "engine/engine.h"

// The popup that mends parts in the field with repair kits.
class UI_3Jqv_Repairkit : public Component {
 public:
  static inline bool on = false;  // the popup is open
};
