#pragma once

#include <map>
#include <string>

#include "engine/engine.h"

namespace engine::ui {
class ScrollView;
}  // namespace engine::ui

// The tank parts in storage, one kind at a time: the mounted ones first, then the others from the best down.
class UI_2Jqv_TankWeaponList : public Component {
 public:
  static inline std::string Tab_Num = "Zhupao";             // the kind shown
  static inline std::map<std::string, int> TankWeaponList;  // the instances that have a row
  static inline bool ReTurn = false;                        // request: list them anew
  static inline int ReTurn_State = 0;                       // counts the listings

  // Gives an instance the next row, unless it has one or its slot is free.
  void AddButton(const std::string& WeaponList_Save);

  void fields(Fields& f) override;
  void created() override { Tab_Num = "Zhupao"; }
  void enabled() override { refresh(); }
  void lateFrame() override;

 private:
  std::string Tab_Now;  // the kind that the rows were made for
  Ref<Object> Grid_Tag_obj, TankWeaponList_button;
  Ref<engine::ui::ScrollView> ScrollView_obj;

  void refresh();
};
