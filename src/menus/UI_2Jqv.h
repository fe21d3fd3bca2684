#pragma once

#include "engine/engine.h"

// The frame in which the pages of the field menu open.
class UI_2Jqv : public Component {
 public:
  static inline bool on = false;      // the frame is open
  static inline int UI_2jqv_Num = 0;  // the page shown: 1 fax, 5 satellite map
  static inline bool Return = false;  // request: hide every page before the next one is shown

  // Opens a page. One that has no panel yet is refused with a tip: its frame would stop the world for good.
  static bool open(int page);
};
