#include "combat/RoleAttributes.h"
#include "core/Game_EventTimer.h"
#include "events/Map_Kharga_RaceCar.h"
#include "events/racer.h"

namespace {

constexpr const char* kStreet = "Scene_Kharga_RaceCar";
Race& street() { return Map_Kharga_RaceCar::state; }

TEST(Races, TheStreetRaceIsWonFromTheDeskToThePodium) {
  secure().setInt("Gold", 100'500);
  Racer player(street(), kStreet, 3.6f);
  player.askAtDesk();
  play("expect protected Gold == 500\nexpect plain Save_Kharga_RaceCar_value == 1");
  player.askAtDesk();
  ASSERT_TRUE(street().RaceCar_Ready);

  play("stick 90 1\nwait 5\nstick off");
  EXPECT_TRUE(Game::ActionStop && Game::User_OnlyOne);
  const Vec2 onGrid = Game::Player_Pos;
  ASSERT_TRUE(runUntil([] { return street().RaceCar_Start; }, 5.5f));
  EXPECT_LT(distance(onGrid, Game::Player_Pos), 0.01f) << "nobody jumps the start";

  player.drive();
  EXPECT_EQ(street().order()[0], street().playersSlot());
  player.awaitPrizes();
  play(R"(
    expect protected Gold == 1000500
    expect plain FeederTask_00056_Save == 1
    expect plain Save_Kharga_RaceCar_timer > 14000
    expect near 30 -9.6 0.5)");
  EXPECT_FALSE(Game::User_OnlyOne);
}

TEST(Races, TheFirstTankComesHomeInTime) {
  Racer player(street(), kStreet, 1.2f);
  street().RaceCar_Ready = true;
  runSeconds(10.2f);
  player.drive();
  EXPECT_GT(street().OverTime_List[street().playersSlot()], 400);
}

}  // namespace
