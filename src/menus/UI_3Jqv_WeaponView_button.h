#pragma once

#include "engine/engine.h"

// A button of the equipment view.
class UI_3Jqv_WeaponView_button : public Component {
 public:
  static inline bool IsTip_ReTurn = false;  // request: the buttons redraw
};
