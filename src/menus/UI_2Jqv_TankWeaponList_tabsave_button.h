#pragma once

#include "engine/engine.h"

// The card of one preset: the six parts that it remembers, a button that stores the tank's and one that mounts them.
class UI_2Jqv_TankWeaponList_tabsave_button : public Component {
 public:
  static void SaveSet(int Tab);
  // Parts that are gone or no longer fit are passed over: the tank keeps what it has in their place.
  static void LoadSet(int Tab);

  void fields(Fields& f) override { f("Tab", Tab); }
  void created() override;
  void enabled() override { redraw(); }
  void lateFrame() override;

 private:
  int Tab = 1;  // the preset's number
  int drawnState = 0;

  void redraw();
};
