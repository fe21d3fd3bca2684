#pragma once

#include "hud/HudButton.h"

class Player;

// An action button of the own tank; the quick items and the target lock serve the other bodies too. It never fires
// anything: it leaves a request that the tank and its weapons pick up.
class UI_button_skill : public ActionButton {
 public:
  enum Role {
    kGear = 1,
    kSlot0,
    kSlot1,
    kSlot2,
    kDevice,
    kQuickItem1,
    kQuickItem2,
    kNextTarget,
    kDropTarget,
    kUse,
    kSpecialShell,
  };

  int Num = 0;
  Ref<ui::Image> icon;
  Ref<ui::Image> icon_bar;  // a quick item's cooldown; the item can be used only while none of it shows
  Ref<ui::Label> label_bullet, label_name;
  Ref<ui::Image> state_R, state_D;
  Ref<ui::Image> state_Auto, state_Auto_off;
  std::vector<Ref<UI_button_skill>> Button_Link;  // the buttons of the three slots, then that of the special shell

  void Check() override;
  void fields(Fields& f) override;
  void lateFrame() override;

 private:
  Key key() const override;
  bool hearsKey() const override;
  void act() override;

  bool isSlot() const { return Num >= kSlot0 && Num <= kSlot2; }
  bool isQuickItem() const { return Num == kQuickItem1 || Num == kQuickItem2; }
  int slot() const { return Num - kSlot0; }
  UI_button_skill* linked(int index) const;

  void switchSlot(Player&);
  void fireSpecialShell(Player&);
  void useDevice(Player&);
  void useQuickItem();
  std::string bindingKey() const;  // empty for a body without quick items

  void refreshGear();
  void refreshSlot(Player&);
  void dressSlot(const std::string& model);
  void refreshFitting(const std::string& id, bool lacksSomething);
  void refreshSpecialShell();
  void refreshUse();
  void refreshQuickItem();
  void slideTo(int column);

  std::string QuickKey_name;       // the item bound
  float UseCD = 0, UseCD_Max = 0;  // its cooldown: what is left, and all of it
};
