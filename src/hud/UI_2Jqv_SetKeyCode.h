#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// The table of key bindings, and one row of the page on which the player changes them.
class UI_2Jqv_SetKeyCode : public Component {
 public:
  static inline Key Move_Up = Key::None;
  static inline Key Move_Down = Key::None;
  static inline Key Move_Left = Key::None;
  static inline Key Move_Right = Key::None;
  static inline Key NextSay = Key::None;
  static inline Key UI = Key::None;
  static inline Key QuickKey_1 = Key::None;
  static inline Key QuickKey_2 = Key::None;
  static inline Key Map = Key::None;
  static inline Key Map_Up = Key::None;
  static inline Key Map_Down = Key::None;
  static inline Key Tank_Offon = Key::None;
  static inline Key Tank_RD = Key::None;
  static inline Key Tank_Sniper = Key::None;
  static inline Key Tank_Slow = Key::None;
  static inline Key Skill_0 = Key::None;
  static inline Key Skill_1 = Key::None;
  static inline Key Skill_2 = Key::None;
  static inline Key Skill_3 = Key::None;
  static inline Key Skill_4 = Key::None;
  static inline Key Skill_5 = Key::None;
  static inline Key Skill_6 = Key::None;
  static inline Key Team_Skill_1 = Key::None;
  static inline Key Team_Skill_2 = Key::None;
  static inline Key Team_Skill_3 = Key::None;
  static inline Key Pet_Use = Key::None;
  static inline Key Pet_See = Key::None;
  static inline Key LockTag_Tab = Key::None;
  static inline Key LockTag_Cancel = Key::None;
  static inline Key Skill_InstantaneousReaction = Key::None;

  static inline std::vector<std::string> Key_list;  // the store keys of all actions, in page order
  static inline std::string SetKey_TagName;         // store key of the row that waits for a key

  // Loads the bindings; an action that has none stored gets its default key.
  static void StartGetKeyCode();
  // Puts every action back on its default key.
  static void initialization();

  std::string Name;  // store key of this row's action; "DeleteAll" on the reset button

  void fields(Fields& f) override { f("Name", Name); }
  void started() override;
  void frame() override;
  void disabled() override;

 private:
  void click();
  void captureKey();
};
