// Gold, kills and the slow clocks: none of them needs a world.
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "menus/counters/UI_2Jqv_TankTrailer.h"
#include "support/testing.h"
#include "vehicles/Player_RentTank.h"

using Clock = Game_EventTimer;

TEST(Rewards, GoldStaysWithinItsRange) {
  const int cases[][3] = {{999'999'950, 100, 999'999'999}, {300, -500, 0}, {999'999'999, 2'147'483'647, 999'999'999}};
  for (const auto& [held, paid, after] : cases) {
    secure().setInt("Gold", held);
    Game::GetGold(paid);
    EXPECT_EQ(secure().getInt("Gold"), after);
  }
}

TEST(Rewards, EachHalfOfARentalShareIsCutOnItsOwn) {
  auto& rented = createObject("rented").add<Player_RentTank>();
  Game::Player_RentTank_obj_Tag = rented.object();
  Game::User_Num = kRentedTank;
  for (const auto& [rate, gold, score] : {std::tuple{0.2f, 32, 8}, {0.02f, 39, 0}}) {
    secure().clear();
    rented.Rate = rate;
    Game::Reward(12, 40, {});
    EXPECT_EQ(secure().getInt("Gold"), gold);
    EXPECT_EQ(secure().getInt("RentTank_RtScore"), score);
  }

  Game::User_Num = kFirstDreamer;
  Game::Reward(12, 40, {});
  EXPECT_EQ(secure().getInt("Gold"), 39);
}

TEST(Rewards, KillsAreCountedByNameAndByBody) {
  Game::SaveNpcDead("Ant", false);
  Game::SaveNpcDead("Boss_StarAnt", true);
  Game::User_Num = kHunter;
  Game::SaveNpcDead("Ant", false);

  EXPECT_EQ(secure().getInt("Kill_Num"), 2);
  EXPECT_EQ(secure().getInt("Hunter_KillNum"), 1);
  EXPECT_EQ(secure().getInt("Kill_Boss_All"), 1);
  EXPECT_EQ(secure().getInt("Contribution_Steam_on"), 1);
  EXPECT_EQ(plain().getInt("TaskKill_Ant"), 2);
  EXPECT_EQ(plain().getInt("Kill_NpcName_Value_0"), 2);
  EXPECT_EQ(plain().getText("Kill_NpcName_1"), "Boss_StarAnt");
  EXPECT_FALSE(plain().has("Kill_NpcName_2"));

  for (const auto& [seconds, best] : {std::pair{120, 120}, {95, 95}, {130, 95}}) {
    Game::Boss_SetKillTimer("Boss_StarAnt", seconds);
    EXPECT_EQ(plain().getFloat("Boss_StarAnt_KillTimerBest"), best);
  }
}

TEST(Clock, EachTimerFollowsItsRule) {
  const struct {
    const char* key;
    int before, seconds, after;
  } cases[] = {
      {"Boss_StarAnt_Timer", 5, 900, -895},
      {"Boss_StarAnt_Timer", -895, 1, -895},
      {"Ship12_AutoBack_timer", 30, 1, 29},
      {"ChuanzhenNeedReserve_timer", 995, 10, 1000},
      {"Boss_BurstBombAnt_Timer", 50, 10, 50},
      {"Boss_Apostle9_eyes_Timer", -3, 2, -5},
      {"Boss_Apostle9_eyes_Timer", INT_MIN, 2, INT_MIN},
      {"Save_FogGame_PlantTemp", 0, 4000, 6},
      {"Save_FogGame_Plant_timer", 0, 1, 600},
  };
  for (const auto& [key, before, seconds, after] : cases) {
    *Clock::named(key) = before;
    Clock::EventTimer(seconds, true);
    EXPECT_EQ(plain().getInt(key, 12345), after) << key;
  }
}

TEST(Clock, TimersThatBelongTogether) {
  Clock::Boss_CarlaAntQueen_Timer = 10;
  Clock::Boss_BurstBombAnt_Timer = 500;
  Clock::Boss_Apostle9_Timer = 100;
  Clock::Boss_Apostle9_eyes_Timer = -40;
  Clock::IsTankTrailer_timer = 10;
  Clock::AdsWait_Finish = 20;
  Clock::Save_AdsWait_timer = 898;
  plain().setInt("TankTrailer_OutDianID", 1);

  Clock::EventTimer(10, false);
  EXPECT_EQ(Clock::Boss_BurstBombAnt_Timer, 0);
  EXPECT_EQ(Clock::Boss_Apostle9_eyes_Timer, 0);
  EXPECT_FALSE(UI_2Jqv_TankTrailer::TankTrailer_Over);
  EXPECT_EQ(Clock::AdsWait_Finish, 20);

  Clock::EventTimer(1, false);
  EXPECT_TRUE(UI_2Jqv_TankTrailer::TankTrailer_Over);
  EXPECT_EQ(Clock::AdsWait_Finish, 0);
}

TEST(Clock, PlayTimeCountsCallsAndTheCalendarRestsInDreams) {
  Clock::EventTimer(4000, true);
  EXPECT_FALSE(secure().has("Game_timer"));  // nobody has a name yet

  secure().setText("Name", "阿飞");
  Game::IsInDream_on = true;
  Clock::EventTimer(900, true);
  EXPECT_EQ(secure().getInt("Game_timer"), 2);
  EXPECT_EQ(plain().getInt("Game_DateTimer"), 4000);
}

TEST(Places, AShipSailsHomeInATimeThatGrowsWithTheWay) {
  Game::Coordinates_X = Game::Coordinates_Y = 50;  // where the player is does not count
  for (const char* key : {"Ship1_StartCoordinates_X", "Ship1_StartCoordinates_Y", "save_Ship1_Coordinates_Y"})
    plain().setFloat(key, 0);
  for (const auto& [way, seconds] : {std::pair{0.f, 30}, {30.f, 130}, {25911.f, 86400}, {Game::kNoCoordinates, 30}}) {
    plain().setFloat("save_Ship1_Coordinates_X", way);
    Game::ShipAutoBack(1);
    EXPECT_EQ(Clock::Ship_AutoBack_timer[1], seconds);
  }
}

TEST(Places, TheMapRemembersTheCellsThatWereSeen) {
  auto& game = templateFromYaml("{Game: {}}").get<Game>();
  Game::Coordinates_X = Game::Coordinates_Y = 0;
  plain().setText("OpenMap_Coordinates_List61", "111");  // damaged
  for (const auto& [place, row, column] : {std::tuple{Vec2{0, 0}, 61, 81}, {Vec2{-4100, -3100}, 1, 1}}) {
    Game::Player_Pos = place;
    game.Set_OpenMapCoordinates();
    std::string expected(163, '0');
    expected[column] = '1';
    EXPECT_EQ(plain().getText(join("OpenMap_Coordinates_List", row)), expected);
  }
}
