// The turns that the talk of the train line takes by what the hunter carries, rides and has done.
#include "combat/hit/RoleAttributes.h"
#include "core/Game_EventTimer.h"
#include "dialogue/visiting.h"
#include "hero/on_foot.h"
#include "party/Game_Pet.h"

namespace {

constexpr int kLuka = 43, kRochester = 74;

// Somebody with that number, wherever the hunter is.
void hear(int number, const std::string& answer = "好的") {
  closeTips();
  Object& person = spawn(join("{Apc_NpcSay: {maxTask_Num: 9999, Apc_NpcSay_Num: ", number, "}}"));
  person.get<Apc_NpcSay>().NpcSay();
  runFrames(3);
  readOn(answer);
  destroy(person);
}

TEST(TrainLineTalk, LukaRunsOffAfterASiegeButHisQuestNeverGoesBack) {
  startOnFoot();
  plain().setInt(FeederTask_all::MainKey, 21);
  hear(kLuka);
  EXPECT_EQ(quest(7), 0);
  Game_EventTimer::Event_TrainWar_Timer = 7200;
  for (const auto& [before, after] : {std::pair{0, 1}, {3, 3}, {9999, 9999}}) {
    setQuest(7, before);
    hear(kLuka);
    EXPECT_EQ(quest(7), after);
  }
}

TEST(TrainLineTalk, RochesterTradesAnEngineForFiftyStonesOnceTheTankIsThere) {
  startOnFoot();
  hear(kRochester);
  EXPECT_EQ(quest(31), 0);
  secure().setInt("Items_MeteoriteStone", 49);
  for (const int next : {1, 2, 2}) {
    hear(kRochester);
    ASSERT_EQ(quest(31), next);
  }
  secure().setInt("Items_MeteoriteStone", 51);
  hear(kRochester, "拒绝");
  EXPECT_EQ(quest(31), 2);
  for (int talk = 0; talk < 2; ++talk) hear(kRochester);
  EXPECT_EQ(quest(31), 3) << "he is on foot";
  EXPECT_EQ(secure().getInt("Items_MeteoriteStone"), 1);

  closeTips();
  play("at 0 -29.2\nwait 3\nkey Tab\nuntil body Tank within 3");
  hear(kRochester);
  EXPECT_EQ(quest(31), 9999);
  play("expect protected TankWeaponList_Power1_Id == \"Power10\"");
}

TEST(TrainLineTalk, KaluoBlamesTheDogOnlyIfItWasSetOnHim) {
  startOnFoot();
  for (const auto& [order, excuse] : {std::pair{Game_Pet::kFollow, "真有两下子"}, {Game_Pet::kAttack, "放狗"}}) {
    setQuest(4, 1);
    Game_Pet::User_Pet_State_Num = order;
    UI_NpcSay::Say(100014);
    play(join("wait 1\nkey Space\nuntil text \"", excuse, "\" within 3"));
    readOn();
    EXPECT_EQ(quest(4), 3);
  }
}

}  // namespace
