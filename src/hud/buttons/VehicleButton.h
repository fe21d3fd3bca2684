#pragma once

#include "hud/buttons/HudButton.h"

class Vehicle;

// What the action buttons of all vehicles share: the gear, the three weapon slots and the use button. A button never
// fires anything: it leaves a request that the vehicle picks up.
class VehicleButton : public ActionButton {
 public:
  enum Role { kGear = 1, kSlot0, kSlot1, kSlot2, kDevice, kUse = 10 };

  int Num = 0;
  Ref<ui::Image> icon;
  Ref<ui::Image> icon_bar;  // a quick item's cooldown; the item can be used only while none of it shows
  Ref<ui::Label> label_bullet, label_name;
  Ref<ui::Image> state_R, state_D;
  Ref<ui::Image> state_Auto, state_Auto_off;

  void Check() override;
  void fields(Fields& f) override;
  void lateFrame() override;

 protected:
  static constexpr Color kShown{1, 1, 1, 1}, kHidden{0, 0, 0, 0}, kGreyed{0.4f, 0.4f, 0.4f};

  // The vehicle that it serves, while that is driven.
  virtual Vehicle* served() const { return nullptr; }
  virtual void switchSlot();
  virtual float reloadTime(int ofSlot) const;
  virtual bool showsMark(bool works) const { return works; }  // of automatic fire
  virtual void refreshOwn() {}                                // what its kind of vehicle adds to the refresh
  Key key() const override;
  PadButton padButton() const override;  // as on foot
  bool hearsKey() const override { return ActionButton::hearsKey() && served(); }
  void act() override;

  bool isSlot() const { return Num >= kSlot0 && Num <= kSlot2; }
  int slot() const { return Num - kSlot0; }
  bool isReadyToStart(int ofSlot) const;
  static float shortened(float seconds, float bySkill, float byBuff);
  static std::string shellCount(int shells, int most);
  bool isUseOffered() const;
  void slideTo(int column);

 private:
  void refreshGear();
  void refreshSlot(const Vehicle&);
  void dressSlot(const std::string& model);
};
