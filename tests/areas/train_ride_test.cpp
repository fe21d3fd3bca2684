/*
 * Rides the train until something happens on the way and then plays that ride to its end.
 * Boarding, waiting for the first words or the arrival, and testing the caller's condition are
 * repeated for as many as forty rides, because a ride may pass quietly. The level has to be stored
 * and the hunter started before the first boarding.
 */
#include "areas/train_line/Map_InTrain.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/machines/MarauderTanks.h"
#include "hero/on_foot.h"
#include "hud/UI_All.h"

namespace {

void board(int ride) {
  Map_InTrain::InTrain(ride);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_InTrain"); }));
}

Object& worm() { return Game::Scene_TagObj->at("Ambush/Worm"); }

std::vector<Npc_MarauderTank_InTrain*> raiders() {
  std::vector<Npc_MarauderTank_InTrain*> tanks;
  Game::Scene_TagObj->eachBelow<Npc_MarauderTank_InTrain>([&](auto& tank) { tanks.push_back(&tank); });
  return tanks;
}

// Rides until this has happened on the way, and hears the cry out. False when forty rides were not enough.
template <class Condition>
bool rideUntil(int ride, Condition happens) {
  for (int rides = 0; rides < 40; ++rides) {
    board(ride);
    runUntil([] { return UI_NpcSay::NpcSay_on || Map_InTrain::ToTagScene; }, 31);
    // Asked before the talk is dismissed, while the event is still as it was when the cry went up.
    const bool happened = happens();
    while (UI_NpcSay::NpcSay_on) play("wait 0.3\nkey Space");
    if (happened) return true;
  }
  return false;
}

void startSeasoned() {
  secure().setInt("Hunter_Lv", 20);
  startOnFoot();
}

}  // namespace

TEST(TrainRide, RaidersStopTheClockAndBoardFromBothSides) {
  startSeasoned();
  ASSERT_TRUE(rideUntil(2, [] { return !raiders().empty(); }));
  ASSERT_TRUE(runUntil([] { return Game::IsFire; }));
  // Longer than the 31 seconds within which rideUntil expects words or an arrival, so being still
  // aboard shows that the clock has stopped.
  play("wait 35\nexpect area Scene_InTrain\nexpect text \"受到攻击，到站时间未知\"\nexpect units 掠夺者士兵 >= 2");
  ASSERT_EQ(raiders().size(), 2u);
  EXPECT_GE(raiders()[0]->object().place().x, 3);
  EXPECT_LE(raiders()[1]->object().place().x, -3);
  EXPECT_FALSE(Game::Scene_TagObj->at("Lineside/Gantry").isActive()) << "they would drive through its feet";
}

TEST(TrainRide, GoesOnWhenTheRaidersAreBeatenOff) {
  play("protected Items_Human_Hp4 10\nplain QuickKey_1_Human \"Items_Human_Hp4\"");
  startSeasoned();
  ASSERT_TRUE(rideUntil(2, [] { return !raiders().empty(); }));
  // Ends on arrival, on his death or after 600 rounds of fire. Below half his health he uses the
  // item that was put on key 1 before the start.
  for (int second = 0; second < 600 && !Map_InTrain::ToTagScene && !Game::Dead; ++second) {
    if (UI_All::Panel_3Jqv_Tip_on) play("press \"确定\"");
    if (hunter().stats().Hp < hunter().stats().Hp_max / 2) play("key 1");
    for (const auto* tank : raiders())
      if (!tank->Dead) Game::TagLock_NpcObj = tank->object();  // as a tap on it does
    play("key J 1\nkey K");
  }
  play("until area Scene_Train within 5");
  EXPECT_GE(secure().getInt("Gold"), 2000) << "both tanks have paid";
}

TEST(TrainRide, TheWormHurtsOnlyWhoeverStandsInItsWay) {
  startSeasoned();
  ASSERT_TRUE(rideUntil(1, [] { return worm().isActive(); }));
  const int health = hunter().stats().Hp;
  // Across the middle from the worm, so that it has to come through him on its round.
  hunter().object().place({0, worm().place().y > 0 ? -1.5f : 1.5f});
  EXPECT_TRUE(runUntil([&] { return hunter().stats().Hp < health; }, 13));
  hunter().object().place({0, worm().place().y});  // the middle of its round
  play("until area Scene_Garbage within 40");
}
