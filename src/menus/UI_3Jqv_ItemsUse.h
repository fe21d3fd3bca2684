#pragma once

#include "engine/engine.h"

// The popup that describes and uses an item of the warehouse.
class UI_3Jqv_ItemsUse : public Component {
 public:
  static inline bool on = false;  // the popup is open; clearing it closes the popup
};
