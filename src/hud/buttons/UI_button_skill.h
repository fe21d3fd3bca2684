#pragma once

#include "hud/buttons/VehicleButton.h"

class Player;

// An action button of the own tank; the quick items and the target lock serve the other bodies too.
class UI_button_skill : public VehicleButton {
 public:
  enum OwnRole { kQuickItem1 = 6, kQuickItem2, kNextTarget, kDropTarget, kSpecialShell = 11 };

  std::vector<Ref<UI_button_skill>> Button_Link;  // the buttons of the three slots, then that of the special shell

  void Check() override;
  void fields(Fields& f) override;

 private:
  Key key() const override;
  PadButton padButton() const override;
  bool hearsKey() const override;
  void act() override;
  Vehicle* served() const override;
  void switchSlot() override;
  void refreshOwn() override;

  bool isQuickItem() const { return Num == kQuickItem1 || Num == kQuickItem2; }
  UI_button_skill* linked(int index) const;

  void fireSpecialShell(Player&);
  void useDevice(Player&);
  void useQuickItem();
  std::string bindingKey() const;  // empty for a body without quick items

  void refreshFitting(const std::string& id, bool lacksSomething);
  void refreshSpecialShell();
  void refreshQuickItem();

  std::string QuickKey_name;       // the item bound
  float UseCD = 0, UseCD_Max = 0;  // its cooldown: what is left, and all of it
};
