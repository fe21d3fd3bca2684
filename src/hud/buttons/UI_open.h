#pragma once

#include "hud/buttons/HudButton.h"

// The button that opens the menu, and the one that closes it. In a dream or as an observer it is the way out.
class UI_open : public HudButton {
 public:
  static inline bool OpenGame_FrogRace_on = false;  // request: open the frog race

  int thisNum = 0;  // 0 opens, 1 closes

  static void OpenGame_FrogRace();

  void fields(Fields& f) override { f("thisNum", thisNum); }
  void started() override { OpenGame_FrogRace_on = false; }
  void lateFrame() override;
  void pressed() override;

 private:
  Key key() const override;
  bool hearsKey() const override { return isDue() && (thisNum == 1 || keysAreFree()); }
  bool isDue() const;
};
