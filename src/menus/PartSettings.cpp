// The buttons beside the equipment view of the mounted control system and of the mounted chassis.
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Notices.h"
#include "items/TankParts.h"
#include "menus/Mounts.h"
#include "vehicles/Player.h"
#include "weapons/Player_SpecialWeapon.h"

namespace {

// Switches one setting of the control system.
class UI_3Jqv_WeaponView_Cpu_button : public Component {
 public:
  int Num = 1;  // the setting, from 1

  void fields(Fields& f) override { f("Num", Num); }
  void validate(Problems& problems) override {
    problems.require(Num >= 1 && Num <= std::ssize(kSettings), "there is no such setting");
  }

  void lateFrame() override {
    object().get<ui::Button>().icon = isMounted() && value() == 1 ? "TankSetWeapon_Tabon" : "TankSetWeapon_Taboff";
  }

  void pressed() override {
    if (!isMounted()) return notice::refuse("该C装置未使用");
    value() = value() != 1;
    plain().setInt(kSettings[Num - 1].key, value());
  }

 private:
  struct Setting {
    const char* key;
    int Player::*field;
  };
  static constexpr Setting kSettings[] = {
      {"CpuSet_ZhupaoLink", &Player::CpuSet_ZhupaoLink}, {"CpuSet_FupaoLink", &Player::CpuSet_FupaoLink},
      {"CpuSet_SeLink", &Player::CpuSet_SeLink},         {"CpuSet_PriorityToSky", &Player::CpuSet_PriorityToSky},
      {"CpuSet_Intercept", &Player::CpuSet_Intercept},   {"CpuSet_ReactionTime", &Player::CpuSet_ReactionTime},
  };

  static bool isMounted() { return Player::own() && parts::inUse(parts::Kind::Cpu) == UI_All::TankWeaponListID; }
  int& value() const { return Player::own()->*kSettings[Num - 1].field; }
};
COMPONENT(UI_3Jqv_WeaponView_Cpu_button);

// One of the chassis' two tabs, or the choice of the gun that launches special shells.
class UI_3Jqv_WeaponView_Chassis_button : public Component {
 public:
  enum Role { kShellTab = 1, kDeviceTab = 2, kFirstLauncher = 5 };
  int Num = kShellTab;

  void fields(Fields& f) override { f("Num", Num); }

  void lateFrame() override {
    if (Num >= kFirstLauncher) return showLauncher();
    object().get<ui::Button>().usable = UI_All::Panel_3jqv_SetChassis_TabNum != tab();
  }

  void pressed() override {
    if (Num >= kFirstLauncher) {
      Special::Use_SpecialWeapon_SelectNum = mount();
      plain().setInt("Use_SpecialWeapon_SelectNum", mount());
      Special::Use_SpecialWeapon_ReCheck = true;
    } else {
      UI_All::Panel_3jqv_SetChassis_TabNum = tab();
    }
    UI_All::Panel_3Jqv_WeaponView_ReTurn = true;
    Game::Game_AllReTurn();
  }

 private:
  using Special = Player_SpecialWeapon;

  int tab() const { return Num - kShellTab; }
  int mount() const { return Num - kFirstLauncher; }

  void showLauncher() {
    using enum mounts::Choice;
    const auto choice = Special::Use_SpecialWeapon_SelectNum == mount() ? Chosen
                        : Special::Use_SpecialWeapon_CheckCan[mount()]  ? Open
                                                                        : Barred;
    mounts::describe(object(), mount());
    mounts::offer(object(), choice, "TankSetWeapon_button_Pos", "2");
  }
};
COMPONENT(UI_3Jqv_WeaponView_Chassis_button);

}  // namespace
