#include "core/Game.h"
#include "dialogue/talking.h"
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
