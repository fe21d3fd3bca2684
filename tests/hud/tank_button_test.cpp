#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/bare_hud.h"
#include "hud/buttons/UI_button_skill.h"
#include "hud/buttons/UI_button_slow.h"
#include "party/Game_Hunter.h"
#include "weapons/Player_SpecialWeapon.h"

namespace {

using Special = Player_SpecialWeapon;

class TankButtons : public BareHud {
 protected:
  void mount(PerSlot<std::string> models) {
    tank->Id_Weapon = models;
    tank->Fire_Weapon_can = {true, true, true};
    tank->Fire_Weapon_cd = {4, 5, 6};
    tank->Bullet_Weapon = tank->BulletMax_Weapon = {9, 9, 9};
    refresh();
  }
  static void refresh() { runSeconds(0.55f); }
  static UI_button_skill& button(const char* name) {
    return hud(join("playing_tank_skill/", name)).get<UI_button_skill>();
  }
};

}  // namespace

TEST_F(TankButtons, SwitchingOnCountsDownAndSwitchingOffDoesNot) {
  mount({"Zhupao1", "Fupao1", ""});
  Game_Hunter::Skill_TankZhupaoCD = 0.25f;
  strike("J");
  strike("K");
  strike("L");
  EXPECT_EQ(tank->Fire_Weapon_on, (PerSlot<bool>{true, true, false}));
  EXPECT_NEAR(button("Slot0").timer, 2.9f, 0.02f);

  runSeconds(1.6f);
  strike("J");
  strike("K");
  EXPECT_EQ(tank->Fire_Weapon_on, (PerSlot<bool>{true, false, false})) << "the main gun is still locked";
  EXPECT_EQ(button("Slot1").timer, 0);
  EXPECT_TRUE(button("Slot1").button().usable);
}

TEST_F(TankButtons, APadFiresWithoutAnySettingButForTheButtonsGivenAway) {
  mount({"Zhupao1", "Fupao1", ""});
  plain().setText("SetKey_Pet_Use", "JoystickButton2");
  UI_2Jqv_SetKeyCode::StartGetKeyCode();
  play("key JoystickButton2\nkey JoystickButton3");
  EXPECT_EQ(tank->Fire_Weapon_on, (PerSlot<bool>{false, true, false}));
}

TEST_F(TankButtons, LinkedGunsStartTogetherExceptOneThatIsWaiting) {
  tank->CpuSet_ZhupaoLink = 1;
  tank->Fire_Weapon_WaitCd[1] = 8;
  mount({"Zhupao1", "Zhupao2", "Zhupao3"});
  EXPECT_EQ(tank->Fire_Weapon_WaitCd[1], 0);
  EXPECT_GT(button("Slot1").timer, 7);
  strike("J");
  EXPECT_EQ(tank->Fire_Weapon_on, (PerSlot<bool>{true, false, true}));
  EXPECT_NEAR(button("Slot2").timer, 6, 0.05f);
}

TEST_F(TankButtons, ASlotSaysWhatItLacks) {
  const struct {
    int shells, most, durability;
    bool canFire;
    const char *count, *warning;
    bool usable;
  } cases[] = {
      {5, 9, 100, true, "[FFFFFFFF]5", "", true},
      {0, 0, 100, true, "[FFFFFFFF]-", "", true},
      {0, 9, 100, true, "[FF2500FF]0", "", false},
      {5, 9, 0, true, "[FF2500FF]损坏", "", false},
      {5, 9, 100, false, "[FFFFFFFF]5", "[FFA300FF]缺少\n目标", false},
  };
  mount({"Se1", "", ""});
  tank->NeedTag[0] = true;
  for (const auto& c : cases) {
    tank->Bullet_Weapon[0] = c.shells, tank->BulletMax_Weapon[0] = c.most;
    tank->Naijiu_Weapon[0] = c.durability, tank->Fire_Weapon_can[0] = c.canFire;
    refresh();
    EXPECT_EQ(button("Slot0").label_bullet->text, c.count);
    EXPECT_EQ(button("Slot0").label_cd->text, c.warning);
    EXPECT_EQ(button("Slot0").button().usable, c.usable) << c.count;
  }
}

TEST_F(TankButtons, ASpecialShellSharesTheCountdownOfItsGun) {
  Special::SpecialWeaponID = "Items_SpecialSkill_1";
  Special::AuxiliaryDeviceID = "Items_SpecialSkill_2";
  Special::Use_SpecialWeapon_SelectNum = 1;
  Special::Use_SpecialWeapon_Can = true;
  Game::IsUse_obj = createObject("Chest");
  mount({"", "Zhupao1", ""});
  refresh();
  EXPECT_NEAR(button("Shell").object().localPlace().x, 387.8f, 0.01f);
  EXPECT_NEAR(button("Use").object().localPlace().x, 267.8f, 0.01f);

  strike("H");
  EXPECT_TRUE(Special::SpecialWeapon_On && tank->Fire_WeaponBySpecial_on[1] && tank->Fire_Weapon_on[1]);
  EXPECT_NEAR(button("Slot1").timer, 5, 0.05f);
  EXPECT_FALSE(button("Slot1").button().usable);

  Special::Use_AuxiliaryDevice_NeedID = "Items_Gasoline";
  strike("O");
  EXPECT_FALSE(Special::AuxiliaryDevice_On);
  Special::Use_AuxiliaryDevice_Power = 1;
  strike("O");
  EXPECT_TRUE(Special::AuxiliaryDevice_On);
  strike("E");
  EXPECT_TRUE(Game::IsUse_IsByUse);
}

TEST_F(TankButtons, TheGearChangesTwiceAndThenWaits) {
  for (const bool reverse : {true, false, false}) {
    strike("R");
    EXPECT_EQ(Game::BackUp, reverse);
  }
  runSeconds(1.6f);
  strike("R");
  EXPECT_TRUE(Game::BackUp);
}

TEST_F(TankButtons, NothingActsOrCountsWhileTheWorldStandsStill) {
  mount({"Zhupao1", "Zhupao1", ""});
  strike("J");
  const float left = button("Slot0").timer;
  Game::ActionStop = true;
  press("Slot1");
  runSeconds(1);
  EXPECT_FALSE(tank->Fire_Weapon_on[1]);
  EXPECT_EQ(button("Slot0").timer, left);
}

TEST_F(TankButtons, TheOverloadNoticeOffersOnlyWhatHelps) {
  stats->Sp = stats->Sp_max = 50;
  tank->T_Di = -80;
  tank->Naijiu_Power = 0;
  Game::Player_Sniper = true;
  runSeconds(1.3f);
  EXPECT_FALSE(Game::Player_Sniper);
  strike("X");
  runFrames(2);
  EXPECT_TRUE(shows("引擎损坏，请尽快回城镇维修"));
  press("无法操作");
  EXPECT_EQ(stats->Sp, 50);

  tank->Naijiu_Power = 100;
  runSeconds(1.1f);
  press("拆卸装甲片");
  EXPECT_EQ(stats->Sp, 0);
  EXPECT_FALSE(UI_button_slow::on);
}

TEST(RealTank, TheOverloadNoticeShedsArmourDownToTheLimit) {
  play("start world\nuntil text \"560\" within 10");
  RoleAttributes& stats = Player::own()->stats();
  stats.Sp = stats.Sp_max + 30;
  Game::Game_AllReTurn();
  play(
      "wait 1.5\npress \"Overload\"\nuntil text \"超过最大载重，可尝试拆卸装甲片\" within 1\nwait 0.2\n"
      "press \"拆卸装甲片\"\nuntil text \"战车行驶速度正常\" within 1\nkey Escape\nwait 1.5");
  EXPECT_EQ(stats.Sp, stats.Sp_max);
  EXPECT_EQ(Player::own()->T_Di, 0);
  EXPECT_FALSE(ui::findButton("Overload"));
}
