#pragma once

#include "engine/engine.h"

// The town page with its service tabs.
class UI_qv_town : public Component {
 public:
  static inline int Tag_Num = 0;       // the chosen tab; 0 is the first page
  static inline bool Refresh = false;  // request: lay the page out anew
};
