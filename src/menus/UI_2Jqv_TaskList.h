#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// The adventure log: one row for every running quest, and what the chosen one asks for.
class UI_2Jqv_TaskList : public Component {
 public:
  static inline int Num_ID = 0;  // the chosen quest; 0 is the main quest, and gives way to a side quest newly listed
  static inline std::string text_tip;  // written by the quest log

  // Lists the quest stored under Task_save, if it has begun and the field menu is open.
  static void AddButton(int Button_Num_ID, const std::string& Name, const std::string& Task_save);

  void fields(Fields& f) override { f("TaskList_button", TaskList_button); }
  void enabled() override;
  void lateFrame() override;

 private:
  struct Quest {
    int number;
    std::string title, key;
  };
  static inline std::vector<Quest> TaskList;

  Ref<Object> TaskList_button;  // the template of a row
};
