#pragma once

#include "engine/engine.h"

// The button that boards and leaves a vehicle.
class UI_3Jqv_Tab_OffOn : public Component {
 public:
  static inline bool on = false;  // a vehicle is in reach
};
