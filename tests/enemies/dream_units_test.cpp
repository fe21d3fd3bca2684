/*
 * Checks how the dream's soldiers, guardian and robot notice, shoot and dash, and how Eve follows
 * the player and tires. The tests steer by distance: they move the player relative to the unit,
 * let time pass and read the flags or blows that result. Apc_RwSister::ToPlayer is static and can
 * be read without the unit itself.
 */
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "enemies/people/Gunman.h"
#include "hero/dreams/DreamFighters.h"
#include "party/allies/Apc_RwSister.h"
#include "support/testing.h"

namespace {

struct DreamUnits : testing::Test, Arena {};

TEST_F(DreamUnits, SoldiersNoticeLateForgetLateAndLeaveNothing) {
  for (const char* unit : {"Npc_DreamSoldiers_1", "Npc_DreamSoldiers_2"}) {
    movePlayer({0, 0});
    // At 5.4 units two seconds pass unnoticed, while a step to {0, 1} is enough to be seen. Once
    // alert, the soldier keeps sight at 17 units for five seconds and loses it at 24 within nine.
    Gunman& soldier = add<Gunman>(unit, {0, 5.4f});
    runSeconds(2);
    EXPECT_FALSE(soldier.Seeing);
    movePlayer({0, 1});
    runSeconds(1.1f);
    EXPECT_TRUE(soldier.Seeing);
    movePlayer(soldier.object().place() - Vec2{0, 17});
    runSeconds(5);
    EXPECT_TRUE(soldier.Seeing);
    movePlayer(soldier.object().place() - Vec2{0, 24});
    runSeconds(9);
    EXPECT_FALSE(soldier.Seeing);
    statsOf(soldier).Hp = 0;
    runFrames(2);
    // The sum is zero if neither a kill nor gold was booked, assuming neither goes below zero.
    EXPECT_EQ(secure().getInt("Kill_Num") + secure().getInt("Gold"), 0);
  }
}

// Three seconds of standing, and two on the move.
TEST_F(DreamUnits, TheHeavyGunnerMovesAfterEveryShot) {
  add<Gunman>("Npc_DreamSoldiers_2", {0, 4});
  // Starting at -9 lets the first blow pass both the filter and the 4.9-second check, whenever it
  // falls.
  float last = -9;
  int shots = 0;
  for (const Blow& blow : watch(45)) {
    // Skipped blows leave last alone, so the gap is measured from shell to shell.
    if (blow.time - last < 2) continue;  // what the shell leaves
    EXPECT_GE(blow.time - last, 4.9f);
    last = blow.time;
    ++shots;
  }
  EXPECT_GE(shots, 4);
}

TEST_F(DreamUnits, TheLastGuardianFansOutAndDashesThreeTimes) {
  Gunman& guard = add<Gunman>("Npc_DreamGuard_2", {0, 5});
  const Object& blade = guard.object().at("Blade");
  std::vector<int> dashes;  // the frames in which they begin
  bool cuts = false;
  for (int frame = 0; frame < 60 * 60; ++frame) {
    runFrames(1);
    // The blade stays out for several frames, so only the frame in which it appears is taken as
    // the start of a dash.
    if (blade.isActive() && !cuts) dashes.push_back(frame);
    cuts = blade.isActive();
  }
  ASSERT_GE(dashes.size(), 3U);
  // From the first dash to the third are two gaps of 1.2 seconds, or 144 frames.
  EXPECT_NEAR(dashes[2] - dashes[0], 2.4f * 60, 3);

  int fan = 0;
  for (const Blow& blow : watch(40)) fan += blow.attack == 120;
  EXPECT_GE(fan, 12);

  statsOf(guard).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on) << "it only speaks where it guards the way out";
}

TEST_F(DreamUnits, TheRobotSeesThroughWhomItHasBeforeIt) {
  player().IsNeutral = true;
  add<Gunman>("Npc_DreamMachineCorps", {0, 3.5f});
  runSeconds(3);
  EXPECT_TRUE(player().IsNeutral);
  // The robot now has the player 1.5 units away instead of 3.5, if it has not moved, and that
  // costs him his neutrality.
  movePlayer({0, 2});
  runSeconds(2.5f);
  EXPECT_FALSE(player().IsNeutral);
}

TEST_F(DreamUnits, EveWaitsAndCallsWhenSheIsLeftBehindAndRunsOutOfBreath) {
  auto& eve = add<Apc_RwSister>("Apc_RwSister", {0, -12});
  const Vec2 place = eve.object().place();
  runSeconds(4);
  EXPECT_EQ(eve.object().place(), place) << "nobody is near";
  EXPECT_FALSE(statsOf(eve).IsNeutral) << "others hear her too";

  movePlayer({0, -6});
  runSeconds(12);
  EXPECT_TRUE(statsOf(eve).IsNeutral);
  EXPECT_LT(Apc_RwSister::ToPlayer, 1);
  EXPECT_FALSE(eve.Run_on);

  bool wasSpent = false;
  for (int second = 0; second < 60 && !wasSpent; ++second) {
    // Setting the player six units off again every second keeps her following until her breath,
    // Tili, falls below 3. Sixty rounds are the limit.
    movePlayer(eve.object().place() + Vec2{0, 6});
    runSeconds(1);
    wasSpent = eve.Tili < 3;
  }
  EXPECT_TRUE(wasSpent);

  // The stun keeps her from closing the gap before ToPlayer is read.
  statsOf(eve).Debuff_Dizzy(5, false, true);
  runFrames(2);
  movePlayer(eve.object().place() + Vec2{0, 9});
  runFrames(3);
  EXPECT_GT(Apc_RwSister::ToPlayer, 8) << "she has stayed behind";
}

}  // namespace
