// The quests of the oil city, played from the first word to the reward.
#include "bosses/bounty_hunter.h"
#include "core/Game_EventTimer.h"
#include "dialogue/visiting.h"
#include "items/Items_Collection_GetBox.h"

namespace {

constexpr int kLukaAtTheStation = 43, kLukaReporting = 46, kLukaAtHisBench = 49, kCid = 55, kRochester = 74;

class UrQuests : public testing::Test {
 protected:
  void SetUp() override { startInYard(); }

  static void go(const std::string& area, const std::string& arrival) {
    closeTips();
    play(join("travel Scene_", area, " OutDian_Scene_", arrival, "\nwait 1.2"));
  }
  static void goToHall() { go("UR_Verdict1F", "UR_To_UR_Verdict1F"); }
  static void goToOffices() { go("UR_Verdict2F", "UR_Verdict_Lift_To_UR_Verdict2F"); }
  static void getOutOrIn() { play("key Tab\nwait 1.2"); }

  static Ref<Object> byConversation(int own) {
    const auto found = present<Apc_NpcSay>([&](const Apc_NpcSay& one) { return one.thisSay_Num == own; });
    return found.empty() ? nullptr : found.front();
  }

  static void talkToLeland() {
    ASSERT_TRUE(stepUpTo(byConversation(9055)));
    play("key E\nwait 0.3");
    readOn();
  }

  // The tank draws up at the counter.
  static void talkToRochester() {
    play("at 5.8 -1.3\nwait 0.3\nkey E");
    ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; }, 1));
    readOn();
    closeTips();
  }

  static int stones() { return secure().getInt("Items_MeteoriteStone"); }

  // One visit to the crater on foot, until a hyena comes. The splinters farther out lie among them.
  static void gatherInTheCrater() {
    go("UrDesert1", "UrDesert_To_UrDesert1");
    play("at -17 8\nwait 0.3");
    getOutOrIn();
    ASSERT_TRUE(Game::User_Num == kHunter);
    for (const Ref<Object>& spot : present<Items_Collection_GetBox>(
             [](const auto& one) { return one.GetItems.front() == "Items_MeteoriteStone"; })) {
      if (Game::IsFire || distance(spot->place(), {-17, 17.4f}) > 7) continue;
      const int before = stones();
      ASSERT_TRUE(stepUpTo(spot));
      play("key E\nwait 6.5");
      EXPECT_TRUE(Game::IsFire || stones() == before + 2 || stones() == before + 3);
      closeTips();
    }
    play("at -17 7\nwait 2");
    getOutOrIn();
    ASSERT_TRUE(Game::inTank());
  }
};

struct StrangersEnd : testing::Test, BountyHunter {};

}  // namespace

TEST_F(UrQuests, LukaLooksForHisLeaderAndFindsHimAtLast) {
  getOutOrIn();
  Game_EventTimer::Event_TrainWar_Timer = 7200;  // the siege has just been beaten off
  goToOffices();
  EXPECT_FALSE(figure(kLukaReporting));
  go("Train", "Train_To_Out");
  talkTo(kLukaAtTheStation);
  ASSERT_EQ(quest(7), 1);

  goToOffices();
  talkTo(kLukaReporting);
  talkTo(kLukaReporting);
  ASSERT_EQ(quest(7), 3);
  talkToLeland();
  ASSERT_EQ(quest(7), 4);
  talkTo(kLukaReporting);
  ASSERT_EQ(quest(7), 9999);

  goToOffices();
  EXPECT_FALSE(figure(kLukaReporting));
  talkTo(kLukaAtHisBench);
  play("expect plain Apc_Luka_on == 1\nexpect units 卢卡 == 1");

  // With him at one's side the leader is worth a visit.
  goToHall();
  EXPECT_FALSE(figure(kCid));
  go("Train", "Train_To_Out");
  for (const int next : {1, 2, 3, 4, 5}) {
    talkTo(kCid);
    ASSERT_EQ(quest(13), next);
  }
  EXPECT_TRUE(figure(kCid));
  go("Train", "Train_To_Out");
  runSeconds(2);
  EXPECT_FALSE(figure(kCid));
  goToHall();
  talkTo(kCid);
  EXPECT_EQ(quest(13), 5);
}

TEST_F(UrQuests, FiftySplintersOfTheStarBuyAnEngine) {
  goToHall();
  talkToRochester();
  EXPECT_EQ(quest(31), 0);
  gatherInTheCrater();
  goToHall();
  talkToRochester();
  EXPECT_EQ(quest(31), 1);
  talkToRochester();
  ASSERT_EQ(quest(31), 2);

  for (int visit = 0; visit < 20 && stones() < 50; ++visit) gatherInTheCrater();
  const int all = stones();
  ASSERT_GE(all, 50);
  goToHall();
  talkToRochester();
  ASSERT_EQ(quest(31), 3);
  EXPECT_EQ(stones(), all - 50);
  talkToRochester();
  EXPECT_EQ(quest(31), 9999);
  play("expect protected TankWeaponList_Power1_Id == \"Power10\"");
}

TEST_F(StrangersEnd, ItsLastGiftIsAChip) {
  equip({{"Zhupao", "Zhupao3"}, {"Fupao", "Fupao3"}, {"Se", "Se4"}, {"Power", "Power4"}, {"Chassis", "Chassis16"}}, 8);
  play("travel Scene_UrDesert1 OutDian_Scene_TrainDesert1_To_UrDesert1\nwait 2\nat 8 20\nwait 3");
  for (int second = 0; second < 300 && quest(21) == 0; ++second) {
    if (UI_NpcSay::NpcSay_on) play("key Space");
    if (!tank().Fire_Weapon_on[1]) play("key K");
    play("key J\nkey L\nwait 0.8");
  }
  ASSERT_EQ(quest(21), 1);
  play("until text \"外星生物缓缓递给你一个物品\" within 3");
  readOn();
  play("expect protected Items_AirshipRecorder == 1\nexpect units 外星生物 == 0");
}
