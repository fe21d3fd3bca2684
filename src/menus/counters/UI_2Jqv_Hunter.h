#pragma once

#include "engine/engine.h"

// The hunter office with its bounty board.
class UI_2Jqv_Hunter : public Component {
 public:
  static inline bool ReTurn = false;  // request: refresh the board
};
