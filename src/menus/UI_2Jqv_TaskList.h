#pragma once

#include <string>

#include "engine/engine.h"

namespace engine::ui {
class Grid;
class ScrollView;
}  // namespace engine::ui

// The adventure log: one row for every running quest.
class UI_2Jqv_TaskList : public Component {
 public:
  static inline int Num_ID = 0;               // the chosen quest; 0 is the main quest
  static inline std::string text_tip;         // what the chosen quest asks for, written by the quest log
  static inline Ref<engine::ui::Grid> Grid_Tag2;  // switching it on lays the rows out again
  static inline Ref<engine::ui::ScrollView> ScrollView;

  // Lists the quest stored under Task_save, if it has begun and the field menu is open.
  static void AddButton(int /*Button_Num_ID*/, const std::string& /*Name*/, const std::string& /*Task_save*/) {}
};
