#include "items/Game_TankWeapon.h"
#include "menus/UI_2Jqv_TankWeaponList_tabsave_button.h"
#include "menus/menu_test.h"
#include "weapons/Player_SpecialWeapon.h"

namespace {

using Presets = UI_2Jqv_TankWeaponList_tabsave_button;
using parts::Kind;

class Equipment : public MenuTest {
 protected:
  static std::string key(const std::string& slot) { return "TankWeaponList_" + slot; }
  static void give(std::initializer_list<const char*> models) {
    for (const char* model : models) Game_TankWeapon::GetTagWeapon(model, 0);
  }
  static void open(const char* tab) {
    openPage(UI_2Jqv::kEquipment);
    press(tab);
  }
  static Names rows() { return shownChildren(*widgetNamed(key("Fupao0")).parent()); }
  static std::string usable(const char* family, int first, int last) {
    std::string marks;
    for (int n = first; n <= last; ++n) marks += buttonNamed(join(family, n)).usable ? 'x' : '-';
    return marks;
  }
  // Each mount's weapon and layout.
  static std::string armament() {
    std::string all;
    for (int mount = 0; mount < parts::MountCount; ++mount)
      all += join(mount ? " " : "", tank().Id_Weapon[mount], "@", parts::layoutOn(mount));
    return all;
  }
};

TEST_F(Equipment, MountedPartsComeFirstThenTheBest) {
  give({"Fupao3", "Fupao2", "Fupao3", "Fupao3", "Fupao3"});  // of grades 1 and 3
  secure().setInt(key("Fupao4_Lv"), 3);
  secure().setInt(key("Fupao5_Lv"), 99);
  open("副炮");
  EXPECT_EQ(rows(), (Names{key("Fupao0"), key("Fupao5"), key("Fupao4"), key("Fupao2"), key("Fupao1"), key("Fupao3")}));
  EXPECT_TRUE(shows("使用中"));
  EXPECT_TRUE(shows("+3"));
  EXPECT_FALSE(buttonNamed("Fupao").usable);
}

TEST_F(Equipment, RowsWarnOfLowShellsAndDurability) {
  const std::string red = UI_All::Color_Red, yellowish = UI_All::Color_Yellowish;
  const struct {
    int shells, durability;
    std::string marks;
  } kCases[] = {{2, 20, red + "弹" + red + "耐"},
                {3, 21, yellowish + "弹" + yellowish + "耐"},
                {5, 51, yellowish + "弹"},
                {6, 50, yellowish + "耐"}};
  give({"Zhupao2"});
  plain().setInt("Zhupao2_BulletMax_Value", 10);
  for (const auto& [shells, durability, marks] : kCases) {
    secure().setInt(key("Zhupao1_Bullet"), shells);
    secure().setInt(key("Zhupao1_Naijiu"), durability);
    open("主炮");
    EXPECT_EQ(labelNamed(key("Zhupao1/Warnings")), marks);
  }
}

TEST_F(Equipment, OneButtonMountsMovesAndTakesOff) {
  give({"Fupao3"});
  open("副炮");
  press(key("Fupao1"));
  EXPECT_TRUE(shows("未选择位置"));
  EXPECT_EQ(usable("Mount", 0, 2), "-x-");
  press("Mount1");
  press("装备");
  expectTip("已装备");
  EXPECT_EQ(armament(), "Zhupao1@1 Fupao3@1 Se1@2");
  EXPECT_EQ(rows(), (Names{key("Fupao1"), key("Fupao0")}));

  press(key("Fupao1"));
  press("Layout6");
  press("装备");
  expectTip("已装备");
  EXPECT_EQ(armament(), "Zhupao1@1 Fupao3@6 Se1@2");

  press(key("Fupao1"));
  press("卸下");
  expectTip("已卸下");
  EXPECT_EQ(armament(), "Zhupao1@1 @0 Se1@2");
}

TEST_F(Equipment, TwoGunsOfAKindCannotShareALayout) {
  Game_TankWeapon::SetChassis(2, 2);
  give({"Fupao1"});
  open("副炮");
  press(key("Fupao1"));
  EXPECT_EQ(usable("Mount", 0, 2), "-xx");
  press("Mount2");
  EXPECT_EQ(usable("Layout", 1, 8), "-xxxxxxx");
  EXPECT_TRUE(shows("未选择位置"));  // its usual layout is the taken one
  press("Layout2");
  press("装备");
  EXPECT_EQ(armament(), "Zhupao1@1 Fupao1@1 Fupao1@2");
}

TEST_F(Equipment, EveryWeaponOfTheCatalogueCanBeMounted) {
  give({"Zhupao1", "Fupao1", "Se1"});
  open("主炮");
  for (int mount = 0; mount < parts::MountCount; ++mount) {
    const std::string instance = parts::instanceKey(parts::Kinds[mount], 1);
    for (int n = 1; n < 100; ++n) {
      const std::string model = join(parts::word(parts::Kinds[mount]), n);
      if (parts::nameOf(model).empty()) continue;
      secure().setText(instance + "_Id", model);
      UI_All::TankWeaponListID = instance;
      UI_All::OpenOrClose_UI(UI_All::WeaponView, true);
      runFrames(3);
      press(join("Mount", mount));
      EXPECT_TRUE(buttonNamed("Equip").usable) << model;
      EXPECT_TRUE(shows("装备")) << model;
    }
  }
}

TEST_F(Equipment, OnlyAnUnlockedSparePartIsDismantled) {
  give({"Fupao3"});
  open("副炮");
  press(key("Fupao0"));
  EXPECT_TRUE(shows("无法拆解"));
  press("Close");

  press(key("Fupao1"));
  press("Lock");
  expectTip("已锁定该装备");
  EXPECT_TRUE(shows("无法拆解"));
  EXPECT_TRUE(widgetNamed(key("Fupao1/Locked")).isActive());
  press("Lock");
  expectTip("已解除锁定该装备");
  press("Dismantle");
  press("Confirm");
  expectTip("成功拆解");
  EXPECT_EQ(rows(), Names{key("Fupao0")});
  EXPECT_FALSE(UI_All::Panel_3Jqv_WeaponView_on || UI_All::Panel_3Jqv_RemoveWeapon_on);
}

TEST_F(Equipment, NothingChangesInAFight) {
  give({"Power2"});
  Presets::SaveSet(1);
  plain().setText("SaveSet_Use_Power_0_1", key("Power1"));
  open("引擎");
  Game::IsFire = true;
  Presets::LoadSet(1);
  runFrames(3);
  expectTip("战斗中，不可更换装备");
  press(key("Power1"));
  press("装备");
  expectTip("战斗中，不可更换装备");
  press("Dismantle");
  press("Confirm");
  expectTip("战斗中，不可拆解装备");
  EXPECT_EQ(parts::inUse(Kind::Power), key("Power0"));
  EXPECT_EQ(parts::modelOf(key("Power1")), "Power2");
}

TEST_F(Equipment, APresetRestoresAllSixPartsWhateverWasViewedLast) {
  give({"Fupao3", "Cpu2", "Power2", "Chassis3"});
  Presets::SaveSet(3);
  EXPECT_EQ(plain().getText("SaveSet_Use_Chassis_03"), key("Chassis0"));
  EXPECT_EQ(plain().getText("SaveSet_Use_Cpu_0_3"), key("Cpu0"));

  for (const char* slot : {"Cpu1", "Power1", "Chassis1"}) Game_TankWeapon::UseWeapon(key(slot), 0, 0);
  Game_TankWeapon::SetChassis(2, 2);
  Game_TankWeapon::UseWeapon(key("Fupao1"), 1, 1);
  Game_TankWeapon::UseWeapon(key("Fupao0"), 2, 4);
  Presets::SaveSet(1);

  UI_All::TankWeaponListID = key("Zhupao0");
  Presets::LoadSet(3);
  EXPECT_EQ(armament(), "Zhupao1@1 Fupao1@1 Se1@2");
  EXPECT_EQ((Names{tank().Id_Cpu, tank().Id_Power, tank().Id_Chassis}), (Names{"Cpu1", "Power1", "Chassis1"}));
  Presets::LoadSet(1);
  EXPECT_EQ(armament(), "Zhupao1@1 Fupao3@1 Fupao1@4");
  EXPECT_EQ((Names{tank().Id_Cpu, tank().Id_Power, tank().Id_Chassis}), (Names{"Cpu2", "Power2", "Chassis3"}));

  // Without its chassis the second secondary gun has no mount.
  Presets::LoadSet(3);
  Game_TankWeapon::RemoveWeaponList(key("Chassis1"));
  open("主炮");
  EXPECT_FALSE(buttonNamed("Preset2/Load").usable);
  buttonNamed("Preset1/Load").click();
  runFrames(3);
  expectTip("部分装备已不存在或无法安装");
  EXPECT_EQ(armament(), "Zhupao1@1 Fupao3@1 Se1@2");
  EXPECT_EQ(tank().Id_Chassis, "Chassis1");
}

TEST_F(Equipment, TheControlSystemKeepsItsSwitches) {
  open("C装置");
  press(key("Cpu0"));
  for (const int wanted : {1, 0}) {
    press("副炮联动");
    EXPECT_EQ(tank().CpuSet_FupaoLink, wanted);
    EXPECT_EQ(plain().getInt("CpuSet_FupaoLink"), wanted);
  }
}

TEST_F(Equipment, TheChassisChoosesTheGunForSpecialShells) {
  Game_TankWeapon::SetChassis(2, 1);
  give({"Zhupao1"});
  Game_TankWeapon::UseWeapon(key("Zhupao1"), 2, 2);
  Game_Items::Get_Items("Items_SpecialSkill_1", 3, false);
  Game_Items::UseItems("Items_SpecialSkill_1");
  runSeconds(1);
  open("底盘");
  press(key("Chassis0"));
  EXPECT_EQ(usable("Launcher", 0, 2), "--x");
  press("Launcher2");
  EXPECT_EQ(usable("Launcher", 0, 2), "x--");
  EXPECT_EQ(plain().getInt("Use_SpecialWeapon_SelectNum"), 2);
  press("辅助装置");
  EXPECT_TRUE(shows("缺少辅助装置"));
}

}  // namespace
