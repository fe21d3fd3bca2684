#pragma once

#include "hud/buttons/HudButton.h"

// A button that opens or closes a popup. One that closes obeys the menu key in every control scheme.
class UI_OpenOrClose : public CloseKey {
 public:
  int Panel_ID = 0;  // 0: the popup it stands in
  bool Open = true;

  void fields(Fields& f) override;
  void pressed() override;

 private:
  bool listens() const override { return !Open; }
};
