// The small errands of the Grey base, and Cid's waiting, from the first word to the reward, and how people take leave.
#include "core/Game.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/talking.h"

namespace {

class Errands : public Talking {
 protected:
  void SetUp() override {
    Talking::SetUp();
    spawn("{Game_Items: {}}");
    Game::Scene_TagObj = createObject("Area");
    runFrames(1);
    stage(9999);
  }

  // Speaks to that figure and reads to the end.
  void talkTo(int figure, const char* answer = "Choice1") {
    const Ref<Object> person = spawn(join("{Apc_NpcSay: {maxTask_Num: 9999, Apc_NpcSay_Num: ", figure, "}}"));
    person->get<Apc_NpcSay>().NpcSay();
    destroy(person);
    runFrames(3);
    ASSERT_TRUE(UI_NpcSay::NpcSay_on) << figure;
    for (int i = 0; i < 20 && UI_NpcSay::NpcSay_on; ++i) click(shows("Next") ? "Next" : answer);
  }

  static int quest(int number) { return plain().getInt(FeederTask_all::sideKey(number)); }
  static void quest(int number, int value) { plain().setInt(FeederTask_all::sideKey(number), value); }
  static int count(const char* item) { return secure().getInt(item); }
};

constexpr int kLinaAtHome = 15, kDickel = 16, kLeo = 17, kGirl = 21, kCid = 55, kLinaAtTheGraves = 72;

}  // namespace

TEST_F(Errands, MilkForTheFatherAndThenAgainAndAgainForTheGirl) {
  plain().setInt("Team_ApcIsKnow_22", 1);
  secure().setInt("Items_CowMilk", 11);
  talkTo(kLeo, "Choice2");
  EXPECT_EQ(quest(5), 0);
  for (const int next : {1, 2, 9999}) {
    talkTo(kLeo);
    EXPECT_EQ(quest(5), next);
  }
  for (const int next : {1, 9999, 1, 9999}) {
    talkTo(kGirl);
    EXPECT_EQ(quest(8), next);
  }
  EXPECT_EQ(count("Items_CowMilk"), 0);
  EXPECT_EQ(count("Items_Armoredbag3"), 2);
}

TEST_F(Errands, TheDollBuysOneRepairKit) {
  secure().setInt("Items_muppet", 1);
  for (int i = 0; i < 2; ++i) {
    say(100009);
    click();
    click("Choice1");
    click();
  }
  EXPECT_EQ(count("Items_muppet"), 0);
  EXPECT_EQ(count("Items_repairkit1") + count("Items_repairkit2"), 1);
}

TEST_F(Errands, DickelHandsOutOneKeyAndThanksForTheRat) {
  for (int i = 0; i < 2; ++i) {
    say(100024);
    while (shows("Next")) click();
    click("Choice1");
    click();
  }
  EXPECT_EQ(count("Items_Key1"), 1);
  talkTo(kDickel);
  EXPECT_EQ(quest(11), 1);
  quest(11, 2);
  talkTo(kDickel);
  EXPECT_EQ(quest(11), 9999);
}

TEST_F(Errands, LinaGetsHerBraceletBackOnlyIfHeOwnsUp) {
  quest(2, 1);
  for (const int figure : {kLinaAtTheGraves, kLinaAtTheGraves, kLinaAtHome, kLinaAtHome, kLinaAtHome}) talkTo(figure);
  EXPECT_EQ(quest(2), 5);
  secure().setInt("Items_SilverBracelet", 2);
  talkTo(kLinaAtHome, "Choice2");
  EXPECT_EQ(quest(2), 5);
  talkTo(kLinaAtHome);
  EXPECT_EQ(quest(2), 9999);
  EXPECT_EQ(count("Items_SilverBracelet"), 1);
}

TEST_F(Errands, CidHasFourThingsToSay) {
  quest(13, 1);
  for (const int next : {2, 3, 4, 5}) {
    talkTo(kCid);
    EXPECT_EQ(quest(13), next);
  }
}

TEST_F(Errands, WhoeverIsSaidToHaveLeftIsGone) {
  for (const auto& [figure, conversation] : {std::pair{1, 20015},
                                             {2, 100003},
                                             {10, 20027},
                                             {72, 100076},
                                             {81, 100312},
                                             {83, 100135},
                                             {92, 100154},
                                             {110, 100273}}) {
    SCOPED_TRACE(conversation);
    stage(20);
    const std::string who = join("{Apc_NpcSay: {maxTask_Num: 9999, Apc_NpcSay_Num: ", figure, "}}");
    Object &person = spawn(who), &onLater = spawn(who);
    person.parent(Game::Scene_TagObj.get());
    Object& wings = createObject("Wings", Game::Scene_TagObj.get());
    wings.activate(false);
    onLater.parent(&wings);
    say(conversation);
    while (line().find("离开了") == std::string::npos) {
      ASSERT_TRUE(person.isActive()) << line();
      ASSERT_NO_FATAL_FAILURE(click(shows("Next") ? "Next" : "Choice1"));
    }
    EXPECT_FALSE(person.isActive());
    EXPECT_TRUE(onLater.ownActive()) << "he misses his next entrance";
    while (UI_NpcSay::NpcSay_on) click();
  }
}
