#pragma once

#include "engine/engine.h"

// The popup that mends a tank's parts in the field, one repair kit a part.
class UI_3Jqv_Repairkit : public Component {
 public:
  static inline bool on = false;      // the popup is open
  static inline bool ReTurn = false;  // request: fill the rows again

  void fields(Fields& f) override { f("Panel_3Jqv_Repairkit", Panel_3Jqv_Repairkit); }
  void lateFrame() override;
  void destroyed() override { on = false; }

 private:
  Ref<Object> Panel_3Jqv_Repairkit;

  void fill();
};
