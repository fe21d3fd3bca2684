#pragma once

#include "engine/engine.h"

// The military base under the ice.
class Map_BartMilitaryBase : public Component {
 public:
  static inline int Task_value = 0;  // the stage of its quest
};
