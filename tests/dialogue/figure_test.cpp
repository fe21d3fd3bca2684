#include <algorithm>

#include "core/Game.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/talking.h"
#include "hud/UI_All.h"
#include "menus/popups/UI_Scene_Transfer.h"

class Figure : public Talking {
 protected:
  void SetUp() override {
    Talking::SetUp();
    Game::Player_obj = spawn("{tag: Player, body: {}, collider: {circle: 0.3}}", {0, -50});
  }

  static Apc_NpcSay& figure(const std::string& settings) {
    Apc_NpcSay& made = spawn(join("{extends: figure, Apc_NpcSay: {", settings, "}}")).get<Apc_NpcSay>();
    runFrames(1);
    return made;
  }

  static void goTo(Vec2 place) {
    Game::Player_obj->place(Game::Player_Pos = place);
    runFrames(3);
  }
};

TEST_F(Figure, IsThereOnlyInItsWindowAndWhileNoRuleHidesIt) {
  const std::string side = "FeederTask_Save: Side, minFeederTask_Num: 3, maxFeederTask_Num: 5";
  struct Case {
    std::string settings;
    const char* key;
    int value;
    bool there;
  };
  for (const Case& c : {Case{side, "Side", 1, false},
                        {side, "Side", 2, true},
                        {side, "Side", 6, false},
                        {"minTask_Num: 31", "Task_Main_ID", 30, false},
                        {"Apc_NpcSay_Num: 1", "Task_Main_ID", 20, true},
                        {"Apc_NpcSay_Num: 1", "Task_Main_ID", 21, false},
                        {"Apc_NpcSay_Num: 83", "Apc_Louis_on", 1, false},
                        {"Apc_NpcSay_Num: 82", "FeederTask_00010_Save", 9999, true}}) {
    plain().setInt(c.key, c.value);
    const Object& made = figure(c.settings).object();
    plain().erase(c.key);
    EXPECT_EQ(made.isActive(), c.there) << c.settings << " at " << c.value;
    runSeconds(1.1f);
    EXPECT_TRUE(c.there || !made.isActive()) << "one that has gone stays away";
  }
}

TEST_F(Figure, OnFootItMustBeFacedAndOneThatVanishesWithdrawsItsOffer) {
  Object& luka = figure("maxTask_Num: 11").object();
  goTo({0, -1.2f});
  EXPECT_FALSE(Game::IsUse_obj);
  Game::Player_HitInfo_Obj = luka;
  runFrames(1);
  EXPECT_TRUE(Game::IsUse_obj == luka);
  stage(12);
  runSeconds(1.1f);
  EXPECT_FALSE(Game::IsUse_obj);
}

TEST_F(Figure, OffersNothingWhileThePlayerCannotUseIt) {
  const Apc_NpcSay& luka = figure("");
  goTo({0, -1.2f});
  Game::Player_HitInfo_Obj = luka.object();
  for (bool* hindrance : {&Game::Player_State_Inaction, &Game::User_Observer, &Game::IsScene_Catch_on}) {
    runFrames(1);
    ASSERT_TRUE(luka.Tip_Use_obj && luka.Tip_Use_obj->isActive());
    *hindrance = true;
    runFrames(1);
    EXPECT_FALSE(Game::IsUse_obj || luka.Tip_Use_obj->isActive());
    *hindrance = false;
  }
}

TEST_F(Figure, ATapReachesItAsFarAsItsRuleSays) {
  for (const auto& [rule, near, speaks] :
       {std::tuple{0, false, true}, {1, false, false}, {1, true, true}, {2, true, false}}) {
    Apc_NpcSay& made = figure(join("PasserbyName: 路人, Near_Num: ", rule));
    goTo({0, near ? -1.2f : -9});
    UI_NpcSay::NpcSay_on = false;
    made.pressed();
    EXPECT_EQ(UI_NpcSay::NpcSay_on, speaks) << rule << ' ' << near;
    destroy(made.object());
  }
}

TEST_F(Figure, TakesTheGoodsFirstAndSaysItsOwnLineWithoutAConversation) {
  stage(18);
  plain().setInt("FeederTask_00001_Save", 1);
  spawn("{Game_Items: {}}");
  runFrames(2);
  secure().setInt("Items_repairkit0", 0);
  secure().setInt("Items_repairkit1", 1);
  secure().setInt("Items_repairkit2", 1);
  Apc_NpcSay& elia = figure("Apc_NpcSay_Num: 2, OwnName: 伊利亚, PasserbySay: 呜呜");
  elia.pressed();
  runFrames(1);
  EXPECT_EQ(secure().getInt("Items_repairkit1"), 0);
  EXPECT_EQ(secure().getInt("Items_repairkit2"), 1);
  EXPECT_EQ(plain().getInt("FeederTask_00001_Save"), 2);
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 100002);

  UI_NpcSay::NpcSay_on = false;
  plain().setInt("FeederTask_00001_Save", 9999);
  elia.pressed();
  runFrames(1);
  EXPECT_EQ(speaker(), "伊利亚");
  EXPECT_EQ(line(), "呜呜");
}

TEST_F(Figure, AShopkeeperOffersOnlyWhatHasAPriceAndGoesHomeAtNight) {
  UI_All::ShopMan_ItemsName.fill("Items_Old");
  const Ref<Apc_NpcSay> keeper = figure(
      "PasserbyName: 商人, IsOpenShop: true, ItemsName: [Items_hp1, Items_hp2], ItemsValue: [1, 1], "
      "NeedItemsName: [Gold, Gold], NeedItemsValue: [200]");
  keeper->pressed();
  runFrames(1);
  EXPECT_EQ(UI_All::ShopMan_ItemsName, (std::array<std::string, 10>{"Items_hp1"}));
  click();
  click("Choice1");
  EXPECT_EQ(line(), "（交易中……）");
  EXPECT_TRUE(UI_All::Panel_3Jqv_ShopMan_on);

  Game::InNight_on = true;
  runSeconds(1.1f);
  EXPECT_FALSE(keeper);
}

TEST_F(Figure, StrollsWithinItsRangeAndStandsWhileTheWorldDoes) {
  Object& girl = spawn("fig_passer_2");
  float farthest = 0;
  for (int second = 0; second < 90; ++second) {
    runSeconds(1);
    farthest = std::max({farthest, std::abs(girl.place().x), std::abs(girl.place().y)});
  }
  EXPECT_GT(farthest, 0.5f);
  EXPECT_LT(farthest, 2.3f);
  Game::ActionStop = true;
  const Vec2 stood = girl.place();
  runSeconds(25);
  EXPECT_EQ(girl.place(), stood);
}

TEST_F(Figure, WalksUpToItsTargetAndStopsShortOfIt) {
  Object& girl = spawn("fig_passer_2");
  const Vec2 there{6, 4};
  girl.get<Apc_NpcSay>().Move_TagObj = spawn("{}", there);
  runSeconds(12);
  EXPECT_NEAR(distance(girl.place(), there), 0.5f, 0.05f);
}

TEST_F(Figure, ATerminalNamesItselfAndTheObserverPostBeginsTheWatch) {
  figure("Apc_NpcSay_Num: 100005").pressed();
  EXPECT_EQ(UI_Scene_Transfer::UseTransferID_temp, 5);
  UI_NpcSay::NpcSay_on = false;
  figure("Apc_NpcSay_Num: 100007").pressed();
  EXPECT_TRUE(Game::User_Observer);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
}

using TalkZone = Figure;

TEST_F(TalkZone, SpeaksOnEntryWhenAGateIsOpen) {
  stage(5);
  plain().setInt("Killed", 1);
  Game::TagOutDian_ID = "South";
  for (const auto& [settings, heard] : {std::pair{"Task_ID: 5, Say: 嗯", "start"},
                                        {"Task_ID: 4", "closed"},
                                        {"Task_ID: 4, DestroyByTagKill: Alive", "start"},
                                        {"DestroyByTagKill: Killed", "closed"},
                                        {"Say: 嗯", "嗯"},
                                        {"Say: 嗯, TagOutDian_ID: South", "start"},
                                        {"TagOutDian_ID: North", "closed"}}) {
    const Ref<Object> zone =
        spawn(join("{extends: talk_zone, collider: {circle: 2}, NpcSay_on: {NpcSay_Num: 901, ", settings, "}}"));
    goTo({0, 0});
    EXPECT_EQ(line(), heard) << settings;
    EXPECT_EQ(bool(zone), line() == "closed") << settings;
    destroy(zone);
    UI_NpcSay::NpcSay_on = false;
    goTo({0, -9});
  }
}

TEST_F(TalkZone, AnEntryWhileTheWorldStandsStillIsLost) {
  spawn("{extends: talk_zone, collider: {circle: 2}, NpcSay_on: {NpcSay_Num: 901}}");
  Game::ActionStop = true;
  goTo({0, 0});
  Game::ActionStop = false;
  runFrames(5);
  EXPECT_EQ(line(), "closed");
  goTo({0, -9});
  goTo({0, 0});
  EXPECT_EQ(line(), "start");
}
