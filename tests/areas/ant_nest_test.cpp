// The three parties in the ant queen's nest: who follows, who is met again, and who is missing.
#include "combat/hit/RoleAttributes.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UnitTags.h"

namespace {

constexpr const char* kEverybody[] = {"Elvis", "Vodovu", "Beth",  "Ampera", "Sark", "Bennett",
                                      "Jeff",  "Rani",   "Malin", "Barzel", "Berg", "Bornz"};

struct AntNest : testing::Test {
  void SetUp() override {
    plain().setInt("Chassis1_HpMax_Value", 900'000);
    plain().setInt("Hp", 900'000);
    startInYard();
  }

  // The ants are away.
  static void enter(int floor, const std::string& from) {
    const std::string area = join("Carla_KingAntNestB4F", floor);
    play(join("travel Scene_", area, " OutDian_Scene_", from, "_To_", area));
    for (const Ref<Object>& ant : findTagged(Tag::Npc)) destroy(ant);
    runFrames(2);
  }
  static void enter(int floor) { enter(floor, floor == 1 ? "Carla" : join("Carla_KingAntNestB4F", floor - 1)); }

  // Reads on to the end. The answer is which of these words came up, in their order.
  static std::string listen() {
    std::string heard, last;
    for (int press = 0; press < 90 && UI_NpcSay::NpcSay_on; ++press) {
      std::string now;
      for (const char* words : {"埃维斯", "莫尔坦", "贝贝姐姐", "安佩拉", "嘘……"})
        if (shows(words)) now = words;
      if (now != last) heard += now;
      last = now;
      play("key Space\nwait 0.1");
    }
    return heard;
  }

  static Ref<RoleAttributes> tank(const std::string& name) {
    for (const Ref<Object>& unit : findTagged(Tag::Apc))
      if (unit->name == join("Apc_", name, "Tank_1")) return unit->get<RoleAttributes>();
    return nullptr;
  }
  static int health(const std::string& name) { return plain().getInt(join("Carla_KingAntNest_Apc_", name, "_Hp"), -1); }
  static std::string present() {
    std::string all;
    for (const char* name :
         {"Elvis", "Vodovu", "Beth", "Ampera", "Sark", "Bennett", "Jeff", "Rani", "Malin", "Barzel", "Berg", "Bornz"})
      if (tank(name)) all += join(name, ' ');
    return all;
  }
};

TEST_F(AntNest, TheMilitiaIsWellAgainAsLongAsItsGeneralLivesAndThenKeepsItsWoundsAndItsDead) {
  for (const int visit : {1, 2}) {
    SCOPED_TRACE(visit);
    enter(1);
    EXPECT_EQ(listen(), "嘘……嘘……") << "Beth is afraid";
    ASSERT_EQ(present(), "Elvis Vodovu Beth Ampera ");
    EXPECT_EQ(tank("Elvis")->Hp, tank("Elvis")->Hp_max);
    tank("Elvis")->Hp = 90'000;
    tank("Beth")->Hp = 0;
    runSeconds(1);
    enter(2);  // before the wreck is gone, and between two of the regular looks
    EXPECT_EQ(health("Elvis"), 90'000);
    EXPECT_EQ(health("Beth"), 0);
    EXPECT_GT(health("Ampera"), 0);
    listen();  // to the next party
  }

  // The general has fallen. Nobody waits here any more, and passing through harms nobody.
  plain().setInt("Boss_BurstBombAnt_Kill", 1);
  enter(1);
  EXPECT_EQ(present(), "");
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
  runSeconds(4);

  enter(4);
  EXPECT_EQ(present(), "Elvis Vodovu Ampera ");
  EXPECT_EQ(tank("Elvis")->Hp, 90'000);
  EXPECT_EQ(listen(), "埃维斯莫尔坦安佩拉") << "Beth's part is left out";
  enter(4);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on) << "they introduce themselves once";
}

TEST_F(AntNest, TheMerchantsWalkerLetsHimPassBetweenItsLegs) {
  spawn("Apc_SarkTank_1", {0, 7});
  play("wait 1\nat 1.4 0\nstick 0 1");
  EXPECT_TRUE(runUntil([] { return Game::Player_Pos.y > 10; }, 20)) << Game::Player_Pos.y;
}

TEST_F(AntNest, AFloorKeepsItsAntsUntilItsGeneralIsDead) {
  enter(5);
  EXPECT_TRUE(Game::Scene_TagObj->at("Ants").isActive());
  EXPECT_EQ(present(), "");
  plain().setInt("Boss_ShadowBulletAnt_Kill", 1);
  for (const char* name : {"Sark", "Bennett", "Jeff", "Rani"})
    plain().setInt(join("Carla_KingAntNest_Apc_", name, "_Hp"), 0);
  enter(5);
  EXPECT_FALSE(Game::Scene_TagObj->at("Ants").isActive());
  EXPECT_FALSE(UI_NpcSay::NpcSay_on) << "nobody is left to speak";
  EXPECT_EQ(plain().getInt("Carla_KingAntNest_ToMeet_Coc"), 1);
}

TEST_F(AntNest, WhoeverIsFreeComesIntoTheHallWhoseInnerDoorOpensWithTheQueensDeath) {
  plain().setInt("Boss_ShadowBulletAnt_Kill", 1);
  plain().setInt("Boss_GiantBladeLeafCutterAnt_Kill", 2);
  plain().setInt("Carla_KingAntNest_Apc_Jeff_Hp", 0);
  enter(7);
  EXPECT_EQ(present(), "Sark Bennett Rani Malin Barzel Berg Bornz ");
  std::string marked;
  for (const char* name : kEverybody)
    if (const auto unit = tank(name); unit && !unit->object().find<NoEdgeMark>()) marked += join(name, ' ');
  EXPECT_EQ(marked, "Sark Malin ");
  const Object& door = Game::Scene_TagObj->at("InnerDoor");
  EXPECT_TRUE(door.at("Shut").isActive() && !door.at("Open").isActive());
  plain().setInt("FeederTask_00040_Save", 1);
  runFrames(2);
  EXPECT_TRUE(!door.at("Shut").isActive() && door.at("Open").isActive());
}

TEST_F(AntNest, TheFirstPartyOfWhichAnybodyIsLeftDecidesHowItEnds) {
  struct Case {
    std::string left;
    int outcome;
  };
  for (const Case& c : {Case{"", 5}, {"Bornz ", 4}, {"Rani Malin ", 3}, {"Beth Sark Berg ", 2}}) {
    SCOPED_TRACE(c.left);
    for (const char* name : kEverybody)
      plain().setInt(join("Carla_KingAntNest_Apc_", name, "_Hp"), c.left.find(name) != std::string::npos ? 100 : 0);
    plain().setInt("FeederTask_00040_Save", 1);
    enter(8);
    EXPECT_EQ(plain().getInt("FeederTask_00040_Save"), c.outcome);
    EXPECT_EQ(present(), c.left);
    EXPECT_TRUE(shows("妈妈！妈妈！"));
    listen();
    runSeconds(0.5f);
    EXPECT_FALSE(shows("？？？")) << "the screen's edge points to those who stay here";
  }
  enter(8);
  EXPECT_EQ(present(), "");
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
}

}  // namespace
