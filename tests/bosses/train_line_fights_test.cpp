// The three bounties of the train line as a player meets them, with the parts that the earlier bounties gave him.
#include "bosses/bounty_hunter.h"
#include "core/Game_EventTimer.h"
#include "core/view/MainCamera.h"
#include "support/testing.h"

namespace {

struct TrainLineFight : testing::Test, BountyHunter {
  TrainLineFight() {
    // Runs before each test body, so the scripts start with the tank already equipped.
    equip({{"Zhupao", "Zhupao4"}, {"Fupao", "Fupao3"}, {"Se", "Se4"}, {"Power", "Power4"}, {"Chassis", "Chassis3"}}, 6);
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
  // He drives off for seven seconds. The worm still surfaces within one unit of (0, 11), where he
  // had been put, and the unchanged Sp shows that it missed him.
  play("stick 90 1\nwait 7\nexpect text \"（前方大型生物）\"");
  EXPECT_FALSE(worm.stats().IsHide);
  EXPECT_LT(distance(worm.object().place(), {0, 11}), 1);
  EXPECT_EQ(stats().Sp, armour);
}

TEST_F(TrainLineFight, TheGirlIsTheAmoebaAndPosesOnlyOnce) {
  // Kept apart from the rest of the script because both return journeys below end with the same
  // step.
  const std::string enter = "travel Scene_Garbage_MineB1F OutDian_Scene_Garbage_To_Garbage_MineB1F\n";
  play(enter + R"(until text "啊！救我" within 5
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
  play(comeBack + "wait 2\nexpect no text \"啊！救我\"\nexpect units 嗜血变形虫 == 0");
  // The visit before found neither the girl nor the amoeba. With the timer at zero the same
  // journey leads to the announcement of the boss, and the script needs no key for a dialogue on
  // the way.
  Game_EventTimer::Boss_Amoeba_Timer = 0;
  play(comeBack + "wait 2\nat 4 12");
  play("until text \"（前方大型生物）\" within 6");
}

TEST_F(TrainLineFight, QuicklimeBurnsTheAmoebaAndSparesTheTank) {
  play(R"(travel Scene_Garbage_MineB1F OutDian_Scene_Garbage_To_Garbage_MineB1F
until text "啊！救我" within 5
key Space
wait 2
at 19 6)");
  // Read before the spawn, to be compared afterwards. The amoeba needs no such reading, since its
  // Hp is held against Hp_max.
  const int armour = stats().Sp;
  play("spawn 47 -14 3.6\nwait 1.5");
  const RoleAttributes& amoeba = findBoss("Boss_Amoeba")->stats();
  EXPECT_LT(amoeba.Hp, amoeba.Hp_max);
  EXPECT_EQ(stats().Sp, armour);
}

}  // namespace
