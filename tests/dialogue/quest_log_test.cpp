#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "dialogue/talking.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/UI_2Jqv_TaskList.h"

class QuestLog : public Talking {
 protected:
  static void evaluate() {
    FeederTask_all::ReTurn = true;
    runFrames(2);
  }
};

TEST_F(QuestLog, AdvancesOnceWhenThePlayerLivesAgainAndShowsTheNewStageNextTime) {
  stage(2);
  plain().setInt("TaskKill_ant_1", 25);
  Game::Dead = true;
  evaluate();
  EXPECT_EQ(stage(), 2);
  Game::Dead = false;
  runFrames(1);
  EXPECT_EQ(stage(), 3);
  EXPECT_EQ(plain().getInt("TaskKill_ant_1"), 0);
  EXPECT_TRUE(UI_2Jqv_TaskList::text_tip.ends_with("击杀巨蚁 25/10"));
  evaluate();
  EXPECT_TRUE(UI_2Jqv_TaskList::text_tip.starts_with("这么多蚂蚁"));
}

TEST_F(QuestLog, OnlyTheTipOfAFinishedStepWaitsForTheFightsEnd) {
  spawn("{UI_All: {}}");
  Game::Player_obj = spawn("{RoleAttributes: {}}");
  int& armour = statsOf(Game::Player_obj)->Sp = 500;
  for (const bool fightEnds : {true, false}) {
    Game::IsFire = true;
    UI_fire::tip_timer = 0;
    stage(2);
    plain().setInt("TaskKill_ant_1", 10);
    evaluate();
    EXPECT_EQ(stage(), 3);
    EXPECT_EQ(UI_NpcSay::NpcSay_Num, 20001);

    Game::IsFire = !fightEnds;
    Game::ActionStop = true;  // the conversation takes its time
    runSeconds(20);
    Game::ActionStop = false;
    for (int bite = 0; !fightEnds && bite < 3; ++bite) {
      runSeconds(15);
      armour -= 20;
    }
    EXPECT_FALSE(UI_All::Panel_3Jqv_Tip_on);
    runSeconds(fightEnds ? 1.1f : 20.1f);
    EXPECT_TRUE(std::exchange(UI_All::Panel_3Jqv_Tip_on, false));
    UI_NpcSay::NpcSay_on = false;
    runFrames(2);
  }
}

TEST_F(QuestLog, OneTipDoesForAStepFinishedInAFightAndTheNextOneOnTheFlight) {
  spawn("{UI_All: {}}");
  runFrames(1);
  Game::IsFire = UI_fire::ToNextScene_heidi_on = true;
  FeederTask_all::announceDone();
  Game::IsFire = false;
  UI_fire::tip_timer = 10;
  runSeconds(2);
  EXPECT_FALSE(UI_All::Panel_3Jqv_Tip_on) << "the cover is still up";
  FeederTask_all::announceDone();
  UI_fire::ToNextScene_heidi_on = false;
  runSeconds(2);
  EXPECT_EQ(UI_All::Panel_3Jqv_Tip_text, "\n完成任务");
}

TEST_F(QuestLog, MostJourneysCountOnlyWhileTheArrivalSettles) {
  Game::TagOutDian_ID = "OutDian_Scene_Lado_To_Out";
  for (const auto& [from, settled, settling] : {std::tuple{1, 1, 2}, {5, 6, 6}, {12, 12, 13}, {14, 14, 14}})
    for (const bool inTown : {false, true}) {
      stage(from);
      plain().setInt("TaskKill_ant_3", 10);
      Game::InTown = inTown;
      evaluate();
      EXPECT_EQ(stage(), inTown ? settling : settled);
      EXPECT_EQ(plain().getInt("TaskKill_ant_3"), from == 5 ? 0 : 10);
    }
}

TEST_F(QuestLog, TheStagesBeyondLadoEndAtTheirGoalAndNotBefore) {
  spawn("{Game_Items: {}}");
  struct Case {
    int from, to, conversation;
    std::string goal;  // an arrival point, or with `kills` the prey
    int kills = 0;
  };
  Game::InTown = true;
  for (const Case& c : {Case{13, 14, 20009, "Beaubourg_To_Lado_ForestPath"},
                        {14, 15, 0, "Beaubourg_To_Out"},
                        {15, 16, 20010, "gemasixiao", 10},
                        {16, 17, 20011, "Boss_DesertCrocodile", 1},
                        {17, 18, 20012, "Beaubourg_To_Out"},
                        {19, 20, 20014, "Boss_StoneRover", 1},
                        {21, 22, 20016, "Beaubourg_To_MacaVillage"},
                        {22, 23, 20017, "MacaVillage_To_Out"},
                        {23, 24, 20018, "tank_3", 5},
                        {24, 25, 20019, "MacaVillage_To_Artillery1F"},
                        {25, 26, 20020, "Boss_Artillery", 1},
                        {26, 27, 20021, "AolaBorderForest_To_Aola"},
                        {27, 28, 20022, "Aola_To_Out"},
                        {34, 9999, 0, "Fog_To_Out"}}) {
    const std::string counter = "TaskKill_" + c.goal;
    UI_NpcSay::NpcSay_on = false;
    Game::TagOutDian_ID.clear();
    stage(c.from);
    if (c.kills) plain().setInt(counter, c.kills - 1);
    evaluate();
    EXPECT_EQ(stage(), c.from);

    if (c.kills) plain().setInt(counter, c.kills);
    Game::TagOutDian_ID = "OutDian_Scene_" + c.goal;
    evaluate();
    EXPECT_EQ(stage(), c.to);
    EXPECT_EQ(UI_NpcSay::NpcSay_Num, c.conversation) << c.from;
    EXPECT_EQ(plain().getInt(counter), 0) << c.from;
  }
  EXPECT_EQ(secure().getInt("Items_powerNeed"), 1);
}

TEST_F(QuestLog, ASideQuestShowsItsOwnTipOrNone) {
  stage(4);
  plain().setText("Items_CowMilk_name", "牛奶");
  secure().setInt("Items_CowMilk", 2);
  plain().setInt("FeederTask_00005_Save", 1);
  UI_2Jqv_TaskList::Num_ID = 8;
  for (const auto& [quest, tip] : {std::pair{1, "请你再多带些牛奶回来吧。\n\n牛奶： 2/5"}, {2, ""}, {9999, ""}}) {
    plain().setInt("FeederTask_00008_Save", quest);
    evaluate();
    EXPECT_EQ(UI_2Jqv_TaskList::text_tip, tip);
  }
}

TEST_F(QuestLog, ANightMovesAQuestByOneStageAtMost) {
  const std::string key = "FeederTask_00034_Save";
  int moved = 0;
  for (int night = 0; night < 400; ++night) {
    plain().setInt(key, 14);
    FeederTask_all::Temp_Value();
    ASSERT_LE(plain().getInt(key), 15);
    moved += plain().getInt(key) == 15;
  }
  EXPECT_NEAR(moved, 100, 30);
}
