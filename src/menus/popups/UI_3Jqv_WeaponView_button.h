#pragma once

#include "engine/engine.h"

// A button of the equipment view, or its drawing of the tank. All work on the part UI_All::TankWeaponListID.
// A weapon is fitted in three presses: a mount, one of its layouts there, and the equip button.
class UI_3Jqv_WeaponView_button : public Component {
 public:
  enum Action { kEquip, kDismantle, kConfirmDismantle, kLock };

  static inline bool IsTip_ReTurn = false;  // request: find the free layouts anew

  int Num = kEquip;          // what it does, unless it is one of the following
  bool IsWeaponPos = false;  // it chooses the mount `Pos`
  int Pos = 0;
  bool IsWeaponSetPos = false;  // it chooses the layout `SetPos_Num`
  int SetPos_Num = 0;
  bool IsTip = false;  // it is the drawing

  void fields(Fields& f) override;
  void enabled() override;
  void lateFrame() override;
  void pressed() override;

 private:
  Ref<Object> Top_obj;   // shown while it can be pressed
  Ref<Object> Mark_obj;  // template of the drawing's marks

  void showAction();
  void showMount();
  void showLayout();
  void drawLayouts();
};
