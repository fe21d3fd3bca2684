// The turns of the fallen hunter's quest that a play-through does not take, and the Watcher's three talks.
#include "core/Game.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/talking.h"
#include "vehicles/Player_Tow.h"

namespace {

struct SmallQuests : Talking {
  void read(int conversation) {
    say(conversation);
    readOn();
  }
  void readOn() {
    for (int i = 0; i < 9 && UI_NpcSay::NpcSay_on; ++i) click(shows("Next") ? "Next" : "Choice1");
  }
  static int quest(int number) { return plain().getInt(FeederTask_all::sideKey(number)); }
  static void quest(int number, int value) { plain().setInt(FeederTask_all::sideKey(number), value); }
};

TEST_F(SmallQuests, OnlyTheOwnTankWithAFreeHookTakesHimOrHisDog) {
  quest(9, 2);
  Game::User_Num = kHunter;
  read(9032);
  read(9035);
  EXPECT_EQ(quest(9), 2);

  Game::User_Num = 0;
  Player_Tow::Tank_Tow_obj = createObject("Load");
  read(9032);
  EXPECT_EQ(quest(6), 0);
}

TEST_F(SmallQuests, TheDogsQuestNeverGoesBack) {
  quest(9, 9999);
  read(9033);
  read(9035);
  EXPECT_EQ(quest(6), 9999);
  EXPECT_EQ(quest(9), 9999);
}

TEST_F(SmallQuests, TheWatcherTellsItsStoryInThreeTalks) {
  plain().setInt("Boss_Apostle9_eyes_Kill", 1);
  Apc_NpcSay& watcher = spawn("{Apc_NpcSay: {maxTask_Num: 9999, Apc_NpcSay_Num: 54}}").get<Apc_NpcSay>();
  for (const int next : {1, 2, 3, 3}) {
    watcher.NpcSay();
    runFrames(3);
    readOn();
    EXPECT_EQ(quest(12), next);
  }
}

}  // namespace
