// The smallest behaviours of the menus.
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Notices.h"
#include "items/Player_Chassis.h"

namespace {

// Imports all the experience that dismantled chassis have left behind into the mounted one, for one chip.
class UI_3Jqv_UseTankUseData_button : public Component {
 public:
  void pressed() override {
    const std::string chip = "Items_TankUseData", stored = chip + "_UseExp";
    const int experience = secure().getInt(stored);
    if (Game_Items::GetNum(chip) < 1 || experience < 1 || Game::User_Num != kOwnTank || Player_Chassis::Use_ID.empty())
      return notice::refuse("条件不足");

    Player_Chassis::Save_Exp(experience);
    secure().setInt(stored, 0);
    Game_Items::Get_Items(chip, -1, false);
    UI_All::Tip("使用了" + Game_Items::nameOf(chip));
    UI_All::OpenOrClose_UI(UI_All::TankUseData, false);
    UI_fire::Say_right_on = true;
  }
};
COMPONENT(UI_3Jqv_UseTankUseData_button);

// Remembers whether the tip's button is held down.
class UI_4Jqv_Tip : public Component {
 public:
  bool isPressed = false;

  void created() override {
    object().get<ui::Button>().onPress = [this](bool down) { isPressed = down; };
  }
};
COMPONENT(UI_4Jqv_Tip);

// Marks the object that holds the pictures of the second level.
class UI_2Jqv_Atlas : public Component {};
COMPONENT(UI_2Jqv_Atlas);

}  // namespace
