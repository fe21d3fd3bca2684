/*
 * Times the blows of a rocket launcher and of a trap that fires on whoever stands close before it,
 * moving the player in and out of their reach.
 */
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

struct FixedTurrets : testing::Test, Arena {};

TEST_F(FixedTurrets, TheLauncherIgnoresHitsFromAfarAndThenKeepsItsRhythm) {
  Enemy& launcher = add("Npc_paotai_1", {0, 26});
  for (int frame = 0; frame < 400; ++frame) {
    statsOf(launcher).BeHit_On = true;
    runFrames(1);
    ASSERT_FALSE(launcher.Seeing);
  }

  movePlayer({0, 10});
  while (!launcher.Seeing) runFrames(1);
  const std::vector<Blow> rockets = watch(21);
  ASSERT_EQ(rockets.size(), 5u);
  // Four rockets come three seconds apart, and the fifth follows after just one.
  const float due[] = {10, 13, 16, 19, 20};
  for (int i = 0; i < 5; ++i) EXPECT_NEAR(rockets[i].time, due[i], 0.1f);
}

TEST_F(FixedTurrets, TheTrapIsSprungBeforeItsBaseAndOverheats) {
  spawn("Npc_paotai_3", {0, 0});
  // One spot is too far away, and the other two are too far to the side. Five degrees off at 3.9
  // units is within reach.
  for (const Vec2 safe : {Vec2{0, 4.5f}, direction(15) * 3, direction(60) * 3}) {
    movePlayer(safe);
    EXPECT_TRUE(watch(4).empty());
  }
  movePlayer(direction(5) * 3.9f);
  EXPECT_NEAR(float(watch(6).size()), 46, 4);
  // After the burst the trap pauses for about three seconds: at most one late blow falls in 2.9,
  // and the next half second brings fire again.
  EXPECT_LE(watch(2.9f).size(), 1u);
  EXPECT_FALSE(watch(0.5f).empty());
}

}  // namespace
