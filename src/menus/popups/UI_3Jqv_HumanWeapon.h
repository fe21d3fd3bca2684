#pragma once

#include "engine/engine.h"

// The list of the hand weapons that the hunter owns.
class UI_3Jqv_HumanWeapon : public Component {
 public:
  static inline bool on = false;      // the popup is open
  static inline int TabNum = 1;       // 1 main weapons, 2 secondary weapons
  static inline bool ReTurn = false;  // request: refresh the list

  void started() override { on = false; }
  void lateFrame() override;
};
