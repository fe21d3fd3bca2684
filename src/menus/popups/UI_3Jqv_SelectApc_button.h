#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

// One row of the companion picker: the player or a member of the team, who can be chosen if the item suits him.
class UI_3Jqv_SelectApc_button : public Component {
 public:
  enum UseKind { kNobody, kForMachines, kForTheLiving };  // of UI_All::SelectApc_UseItemsType

  int Num = 0;  // 0 the player, 1 to 3 the team slots

  void fields(Fields& f) override;
  void enabled() override { lateFrame(); }
  void lateFrame() override;
  void pressed() override;

 private:
  Ref<ui::Image> icon;
  Ref<ui::Label> label_name, label_hp, label_hptype, label_button;
};
