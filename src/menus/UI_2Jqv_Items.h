#pragma once

#include <map>
#include <string>

#include "engine/engine.h"

namespace engine::ui {
class Grid;
class ScrollView;
}  // namespace engine::ui

// The warehouse: one button for every item in the bag. Buttons keep their places, and later finds go to the end.
class UI_2Jqv_Items : public Component {
 public:
  static inline bool ReTurn = false;                   // request: add buttons for items not yet listed
  static inline int ReTurn_State = 0;                  // raised by one to make every button redraw
  static inline std::map<std::string, int> ItemsList;  // the bag entries that have a button
  static inline Ref<Object> Grid_Tag;                  // the buttons' parent
  static inline Ref<engine::ui::Grid> Grid_Tag2;       // lays them out
  static inline Ref<Object> Items_button;              // their template
  static inline Ref<engine::ui::ScrollView> ScrollView;

  // Lists a bag entry ("ItemsList_7"), unless it has a button or holds nothing.
  static void AddButton(const std::string& Items_List);

  void fields(Fields& f) override;
  void created() override;
  void enabled() override;
  void lateFrame() override;

 private:
  Ref<Object> Grid_Tag_obj, Items_button_obj;
  Ref<engine::ui::ScrollView> ScrollView_obj;
  int drawnState = 0;

  static void addMissingButtons();
};
