#pragma once

#include "hud/buttons/HudButton.h"

class Vehicle;

// Tells the player why his vehicle crawls: a notice slides in, and its popup can shed the armour that is too heavy.
class UI_button_slow : public HudButton {
 public:
  enum Role { kNotice, kShed, kClose };

  static inline bool on = false;     // the popup is open
  static inline bool ReTurn = true;  // request: check now

  int Num = kNotice;
  Ref<Object> Panel_3Jqv_Tip_Slow;
  Ref<ui::Label> Label_tip;
  Ref<ui::Button> Button_sniper;  // none where there is no sniper's aim

  void fields(Fields& f) override;
  void enabled() override;
  void lateFrame() override;
  void pressed() override;

 private:
  Key key() const override;
  bool hearsKey() const override;
  void check(Vehicle&);
  void showSlowed(const char* reason, bool canShed);
  void showNormal();
  void allowSniping(bool allowed);
  void showPopup(bool shown);

  bool Check_on = false;  // it was overloaded: say so when that is over
  float timer = 1;        // s since the last check
};
