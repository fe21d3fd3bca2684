// The hunter's skill list, his weapon list and the lens bench.
#include "engine/ui/ui.h"
#include "hero/on_foot.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "vehicles/Player.h"

namespace {

void openHisPage() { play("key Escape\nwait 0.3\npress \"角色属性\"\nwait 0.3"); }

void chooseFirstRow(const std::string& popup) {
  ui::button(*ui::part(Game::Main_Camera_obj->root(), popup + "/List").children().front(), "Choose").click();
  runSeconds(0.1f);
}

void openBench() {
  UI_All::OpenOrClose_UI(UI_All::LensSetup, true);
  runSeconds(0.3f);
}

using Kit = Human_Weapon_all;

}  // namespace

TEST(SkillList, ALevelPaysForASkillThatActsOnTheTankAndFragmentsTakeItBack) {
  startOnFoot();
  const int crit = Player::own()->Crit;
  secure().setInt("Hunter_exp", 1499);
  spawn("Npc_ant_1", {0, 3});
  for (int shot = 0; shot < 20 && Player_1::Hunter_Lv == 1; ++shot) play("key J 1.1\nkey K");
  runSeconds(11);

  openHisPage();
  play("expect text \"Lv.2\"\npress \"技能\"\nwait 0.3");
  for (int press = 0; press < 3; ++press) chooseFirstRow("Skills");
  EXPECT_TRUE(shows("提高战车攻击暴击几率 15%"));
  EXPECT_TRUE(shows("已满级"));
  EXPECT_EQ(plain().getInt("Skill_Points"), 3);
  EXPECT_EQ(Player::own()->Crit, crit + 15);

  const char* reset = "press \"重置\"\nwait 0.3\npress \"确定\"\nwait 0.3";
  Game_Items::Get_Items("Items_MemoryFragments", 5, false);
  play(reset);
  EXPECT_TRUE(shows("不足[5/6]"));
  Game_Items::Get_Items("Items_MemoryFragments", 1, false);
  play("key Escape\nwait 0.3");
  play(reset);
  EXPECT_TRUE(shows("技能已重置"));
  EXPECT_EQ(plain().getInt("Skill_Points"), 6);
  EXPECT_EQ(Game_Items::GetNum("Items_MemoryFragments"), 0);
  EXPECT_EQ(Player::own()->Crit, crit);
}

TEST(WeaponList, ShowsWhatHeOwnsAndChangesItOutsideAFight) {
  plain().setInt("Human_Weapon_Num", Player_1::kSword);
  startOnFoot();
  openHisPage();
  play("press \"主武器\"\nwait 0.3\nexpect text \"750\"\nexpect no text \"散弹枪\"");
  chooseFirstRow("HunterWeapons");
  EXPECT_EQ(plain().getInt("Human_Weapon_Num"), Player_1::kRocketLauncher);
  EXPECT_EQ(Player_1::Skill_Mp, 12);
  play("key Escape\nwait 0.2\nkey Escape\nwait 0.2\nkey Escape");

  arm(Player_1::kSword);
  spawn("Npc_ant_1", {0, 6});
  ASSERT_TRUE(runUntil([] { return Game::IsFire; }));
  openHisPage();
  play("press \"主武器\"\nwait 0.3");
  chooseFirstRow("HunterWeapons");
  EXPECT_TRUE(shows("战斗中，不可更换装备"));
  EXPECT_EQ(Player_1::Human_Weapon_Num, Player_1::kSword);
}

TEST(LensBench, WhatIsConfirmedStaysAndALensCountsByItsSlot) {
  startOnFoot();
  Game_Items::Get_Items("Items_LensAtkLv2", 1, false);
  openBench();
  play("press \"Tab5\"\nwait 0.1\nexpect text \"背包里没有\"\npress \"Tab4\"\nwait 0.1\nexpect text \"位置 4\"");
  play("press \"lens_cell\"\nwait 0.3\npress \"使用\"\nwait 0.3\nexpect text \"C级\"\npress \"确定\"\nwait 1");
  EXPECT_TRUE(shows("调整好了"));
  EXPECT_EQ(Kit::lensIn(4), "Items_LensAtkLv2");
  EXPECT_EQ(Game_Items::GetNum("Items_LensConsumeLv1"), 1);
  EXPECT_EQ(plain().getInt("HumanWeapon5_AtkLv_value"), 1 + 4 * 2);
  EXPECT_EQ(plain().getInt("Human_Weapon_5_Mp"), 27 + 4 + 6 - 3);
}

TEST(LensBench, ATryOutIsUndoneByCancellingAndByAnEndedProgram) {
  startOnFoot();
  plain().setText("HumanWeapon5_SetList_3", "");
  Game_Items::Get_Items("Items_LensAtkLv2", 1, false);
  for (const bool cancels : {true, false}) {
    openBench();
    Kit::Weapon5_Set("Items_LensAtkLv2", 1);
    Kit::Weapon5_Set("Items_LensAtkLv1", 3);  // from the first slot into the empty one
    Kit::Weapon5_Set("Items_LensAtkLv2", 5);  // no source lens
    if (cancels) {
      play("press \"取消\"\nwait 1\nkey Space\nwait 0.5\nkey Space");
    } else {
      Kit::HumanWeapon5_SetList_Temp = UI_All::Panel_HumanWeapon5_Set_on = false;
      openScene("playing");
      runSeconds(5);
    }
    EXPECT_EQ(Kit::lensIn(1), "Items_LensAtkLv1");
    EXPECT_EQ(Kit::lensIn(3), "");
    EXPECT_EQ(Kit::lensIn(5), "Items_LensBlueCrystal");
    EXPECT_EQ(Game_Items::GetNum("Items_LensAtkLv1"), 0);
    EXPECT_EQ(Game_Items::GetNum("Items_LensAtkLv2"), 1);
  }
}
