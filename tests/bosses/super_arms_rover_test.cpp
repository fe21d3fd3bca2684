// The super-armed rover and the wrecks that come when it calls.
#include <algorithm>

#include "core/yard.h"
#include "enemies/arena.h"

namespace {

struct Rover : testing::Test, Arena {
  Ref<Enemy> rover;

  void SetUp() override {
    // The player stands nine units up the y axis and the rover gets no speed, so the way a wreck
    // has to take follows from where it is spawned.
    movePlayer({0, 9});
    rover = add("Npc_Boss_SuperArmsRover", {0, 0});
    rover->Speed_temp = 0;
    statsOf(*rover).BeHit_On = true;
  }

  static Object& wreckAt(Vec2 place) { return spawn("rover_wreck", place); }
  static bool isHeld(const Object& wreck) { return wreck.name == "rover_wreck_on"; }
};

TEST_F(Rover, ItsWrecksSlideToTheTargetAndBlowUpThere) {
  // The rover at the origin is about 16.6 units from the first wreck, the root of 14² + 9², and 31
  // from the second, so only the first is to be taken.
  const Ref<Object> near = wreckAt({14, 9}), far = wreckAt({0, -31});
  ASSERT_TRUE(runUntil([&] { return isHeld(*near); }, 22));
  EXPECT_FALSE(isHeld(*far));
  EXPECT_EQ(statsOf(*rover).Def_value, 16800);
  const long calls = std::ranges::count(watch(4.5f), 100, &Blow::attack);
  EXPECT_EQ(calls, 0) << "it holds no more than it called";
  EXPECT_LT(distance(near->place(), Game::Player_Pos), 2);

  EXPECT_EQ(std::ranges::count(watch(1), 4000, &Blow::attack), 1);
  EXPECT_FALSE(near);
  EXPECT_EQ(statsOf(*rover).Def_value, 4200);
}

TEST_F(Rover, AWreckThatComesFromBehindDoesNotShoveIt) {
  // The rover lies almost on the straight line from this wreck to the player at (0, 9), so the
  // wreck has to pass it on the way.
  const Ref<Object> wreck = wreckAt({0.5f, -14});
  ASSERT_TRUE(runUntil([&] { return isHeld(*wreck); }, 22));
  const Vec2 stand = rover->object().place();
  runFrames(4 * 60);
  EXPECT_LT(distance(rover->object().place(), stand), 0.1f);
}

TEST_F(Rover, ItsMissilesComeInThreesAndLoadWhileTheReelRuns) {
  const auto countMarks = [] {
    return std::ranges::count(rootObjects(), "super_rover_missile_mark", [](const Object* it) { return it->name; });
  };
  std::vector<float> salvoes;
  for (int frame = 0, marks = 0; frame < 60 * 60; ++frame) {
    runFrames(1);
    // Only a rise in the number of marks starts a salvo, so marks that appear in the same frame
    // count once, and marks that vanish only lower the level for the next comparison.
    const int before = std::exchange(marks, int(countMarks()));
    if (marks > before) salvoes.push_back(float(frame) / 60);
  }
  ASSERT_GE(salvoes.size(), 4U);
  EXPECT_NEAR(salvoes[2] - salvoes[0], 4, 0.2f);
  EXPECT_NEAR(salvoes[3] - salvoes[2], 24, 0.2f) << "it reloads, waits for twenty seconds, and loads";
}

TEST_F(Rover, WhatIsOnItsTethersWhenItFallsIsHarmless) {
  const Ref<Object> wreck = wreckAt({14, 9});
  ASSERT_TRUE(runUntil([&] { return isHeld(*wreck); }, 22));
  statsOf(*rover).Hp = 0;
  runFrames(3);
  ASSERT_TRUE(wreck);
  EXPECT_FALSE(wreck->findBelow<Hit_Obj>());
}

}  // namespace
