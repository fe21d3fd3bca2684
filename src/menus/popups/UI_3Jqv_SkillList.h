#pragma once

#include "engine/engine.h"

// The list of the hunter's skills, on three tabs.
class UI_3Jqv_SkillList : public Component {
 public:
  static inline bool on = false;      // the popup is open
  static inline int TabNum = 1;       // tank, hunter, assistance
  static inline bool ReTurn = false;  // request: refresh the list

  void started() override;
  void lateFrame() override;
};
