#pragma once

#include "hud/buttons/HudButton.h"

// An action button of somebody on foot. A finger acts when it comes down, not when it is lifted.
class FootButton : public HudButton {
 public:
  int Num = 0;  // its role
  Ref<ui::Label> label_CD;
  Ref<ui::Image> sweep;  // a shade that clears as the cooldown runs

  void fields(Fields& f) override;
  void started() override;
  void pressed() final;
  void lateFrame() override;

 protected:
  virtual void click() = 0;

  bool isHeld() const { return button().isHeld() || isKeyDown(); }
  bool coolsDown(float time);  // a frame of the cooldown, while there is one
  void offerGrab();
  void offerUse(float x, float besideGrab);  // its place on the screen, alone and with the other one
  // While he holds something, his hands put it down and every other button throws it.
  static bool endsGrip(bool byHand, bool& Firing);

  float timer = 0, longest = 1;  // s left of the cooldown, and what it began with

 private:
  bool touched = false;
};
