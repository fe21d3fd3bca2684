#include <set>

#include "core/Game_ToScene.h"
#include "core/yard.h"
#include "engine/draw/world_text.h"
#include "events/PlayGame_FrogRace.h"
#include "hud/buttons/UI_open.h"

namespace {

using Race = PlayGame_FrogRace;

int coins() { return secure().getInt(Race::kCoin); }
int vouchers() { return secure().getInt("Items_GameExchange"); }

void openRace(int coinsInBag) {
  secure().setInt(Race::kCoin, coinsInBag);
  startInYard();
  UI_open::OpenGame_FrogRace_on = true;
  runSeconds(1);
}

// What the banner over the track says.
std::string result() {
  std::string words;
  for (Object* root : rootObjects())
    if (root->find<Race>() && root->at("Result").isActive())
      root->at("Result").eachBelow<WorldText>([&](const WorldText& line) { words += line.text + "|"; });
  return words;
}

void back(int lane) { play(join("press \"Back", lane, "\"\nwait 0.4\npress \"Start\"\nwait 0.4")); }

}  // namespace

TEST(FrogRace, EveryRoundIsPaidForAndBookedOnceAndTheThirdCostsDouble) {
  plain().setInt("Round_Max_FrogRace", 1);
  openRace(5);
  int wins = 0, prizes = 0;
  for (const auto& [stake, left] : {std::pair{1, 4}, {1, 3}, {2, 1}}) {
    std::set<int> frogs;
    for (const Race::Lane& lane : Race::lanes) frogs.insert(lane.on_temp);
    EXPECT_EQ(frogs.size(), 4u);
    EXPECT_FALSE(frogs.contains(0));
    EXPECT_TRUE(shows("请押注"));

    back(2);
    EXPECT_EQ(coins(), left);
    Game::Game_AllReTurn();  // as nightfall would
    play("wait 0.4\npress \"Back1\"\npress \"Start\"");
    EXPECT_TRUE(shows("游戏进行中"));
    EXPECT_EQ(Race::UseID, 2);

    ASSERT_TRUE(runUntil([] { return Race::Over_on; }, 200));
    for (const Race::Lane& lane : Race::lanes) EXPECT_LE(lane.Apc_Run, Race::lane(Race::WinnerID).Apc_Run + 0.1f);
    const bool won = Race::WinnerID == 2;
    wins += won;
    prizes += won * stake;
    play("until text \"结算成绩\" within 0.2\nuntil text \"继续\" within 3.2");
    EXPECT_EQ(result().ends_with("可惜了|"), !won);
    EXPECT_EQ(vouchers(), prizes);
    play("press \"继续\"\nuntil text \"准备中\" within 0.2\nwait 4");
    EXPECT_EQ(coins(), left);
  }
  EXPECT_EQ(plain().getInt("Round_Max_FrogRace"), 4);
  EXPECT_EQ(plain().getInt("Win_Round_FrogRace"), wins);
  EXPECT_TRUE(shows(join("胜率 ", wins * 25, "%")));

  back(1);
  EXPECT_TRUE(shows("硬币不足"));
  EXPECT_FALSE(Race::Start_on);
  EXPECT_EQ(coins(), 1);
}

TEST(FrogRace, TheBackedFrogWinsTheStakeInVouchers) {
  openRace(1);
  back(3);
  EXPECT_EQ(coins(), 0);
  Race::WinnerID = 3;
  Race::Over_on = true;
  runSeconds(1);
  EXPECT_EQ(vouchers(), 1);
  EXPECT_EQ(result(), "胜利者：3号 " + Race::lane(3).Apc_Name + "|获得： 奖品兑换券 × 1|");
  EXPECT_TRUE(shows("胜率 100%"));
}

TEST(FrogRace, TheWorldRunsOnAndAFightEndsIt) {
  openRace(2);
  back(1);
  EXPECT_FALSE(Game::ActionStop);
  play("spawn 1 0 4\nuntil no text \"游戏进行中\" within 10");
  EXPECT_FALSE(UI_fire::UI_open);
}

TEST(FrogRace, WhoeverWalksOutOfTheAreaArrivesInTheNext) {
  openRace(1);
  Game_ToScene::ToScene("Scene_TestCellar", "OutDian_Test", kByLand, kArea);
  EXPECT_TRUE(runUntil([] { return standsIn("Scene_TestCellar"); }));
  EXPECT_FALSE(UI_fire::UI_open);
}
