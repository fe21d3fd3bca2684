#pragma once

#include "engine/engine.h"

// The popup in which a code is typed.
class UI_3Jqv_Mima : public Component {
 public:
  static inline bool on = false;     // the popup is open
  static inline Ref<Object> TagObj;  // the chest the code is typed for; none for a gift code
};
