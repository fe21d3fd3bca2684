#pragma once

#include "engine/engine.h"

// The panel of a teleport terminal.
class UI_Scene_Transfer : public Component {
 public:
  static inline int UseTransferID_temp = 0;  // the terminal being used, 1 to 6
};
