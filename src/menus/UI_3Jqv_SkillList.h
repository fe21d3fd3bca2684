#pragma once

#include "engine/engine.h"

// The list of the hunter's skills.
class UI_3Jqv_SkillList : public Component {
 public:
  static inline bool on = false;      // the popup is open
  static inline bool ReTurn = false;  // request: refresh the list
};
