#pragma once

#include <string>

#include "engine/draw/animator.h"
#include "items/UseTarget.h"

// A treasure chest. It opens once and stays open for ever; some ask for a code first.
class Items_Display_GetBox : public UseTarget {
 public:
  static inline std::string Save_Items_Display_Num;  // "1" for every chest that has been opened

  int This_Num = 0;  // its place in that text; no two chests of the world share one
  // An item id or "Gold", with the amount; or a kind of tank part, "Human_Weapon" or "Human_SecondaryWeapon",
  // with the number of the model.
  std::string Items_Name;
  int Items_GetNum = 1;
  bool NeedPassword = false;
  std::string Password;        // empty: the common code of the settings
  std::string Password_Input;  // left here by the code panel
  Ref<Animator> Box_an;        // "off" is closed, "on" open

  void Get();  // hands over the content, and opens unless that has to stay inside

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void enabled() override;
  void started() override;
  void pressed() override;
  void lateFrame() override;

 private:
  bool holdsPart() const;
  bool holdsHunterWeapon() const;
  std::string contentId() const;
  bool giveContent();
  void askForCode();
  void watchCodePanel();
};
