#pragma once

#include "engine/engine.h"

// The popup in which a code is typed: a gift code, or that of a locked chest.
class UI_3Jqv_Mima : public Component {
 public:
  static inline bool on = false;     // the popup is open
  static inline Ref<Object> TagObj;  // the chest the code is typed for; none for a gift code

  void fields(Fields& f) override { f("Panel_3Jqv_M", Panel_3Jqv_M); }
  void lateFrame() override;
  void destroyed() override { on = false; }

 private:
  Ref<Object> Panel_3Jqv_M;
};
