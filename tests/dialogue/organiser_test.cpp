// The organiser of the arena and of the races: what he takes, pays and says.
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/talking.h"
#include "hud/UI_All.h"

namespace {

constexpr int kWait = 100063, kEntry = 100062, kSecondFight = 100065, kRaceEntry = 100099, kRaceWait = 100098;
const char* const kStage = "Save_Sun_Fight_value";

class Organiser : public Talking {
 protected:
  void SetUp() override {
    Talking::SetUp();
    Game::Player_obj = spawn("{RoleAttributes: {}}");
    secure().setInt("Gold", 30000);
  }

  void enterTheTournament() {
    say(kEntry);
    click();
    click("Choice1");
  }
};

TEST_F(Organiser, LetsNobodyInForACoinLess) {
  secure().setInt("Gold", 29999);
  enterTheTournament();
  EXPECT_EQ(line(), "closed");
  EXPECT_NE(UI_All::Panel_3Jqv_Tip_text.find("条件不足\n缺少 1金币"), std::string::npos) << UI_All::Panel_3Jqv_Tip_text;
  EXPECT_EQ(secure().getInt("Gold"), 29999);
  EXPECT_EQ(plain().getInt(kStage), 0);

  secure().setInt("Gold", 99999);
  say(kRaceEntry);
  click();
  click("Choice1");
  EXPECT_EQ(plain().getInt("Save_Kharga_RaceCar_value"), 0);
}

TEST_F(Organiser, HearsFoodInEveryName) {
  const std::pair<const char*, const char*> names[] = {
      {"铁", "饼干，"},     {"阿铁", "土豆，"},           {"🦊", "土豆，"}, {"雷班纳", "罐头，"},
      {"Reban1", "面包，"}, {"雷班纳雷班纳雷", "……嗯？"}, {"", "……嗯？"}};
  for (const auto& [name, food] : names) {
    Game::Player_Name = name;
    plain().setInt(kStage, 0);
    secure().setInt("Gold", 30000);
    enterTheTournament();
    EXPECT_EQ(line(), join(name, "是吧，听起来像个", food, "准备好了就来找我吧"));
    EXPECT_EQ(secure().getInt("Gold"), 0);
    EXPECT_EQ(plain().getInt(kStage), 1);
    click();
  }
}

TEST_F(Organiser, CountsTheDaysUntilTheNextEvent) {
  const std::pair<int, const char*> cases[] = {{7200, "再等两天"}, {4801, "再等两天"}, {4800, "再等一天"},
                                               {3201, "再等一天"}, {3200, "再等等"},   {1601, "再等等"},
                                               {1600, "即将开始"}, {1, "即将开始"}};
  for (const auto& [seconds, words] : cases) {
    Game_EventTimer::Save_Sun_Fight_timer = seconds;
    say(kWait);
    click();
    EXPECT_NE(line().find(words), std::string::npos) << seconds << ": " << line();
    click();
  }
  Game_EventTimer::Save_Kharga_RaceCar_timer = 6401;
  say(kRaceWait);
  click();
  EXPECT_NE(line().find("远着呢"), std::string::npos) << line();
}

TEST_F(Organiser, PaysOffWhoHasHadEnough) {
  plain().setInt(kStage, 2);
  say(kSecondFight);
  click();
  click("Choice2");
  click("Choice2");
  EXPECT_EQ(plain().getInt(kStage), 2);

  say(kSecondFight);
  click();
  click("Choice2");
  click("Choice1");
  EXPECT_EQ(line(), "closed");
  EXPECT_EQ(secure().getInt("Gold"), 90000);
  EXPECT_EQ(plain().getInt(kStage), 0);
  EXPECT_EQ(Game_EventTimer::Save_Sun_Fight_timer, 7200);
}

// A stage that no tournament has must not silence him for good.
TEST_F(Organiser, TakesAnUnknownStageForNone) {
  plain().setInt(FeederTask_all::sideKey(18), 9999);
  plain().setInt(kStage, 6);
  spawn("{Apc_NpcSay: {maxTask_Num: 9999, Apc_NpcSay_Num: 64}}").get<Apc_NpcSay>().NpcSay();
  runFrames(3);
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, kEntry);
}

}  // namespace
