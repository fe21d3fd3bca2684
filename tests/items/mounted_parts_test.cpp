#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/yard.h"
#include "items/Game_TankWeapon.h"
#include "items/Player_Chassis.h"
#include "items/Player_Cpu.h"
#include "vehicles/Player.h"

using parts::Kind;

class MountedParts : public testing::Test {
 protected:
  void SetUp() override { startInYard(); }

  static void mount(const std::string& model, int level = 0) {
    const std::string instance = parts::inUse(parts::kindOf(model));
    secure().setText(instance + "_Id", model);
    secure().setInt(instance + "_Lv", level);
    Player::own()->GetWeaponSet();
    Game::Game_AllReTurn();
    runFrames(3);
  }
  static Player_Cpu& cpu() { return *Game::Main_Camera_obj->findBelow<Player_Cpu>(); }
};

TEST_F(MountedParts, BonusesComeAndGoWithThePart) {
  mount("Cpu4", 10);
  mount("Power10");
  mount("Chassis15");
  EXPECT_FLOAT_EQ(Player::See_cpu, 0.6f);
  EXPECT_EQ(Player::SpeedMax, 1.3f);
  EXPECT_EQ(Player::BeHitDown_chassis, 0);
  Game::Player_Sniper = true;
  mount("Chassis15");
  EXPECT_EQ(Player::BeHitDown_chassis, 100);

  for (const char* model : {"Cpu1", "Power1", "Chassis8"}) mount(model);
  EXPECT_EQ(Player::See_cpu, 0);
  EXPECT_EQ(Player::SpeedMax, 1);
  EXPECT_EQ(Player::Crit_chassis + Player::BeHitDown_chassis, 0);
}

TEST_F(MountedParts, AMissingPartIsReplacedFromStorageOrGranted) {
  Game_TankWeapon::GetTagWeapon("Power4", 0);
  for (const Kind kind : {Kind::Cpu, Kind::Power}) secure().setText(parts::inUse(kind) + "_Id", "");
  Game::Game_AllReTurn();
  runFrames(10);
  EXPECT_EQ(parts::modelOf(parts::inUse(Kind::Power)), "Power4");
  EXPECT_EQ(parts::modelOf(parts::inUse(Kind::Cpu)), "Cpu1");
  EXPECT_EQ(parts::modelOf("TankWeaponList_Cpu1"), "");
  EXPECT_EQ(Player::own()->Id_Power, "Power4");
}

TEST_F(MountedParts, TheEclipseArrayChargesByHitsAndFadesInPeace) {
  mount("Cpu9");
  const auto tick = [](bool hit, int times) {
    Game::Player_IsKeepHit = hit;
    while (times-- > 0) cpu().Cpu9_ReTurn();
    return cpu().Cpu9_StateOn;
  };
  EXPECT_FALSE(tick(true, 4));
  EXPECT_EQ(Player::See_cpu, 0.5f);
  EXPECT_TRUE(tick(true, 1));
  EXPECT_EQ(Player::CritValue_cpu, -0.3f);
  Game::IsFire = true;
  EXPECT_TRUE(tick(false, 30));
  Game::IsFire = false;
  EXPECT_TRUE(tick(false, 9));
  EXPECT_FALSE(tick(false, 1));
}

TEST_F(MountedParts, DevicesAreOutOnlyWhileTheirSystemIsMounted) {
  play("at 3 3");
  for (const char* model : {"Cpu6", "Cpu7", "Cpu14"}) {
    const auto isOut = [name = join("Player_", model, "_obj")] {
      return std::ranges::any_of(rootObjects(), [&](Object* root) { return root->name == name && root->isActive(); });
    };
    mount(model);
    runSeconds(0.5f);
    EXPECT_TRUE(isOut()) << model;
    mount("Cpu1");
    EXPECT_FALSE(isOut()) << model;
  }
}

TEST_F(MountedParts, TheAncientMachineShedsArmourOnlyWhenOverloaded) {
  mount("Power6");
  RoleAttributes& tank = Player::own()->stats();
  tank.Sp = tank.Sp_max;
  runSeconds(5);
  EXPECT_EQ(tank.Sp, tank.Sp_max);
  tank.Sp += 500;
  Game::Game_AllReTurn();
  ASSERT_TRUE(runUntil([&] { return tank.Sp != tank.Sp_max + 500; }, 30));
  const int shed = tank.Sp_max + 500 - tank.Sp;
  EXPECT_TRUE(shed > 0 && shed <= 20 && shed % 5 == 0) << shed;
}

TEST_F(MountedParts, ExperienceIsNeverLost) {
  const std::string chassis = parts::inUse(Kind::Chassis);
  EXPECT_GT(secure().getFloat(chassis + "_UseExp_Timer"), 0) << "driving counts";
  secure().setInt(chassis + "_UseExp_Exp", 0);
  Player_Chassis::Save_Exp(500);
  Player_Chassis::Save_Exp(2000);
  EXPECT_EQ(parts::drivingLevel(chassis), 3);
  runFrames(2);
  EXPECT_EQ(parts::drivingLevel(chassis), 4);
  EXPECT_NEAR(Player_Chassis::UseExp_exp, 2500 - 410 - 620 - 1190, 1);

  secure().setInt(chassis + "_UseExp_Lv", 5000);
  for (int reward = 0; reward < 3; ++reward) Player_Chassis::Save_Exp(2'000'000'000);
  EXPECT_EQ(Player_Chassis::UseExp_Lv, 100);
  EXPECT_EQ(secure().getInt(chassis + "_UseExp_Exp"), kMostCount);
}
