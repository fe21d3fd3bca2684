#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"
#include "engine/input.h"
#include "engine/ui/ui.h"

// The table of key bindings, and one row of the page on which the player changes them.
class UI_2Jqv_SetKeyCode : public Component {
 public:
  static inline Key Move_Up;
  static inline Key Move_Down;
  static inline Key Move_Left;
  static inline Key Move_Right;
  static inline Key NextSay;
  static inline Key UI;
  static inline Key QuickKey_1;
  static inline Key QuickKey_2;
  static inline Key Map;
  static inline Key Map_Up;
  static inline Key Map_Down;
  static inline Key Tank_Offon;
  static inline Key Tank_RD;
  static inline Key Tank_Sniper;
  static inline Key Tank_Slow;
  static inline Key Skill_0;
  static inline Key Skill_1;
  static inline Key Skill_2;
  static inline Key Skill_3;
  static inline Key Skill_4;
  static inline Key Skill_5;
  static inline Key Skill_6;
  static inline Key Team_Skill_1;
  static inline Key Team_Skill_2;
  static inline Key Team_Skill_3;
  static inline Key Pet_Use;
  static inline Key Pet_See;
  static inline Key LockTag_Tab;
  static inline Key LockTag_Cancel;
  static inline Key Skill_InstantaneousReaction;

  static inline std::vector<std::string> Key_list;  // the store keys of all actions, in page order
  static inline std::string SetKey_TagName;         // store key of the row that waits for a key

  // Loads the bindings; an action that has none stored gets its default key.
  static void StartGetKeyCode();
  // The binding that is stored under this key; a name that cannot be bound is stored as "None".
  static Key ResetKeyCode(const std::string& ID);
  // Puts every action back on its default key.
  static void initialization();
  // The pad's button of that number, unless the player has given it an action of his own. The next line may share it.
  static Key sparePadButton(int number);
  // Takes a press of the key for the next line, or of the pad's button that began the talk.
  static bool takeNextSay();
  // What is printed on the key: "1" for Alpha1, "Esc" for Escape; empty for none.
  static std::string keyCap(Key);

  std::string Name;  // store key of this row's action; "DeleteAll" on the reset button

  Ref<ui::Label> label_name, label_key;

  void fields(Fields& f) override;
  void frame() override;
  void pressed() override;
  void disabled() override;

 private:
  void captureKey();
};
