// The three bounties of the train line as a player meets them, with the parts that the earlier bounties gave him.
#include "areas/newcomer.h"
#include "core/Game_EventTimer.h"
#include "core/MainCamera.h"
#include "support/testing.h"

namespace {

struct TrainLineFight : testing::Test, Newcomer {
  TrainLineFight() {
    beginNewGame(1);
    for (const char* part : {"Chassis", "Zhupao", "Fupao", "Se", "Power"})
      play(join("protected TankWeaponList_", part, "0_Lv 6"));
    play(R"(protected TankWeaponList_Zhupao0_Id "Zhupao4"
protected TankWeaponList_Fupao0_Id "Fupao3"
protected TankWeaponList_Se0_Id "Se4"
protected TankWeaponList_Power0_Id "Power4"
protected TankWeaponList_Chassis0_Id "Chassis3"
protected Items_Armoredbag3 40
plain QuickKey_1_Tank "Items_Armoredbag3"
protected Items_hp3 20
plain QuickKey_2_Tank "Items_hp3"
protected Gold 90000
protected TankWeaponList_Chassis0_UseExp_Lv 10
plain Hp 99999
plain Task_Main_ID 31
travel Scene_Lado OutDian_Scene_Lado_To_Out)");
    Player::ReTurn = true;
    wait(4);
    shop({{0, -9}});
  }

  static const Enemy* findBoss(const std::string& Kill) {
    const Enemy* found = nullptr;
    for (Object* unit : rootObjects())
      unit->eachBelow<Enemy>([&](const Enemy& enemy) {
        if (enemy.Kill == Kill && enemy.hasStarted()) found = &enemy;
      });
    return found;
  }

  // He drives round that place, and keeps his shells for when they can reach the boss.
  void fight(const std::string& Kill, Vec2 centre, float radius) {
    for (const float end = seconds + 600; seconds < end && !Game::Dead && plain().getInt(Kill + "_Kill") == 0;
         wait(0.1f)) {
      if (UI_NpcSay::NpcSay_on) play("key Space");
      if (UI_All::Panel_3Jqv_Tip_on) play("wait 1\npress \"确定\"\nwait 0.5");
      const Enemy* boss = findBoss(Kill);
      if (!boss) continue;
      const Vec2 outward = direction(heading(centre, Game::Player_Pos, 0));
      input::feed::stick(
          normalized(rotated(outward, 90) + outward * (radius - distance(centre, Game::Player_Pos)) * 0.4f));
      if (stats().Sp < stats().Sp_max - 2000) play("key 1");
      if (stats().Hp < stats().Hp_max - 3000) play("key 2");

      const Object* foam = boss->object().child("Foam");
      const bool isOpen = !(foam && foam->isActive());
      if (isOpen != tank().Fire_Weapon_on[1]) play("key K");
      if (!isOpen) continue;
      Game::TagLock_NpcObj = boss->object();  // as a tap on it does
      for (const auto& [slot, key] : {std::pair{0, "key J"}, {2, "key L"}})
        if (tank().Fire_Weapon_can[slot] && !tank().Fire_Weapon_on[slot] && tank().Bullet_Weapon[slot] > 0) play(key);
    }
    ASSERT_EQ(plain().getInt(Kill + "_Kill"), 1) << report("it still lives");
  }
};

TEST_F(TrainLineFight, TheCrabFallsInItsCanal) {
  play("travel Scene_Garbage OutDian_Scene_TrainDesert1_To_Garbage\nwait 2\nat 24 -10");
  fight("Boss_MachineCrab", {24, -10}, 2.5f);
  play("expect protected TankWeaponList_Cpu1_Id == \"Cpu3\"");
}

TEST_F(TrainLineFight, TheWormSetsOutUnderItsLinesAndHeCanDriveOffItsMark) {
  play("travel Scene_TrainDesert1 OutDian_Scene_Train_To_TrainDesert1\nwait 2\nat 0 11");
  play("until text \"（前方大型生物）\" within 5\nwait 1");
  const Enemy& worm = *findBoss("Boss_SandWorm");
  EXPECT_TRUE(worm.stats().IsHide);
  const int armour = stats().Sp;
  play("stick 90 1\nwait 7\nexpect text \"（前方大型生物）\"");
  EXPECT_FALSE(worm.stats().IsHide);
  EXPECT_LT(distance(worm.object().place(), {0, 11}), 1);
  EXPECT_EQ(stats().Sp, armour);
}

TEST_F(TrainLineFight, TheGirlIsTheAmoebaAndPosesOnlyOnce) {
  const std::string enter = "travel Scene_Garbage_MineB1F OutDian_Scene_Garbage_To_Garbage_MineB1F\n";
  play(enter + R"(until text "救命啊" within 5
key Space
wait 2
at 10 9
wait 1
key E
until text "救我！" within 3
wait 1
key Space
wait 1
key Space
wait 0.5
key Space
until units 嗜血变形虫 == 1 within 2
wait 0.5
expect no text "（前方大型生物）")");
  EXPECT_EQ(MainCamera::MC_NowValue, 3);
  fight("Boss_Amoeba", {13, 9}, 6);
  play("expect protected TankWeaponList_Chassis1_Id == \"Chassis4\"");

  const std::string comeBack = "travel Scene_Garbage OutDian_Scene_Garbage_MineB1F_To_Garbage\n" + enter;
  play(comeBack + "wait 2\nexpect no text \"救命啊\"\nexpect units 嗜血变形虫 == 0");
  Game_EventTimer::Boss_Amoeba_Timer = 0;
  play(comeBack + "wait 2\nat 4 12");
  play("until text \"（前方大型生物）\" within 6");
}

}  // namespace
