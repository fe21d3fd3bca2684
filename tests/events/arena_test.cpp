// The arena of Sun, played from the entry fee to the prize, and what its champions want afterwards.
#include <algorithm>

#include "core/Game_EventTimer.h"
#include "core/view/MainCamera.h"
#include "dialogue/visiting.h"
#include "enemies/creatures/Npc_BoxingKangaroo.h"
#include "enemies/people/Duelist.h"
#include "hero/challenger.h"
#include "party/party.h"

namespace {

constexpr int kOrganiser = 64, kXiEn = 66, kStranger = 70, kTuoQiAlone = 67, kKen = 114, kTuoQi = 115;
const char* const kStage = "Save_Sun_Fight_value";
const char* const kWinner = "FeederTask_00018_Save_winner";

template <class T>
Ref<T> onTheSand() {
  for (Object* unit : rootObjects())
    if (T* one = unit->find<T>()) return *one;
  return nullptr;
}

// A hunter after the main story, with the sword that he began with and medicine in his bag.
class ArenaOfSun : public testing::Test {
 protected:
  void SetUp() override {
    secure().setText("Name", "阿铁");
    secure().setInt("Hunter_Lv", 9);
    secure().setInt("Gold", 40000);
    secure().setInt("Items_Human_Hp3", 20);
    plain().setText("QuickKey_1_Human", "Items_Human_Hp3");
    startOnFoot();
    plain().setInt("Human_Weapon_Num", Player_1::kSword);
    arm(Player_1::kSword);
    hunter().stats().Hp = hunter().Human_HpMax;
  }

  static void enter() {
    play("travel Scene_Sun_inRoom OutDian_Scene_Sun_To_Sun_inRoom\nwait 3");
    closeTips();
  }

  static void step(int stage) { plain().setInt(kStage, stage); }
};

TEST_F(ArenaOfSun, AHunterWhoReadsHisFoesGoesFromTheFeeToThePrize) {
  enter();
  talkTo(kOrganiser, "试试");
  ASSERT_EQ(quest(18), 9999);
  EXPECT_EQ(secure().getInt("Gold"), 10000);
  const int zoom = MainCamera::MC_temp;
  for (int stage = 1; stage <= 4; ++stage) {
    ASSERT_EQ(plain().getInt(kStage), stage);
    talkTo(kOrganiser, "开始吧");
    ASSERT_TRUE(runUntil([] { return bool(onTheSand<Duelist>()); }, 2));
    EXPECT_TRUE(Game::User_OnlyOne);
    ASSERT_TRUE(Challenger(onTheSand<Duelist>()).wins()) << "stage " << stage;
    runSeconds(5.5f);
    play("expect near -3.746 -2.071 0.5");
    EXPECT_FALSE(Game::User_OnlyOne);
    EXPECT_EQ(plain().getText(kWinner), "阿铁");
    EXPECT_EQ(MainCamera::MC_temp, zoom) << "he sees as much as before";
  }
  talkTo(kOrganiser);
  EXPECT_EQ(secure().getInt("Gold"), 310000);
  EXPECT_EQ(quest(20), 1);
  EXPECT_EQ(quest(54), 1);
  EXPECT_EQ(quest(55), 1);
  EXPECT_EQ(plain().getInt(kStage), 0);
  EXPECT_NEAR(Game_EventTimer::Save_Sun_Fight_timer, 7200, 5);
}

// Kaluo wants to go first. Nina wants her money back.
TEST_F(ArenaOfSun, KaluoLosesToAWomanWithABow) {
  hireByKeys({"Nina", "Kaluo"});
  enter();
  talkTo(kOrganiser, "试试");
  ASSERT_EQ(quest(18), 1);
  talkTo(kOrganiser, "开始吧");
  EXPECT_EQ(quest(18), 9999);
  EXPECT_FALSE(Game_Team::isHired("Kaluo") || Game_Team::isHired("Nina"));
}

TEST_F(ArenaOfSun, WhoStandsStillLosesAndMustWait) {
  secure().setInt("Hunter_Lv", 1);
  setQuest(18, 9999);
  step(2);
  enter();
  talkTo(kOrganiser, "开始吧");
  ASSERT_TRUE(runUntil([] { return Game::Dead || (UI_NpcSay::NpcSay_on && (readOn(), false)); }, 90));
  runSeconds(2);
  EXPECT_EQ(plain().getText(kWinner), "托奇");
  EXPECT_EQ(plain().getInt(kStage), 0);
  play("until area Scene_Lado within 40");
  EXPECT_NEAR(Game_EventTimer::Save_Sun_Fight_timer, 7200, 60);
  EXPECT_FALSE(Game::User_OnlyOne);
}
TEST_F(ArenaOfSun, WhateverTakesHimAwayBringsHisCompanionsBack) {
  setQuest(18, 9999);
  step(1);
  enter();
  talkTo(kOrganiser, "开始吧");
  ASSERT_TRUE(Game::User_OnlyOne);
  play("travel Scene_Sun OutDian_Scene_Sun_To_Out\nwait 2");
  EXPECT_FALSE(Game::User_OnlyOne);
  EXPECT_EQ(plain().getInt(kStage), 1);
}

TEST_F(ArenaOfSun, XiEnGivesHerSpareBowToWhoDodgedHerArrows) {
  setQuest(54, 1);
  plain().setInt("Team_ApcIsKnow_41", 1);
  enter();
  talkTo(kXiEn);
  talkTo(kXiEn, "拒绝");
  EXPECT_EQ(quest(54), 2);
  talkTo(kXiEn);
  ASSERT_EQ(quest(54), 3);
  talkTo(kXiEn);
  EXPECT_EQ(quest(54), 4);
  EXPECT_EQ(secure().getInt("Human_Weapon_12_Have"), 1);
}

TEST_F(ArenaOfSun, KenTakesHimOnInTheStreetAndInTheRing) {
  setQuest(55, 1);
  for (int night = 0; night < 60 && quest(55) == 1; ++night) Game::Roll();
  enter();
  for (int talk = 0; talk < 20 && quest(55) == 2; ++talk) talkTo(kKen);
  ASSERT_EQ(quest(55), 3);
  ASSERT_TRUE(runUntil([] { return bool(onTheSand<Npc_BoxingKangaroo>()); }, 4));
  EXPECT_FALSE(figure(kKen));
  ASSERT_TRUE(Challenger(onTheSand<Npc_BoxingKangaroo>()).wins());
  overhear();
  ASSERT_EQ(quest(55), 5);
  EXPECT_FALSE(figure(kTuoQiAlone)) << "he cannot be in two places";

  talkTo(kTuoQi);
  ASSERT_EQ(quest(55), 6);
  talkTo(kTuoQi);
  ASSERT_TRUE(runUntil([] { return Player_1::Human_Weapon_Num == Player_1::kGloves; }, 2));
  EXPECT_FALSE(Player_1::Hit_can);
  ASSERT_TRUE(Challenger(onTheSand<Npc_BoxingKangaroo>()).wins());
  runSeconds(1);
  ASSERT_EQ(quest(55), 7);
  EXPECT_EQ(Player_1::Human_Weapon_Num, Player_1::kSword);
  EXPECT_TRUE(Player_1::Hit_can && !Game::User_OnlyOne);

  talkTo(kTuoQi);
  EXPECT_EQ(quest(55), 8);
  EXPECT_EQ(secure().getInt("Human_Weapon_10_Have"), 1);
}

}  // namespace
