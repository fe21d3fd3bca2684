#pragma once

#include "hud/buttons/HudButton.h"

class Player_Ship;

// The button that boards and leaves a vehicle. It only asks; the world changes the body.
class UI_3Jqv_Tab_OffOn : public HudButton {
 public:
  static inline bool on = false;  // a vehicle is in reach

  void lateFrame() override;
  void pressed() override;

 private:
  Key key() const override;
  PadButton padButton() const override { return kPadBack; }
  static void IsShip(Player_Ship& ship);
};
