#include "core/Game.h"
#include "dialogue/talking.h"
#include "engine/loop.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"

using Conversation = Talking;

TEST_F(Conversation, ChoicesJumpsAndGatesReadAnewAtEveryStep) {
  say(901);
  EXPECT_FALSE(shows("Next"));
  EXPECT_FALSE(shows("Choice2"));
  click("Choice1");
  EXPECT_EQ(line(), "gift");
  click();
  EXPECT_EQ(line(), "shut");
  EXPECT_EQ(UI_NpcSay::SayNum, 300);
  plain().setInt("Gate", 4);
  click();
  EXPECT_EQ(line(), "open 8");
  click();
  EXPECT_EQ(line(), "closed");
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 0);
}

TEST_F(Conversation, AGiftIsMadeOnceForEachOpening) {
  say(901);
  click("Choice4");
  EXPECT_EQ(line(), "again");
  click();
  EXPECT_EQ(plain().getInt("Gifts"), 1);

  UI_NpcSay::NpcSay_on = false;  // and opened again before the panel has noticed
  say(902);
  EXPECT_EQ(plain().getInt("Gifts"), 2);
}

TEST_F(Conversation, NothingOfTheLastOneLeaksIntoOneOpenedAtOnce) {
  UI_NpcSay::SayOn("商人", "", "看看吧");
  UI_NpcSay::IsOpenShop = true;
  runFrames(1);
  UI_NpcSay::NpcSay_on = false;
  say(902);
  EXPECT_EQ(line(), "again");
  EXPECT_FALSE(UI_NpcSay::IsOpenShop);

  UI_NpcSay::controller().SayEnd = true;
  UI_NpcSay::NpcSay_on = false;
  say(901);
  EXPECT_EQ(line(), "start");
}

TEST_F(Conversation, ARemarkNeitherInterruptsNorGivesWay) {
  UI_NpcSay::SayOn("-", "", "");
  UI_NpcSay::SayOn("别人", "", "插嘴");
  runFrames(1);
  EXPECT_EQ(line(), "……");
  EXPECT_EQ(speaker(), "");
  click();
  EXPECT_EQ(line(), "closed");
}

TEST_F(Conversation, TheScriptWaitsItsTurnBehindAListAndIsOpenedOnce) {
  UI_NpcSay::SayListOn({}, {}, {"一", "二"}, 2, {});
  runFrames(1);
  click();
  for (const int asked : {901, 902, 901}) say(asked);
  EXPECT_EQ(line(), "二");
  click();
  EXPECT_EQ(line(), "start");
  click("Choice1");
  for (const int asked : {901, 902}) say(asked);
  EXPECT_EQ(line(), "gift");

  UI_NpcSay::NpcSay_on = false;
  Game::Dead = true;
  runFrames(2);
  EXPECT_EQ(line(), "closed");
  Game::Dead = false;
  runFrames(1);
  EXPECT_EQ(line(), "again");
  UI_NpcSay::NpcSay_on = false;
  runFrames(2);
  EXPECT_EQ(line(), "closed");
}

TEST_F(Conversation, AListOutlivesItsCallerAndEndsAtAnEmptyLine) {
  UI_NpcSay::SayListOn({"蚁"}, {"no_such_portrait"}, {"一", "二", "", "四"}, 1, {10, 99});
  runFrames(1);
  EXPECT_EQ(speaker(), "蚁");
  EXPECT_EQ(ui::image(*panel, "Portrait").art, "Npc_0");
  click();
  EXPECT_EQ(line(), "二");
  EXPECT_EQ(speaker(), "");
  click();
  EXPECT_EQ(line(), "closed");
}

TEST_F(Conversation, AShipClerkRefusesWhileTheBerthIsTaken) {
  UI_All::ShopMan_Rent_Type = 2;
  UI_All::ShopMan_Rent_TagSceneID = "Dock";
  UI_All::ShopMan_Rent_Pos_x = 5;
  const auto answer = [&] {
    UI_NpcSay::NpcSay_on = false;
    UI_NpcSay::SayOn("店员", "", "租船吗");
    UI_NpcSay::IsOpenShop_Rent = true;
    runFrames(1);
    click();
    return shows("Choice1") ? "offer" : line();
  };
  const auto moor = [](const char* ship, const char* area) {
    plain().setText(join("save_", ship, "_mapID"), area);
    plain().setFloat(join("save_", ship, "_x"), 5.5f);
  };
  moor("Ship2", "Dock");
  moor("Ship3", "Elsewhere");
  EXPECT_EQ(answer(), "offer");
  moor("Ship3", "Dock");
  EXPECT_EQ(answer(), "暂时无法租贷，现在码头有点堵");
  plain().setText("Ship4_StartMapID", "Dock");
  plain().setFloat("Ship4_StartPos_x", 5.02f);
  secure().setText("Ship4_Name", "海鸥");
  EXPECT_EQ(answer(), "暂时无法租贷，现在码头被一艘叫做海鸥的船舰占用了呢……");
}

TEST_F(Conversation, GoesOnByItselfInAPausedGameButNeverChooses) {
  loop::simulateClock(0);
  timeScale(0);
  stage(9);
  say(20006);
  click("Auto");
  runSeconds(1.8f);
  EXPECT_EQ(UI_NpcSay::SayNum, 0);
  runSeconds(15);
  EXPECT_EQ(UI_NpcSay::SayNum, 2);
}

TEST_F(Conversation, TheFirstLineGetsItsFullTimeWhenItGoesOnByItself) {
  loop::simulateClock(30);
  plain().setInt("SayAuto", 1);
  stage(9);
  runSeconds(0.6f);
  say(20006);
  runSeconds(1.95f);
  EXPECT_EQ(UI_NpcSay::SayNum, 0);
  runSeconds(1.1f);
  EXPECT_EQ(UI_NpcSay::SayNum, 1);
}

TEST_F(Conversation, TheKeyWorksOnlyWithTheKeyboardScheme) {
  UI_2Jqv_SetKeyCode::NextSay = Key("Space");
  say(10000);
  for (const int scheme : {1, 2}) {
    Game::KeyCode_Num = scheme;
    for (const bool down : {true, false}) {
      input::feed::key(Key("Space"), down);
      runFrames(2);
    }
    EXPECT_EQ(UI_NpcSay::SayNum, scheme - 1);
  }
}

TEST_F(Conversation, ThePadsButtonThatTalksTurnsThePage) {
  using Keys = UI_2Jqv_SetKeyCode;
  Game::KeyCode_Num = 2;
  for (const auto& [talk, pressed] : {std::pair{"E", "JoystickButton0"},
                                      {"JoystickButton0", "JoystickButton0"},
                                      {"JoystickButton3", "JoystickButton3"}}) {
    Keys::Skill_5 = Key(talk);
    say(10000);
    for (const bool down : {true, false}) {
      input::feed::key(Key(pressed), down);
      runFrames(2);
    }
    EXPECT_EQ(UI_NpcSay::SayNum, 1) << talk;
    UI_NpcSay::NpcSay_on = false;
    runFrames(2);
  }
}

TEST_F(Conversation, ShowsTheAffectionOfAnOwnedCompanionOnly) {
  plain().setInt("Apc_Luka_feel", 40);
  say(902);
  EXPECT_FALSE(shows("Affection"));
  plain().setInt("Apc_Luka_Have", 1);
  click();
  EXPECT_TRUE(shows("Affection"));
  EXPECT_FLOAT_EQ(ui::bar(*panel, "Bar").value, 0.4f);
}

TEST_F(Conversation, TheLaterStoryMovesTheQuestByTheAnswerGiven) {
  Game::Scene_TagObj = createObject("Area");  // for those who leave in it
  struct Case {
    int conversation, from;
    const char* answer;
    int to;
  };
  for (const Case& c : {Case{20013, 18, "Choice2", 18},
                        {20013, 18, "Choice1", 19},
                        {20013, 21, "Choice1", 21},
                        {20025, 30, "Choice2", 30},
                        {20025, 30, "Choice1", 31},
                        {20026, 31, "", 32},
                        {20027, 32, "", 33},
                        {20028, 33, "", 34}}) {
    stage(c.from);
    say(c.conversation);
    for (int i = 0; i < 20 && UI_NpcSay::NpcSay_on; ++i) click(shows("Next") ? "Next" : c.answer);
    EXPECT_EQ(stage(), c.to) << c.conversation << ' ' << c.answer;
  }
}
