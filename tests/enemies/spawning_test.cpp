#include <algorithm>

#include "core/Game_EventTimer.h"
#include "enemies/Npc_all.h"
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

// Every slot holds a bare stand-in, so that the gates can be tried before their units exist.
struct Spawning : testing::Test {
  Spawning() { std::ranges::fill(Npc_all::slots, UnitSlot("spawned_stand_in")); }

  static int count() { return int(findTagged("Spawned").size()); }
  static int created(int id, int tries = 1) {
    const int before = count();
    for (int i = 0; i < tries; ++i) Npc_all::Npc_Instantiate(id, {100, 100}, 0);
    return count() - before;
  }
};

TEST_F(Spawning, QuestStagesOpenAndCloseGates) {
  struct Case {
    int id;
    const char* key;
    std::vector<int> open, closed;
  };
  const Case cases[] = {{49, "GeminiShark_1_DeadSave", {0}, {1}},      {73, "FeederTask_00022_Save", {-1, 0}, {1}},
                        {74, "FeederTask_00022_Save", {1, 9999}, {0}}, {82, "FeederTask_00023_Save", {1, 7}, {0, 8}},
                        {81, "FeederTask_00023_Save", {0, 8}, {1, 7}}, {86, "FeederTask_00032_Save", {4}, {3}},
                        {94, "FeederTask_00034_Save", {0}, {1}},       {96, "FeederTask_00034_Save", {9999}, {9998}}};
  // Some of these ids need the night as well as the right stage: 81 is refused by day in the next
  // test.
  Game::InNight_on = true;
  for (const Case& c : cases) {
    const auto spawnsAt = [&](int stage) {
      plain().setInt(c.key, stage);
      // Twenty tries keep a gate that also depends on chance from looking closed. With even odds,
      // all twenty would fail about once in a million runs.
      return created(c.id, 20) > 0;
    };
    for (int stage : c.open) EXPECT_TRUE(spawnsAt(stage)) << c.id << " at " << stage;
    for (int stage : c.closed) EXPECT_FALSE(spawnsAt(stage)) << c.id << " at " << stage;
  }
}

TEST_F(Spawning, TimersHoursAndCoins) {
  Game_EventTimer::Boss_StarAnt_Timer = 1;
  EXPECT_EQ(created(39), 0);
  Game_EventTimer::Boss_StarAnt_Timer = 0;
  EXPECT_EQ(created(39), 1);

  // Id 29 appears about half the time. For 200 tries the standard deviation is about 7, so a
  // margin of 25 leaves ample room for luck.
  EXPECT_NEAR(created(29, 200), 100, 25);
  for (int hour = 0; hour < 24; ++hour) {
    Game::Game_date_hour = hour;
    EXPECT_EQ(created(104, 20) > 0, (hour >= 3 && hour <= 9) || (hour >= 16 && hour <= 22)) << hour;
  }
  EXPECT_EQ(created(88), 1);
  EXPECT_EQ(created(81, 20), 0);
  Game::InNight_on = true;
  EXPECT_EQ(created(88), 0);
}

TEST_F(Spawning, SpecialIds) {
  EXPECT_EQ(created(23), 1);
  EXPECT_EQ(findTagged("Spawned").back()->place(), (Vec2{7, 8}));
  EXPECT_EQ(created(76), 0);
  EXPECT_EQ(created(11), 1);
  // The flag is cleared on the new unit alone; the loaded template must keep it for later spawns.
  EXPECT_FALSE(findTagged("Spawned").back()->get<RoleAttributes>().IsKeepFight);
  EXPECT_TRUE(load("spawned_stand_in").get<RoleAttributes>().IsKeepFight);

  EXPECT_EQ(created(-3) + created(190), 2);
  Npc_all::Null_obj = {};
  EXPECT_EQ(created(-3) + created(190), 0);
}

TEST_F(Spawning, AnAerocraftFollowsFourBossesOutdoors) {
  EXPECT_EQ(created(35), 1);
  plain().setInt("FeederTask_00012_Save", 1);
  plain().setInt("Boss_Apostle9_Kill", 1);
  EXPECT_EQ(created(35), 2);
  EXPECT_TRUE(Rect::around({100, 100}, {80, 80}).contains(findTagged("Spawned").back()->place()));
  Game::InSide_on = true;
  EXPECT_EQ(created(35), 1);
}

TEST_F(Spawning, PointsWaitForThePlayerAndTryOnce) {
  spawn("{Npc_Instantiate: {Npc_ID: 1, NeedSeed: false}}", {500, 0});
  std::vector<Ref<Object>> points;
  for (int i = 0; i < 200; ++i) points.push_back(spawn("{Npc_Instantiate: {Npc_ID: 1, Rate: 4}}", {71, 0}));
  runSeconds(2.5f);
  EXPECT_EQ(count(), 1);
  EXPECT_TRUE(std::ranges::all_of(points, [](const Ref<Object>& point) { return bool(point); }));

  Game::Player_Pos = {1, 0};
  Game::ActionStop = true;
  runSeconds(1.1f);
  // A Rate of 4 means one chance in four: about 50 of the 200 points create a unit, and the one
  // from the first spawn makes 51. Points that fail disappear too.
  EXPECT_NEAR(count(), 51, 20);
  EXPECT_TRUE(std::ranges::none_of(points, [](const Ref<Object>& point) { return bool(point); }));
}

}  // namespace
