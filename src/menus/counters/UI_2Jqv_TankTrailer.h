#pragma once

#include "engine/engine.h"

// The towing service.
class UI_2Jqv_TankTrailer : public Component {
 public:
  static inline bool TankTrailer_Over = false;  // the towed vehicle has arrived
};
