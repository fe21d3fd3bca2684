#pragma once

#include "engine/engine.h"

// The popup in which the player names something that he owns. Whoever opens it sets Num and raises `on`.
class UI_3Jqv_ReName : public Component {
 public:
  enum Subject : int { kPet = 1, kSailedShip = 2, kTank = 3 };

  static inline bool on = false;  // the popup is open
  static inline int Num = 0;      // the Subject

  void fields(Fields& f) override { f("Panel_3Jqv_ReName", Panel_3Jqv_ReName); }
  void lateFrame() override;
  void destroyed() override { on = false; }

 private:
  Ref<Object> Panel_3Jqv_ReName;
};
