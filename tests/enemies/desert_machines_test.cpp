/*
 * Times the sniper's aim, the tiger's recoil and the leader's storm against a standing player,
 * then checks which deaths, quest values and timers let the leader and the drill exist. Most
 * checks step through time with harm, which measures lost health, or watch, which lists blows. The
 * quest value is stored outside the units, so a value written earlier in a test decides what
 * happens to units spawned later.
 */
#include "core/Game_EventTimer.h"
#include "core/yard.h"
#include "enemies/arena.h"
#include "enemies/machines/Machine.h"
#include "enemies/people/Gunman.h"
#include "support/testing.h"

namespace {

struct Desert : testing::Test, Arena {
  static bool isAiming(const Component& sniper) { return sniper.object().at("Turret/Sight").isActive(); }

  // The dummy's loss over so many seconds.
  static int harm(float seconds) {
    const int health = player().Hp;
    runSeconds(seconds);
    return health - player().Hp;
  }
};

TEST_F(Desert, TheSniperBacksOffWhileItAimsForThreeSeconds) {
  auto& sniper = add<Machine>("Npc_SnipeTank", {0, 40});
  // No aim after 9.5 seconds and an aim after 10.5 place its start between the two. The shot must
  // then fall between 2.4 and 3 seconds after the second check.
  EXPECT_EQ(harm(9.5f), 0);
  EXPECT_FALSE(isAiming(sniper));
  EXPECT_EQ(harm(1), 0);
  ASSERT_TRUE(isAiming(sniper));
  const float gap = range(sniper);
  EXPECT_EQ(harm(2.4f), 0);
  EXPECT_GT(range(sniper), gap + 1);
  EXPECT_GT(harm(0.6f), 1000);
  EXPECT_FALSE(isAiming(sniper));
  EXPECT_EQ(harm(5.5f), 0);
  EXPECT_TRUE(runUntil([&] { return isAiming(sniper); }));
}

TEST_F(Desert, TheSniperShootsUnderAFlyerButNotThroughAWall) {
  Object& flyer =
      spawn("{tag: Npc, layer: 15, body: {kind: kinematic}, collider: {box: [60, 1]}, RoleAttributes: {}}", {0, 8});
  flyer.get<RoleAttributes>().Input(UnitKind::Npc, "flyer", "", kHealth, false, false, true, true, 2, 0, 0, 0, 0);
  Object& wall = spawn("{tag: Scene, layer: 6, collider: {box: [60, 1]}}", {0, 5});
  add("Npc_SnipeTank", {0, 40});
  EXPECT_EQ(harm(14), 0);
  destroy(wall);
  EXPECT_GT(harm(14), 1000);
  EXPECT_EQ(flyer.get<RoleAttributes>().Hp, kHealth);
}

TEST_F(Desert, TheTigerIsThrownBackByItsGunAndStaysWhereItLosesItsPrey) {
  auto& tiger = add<Machine>("Npc_DesertTiger", {0, 12});
  size_t shots = 0;
  // Watching one frame at a time stops the run in the frame of the first blow, while the recoil
  // still shows in the velocity.
  ASSERT_TRUE(runUntil([&] { return (shots += watch(1 / 60.f).size()) > 0; }));
  // A negative product with the barrel's direction means that the tank moves backwards from its
  // own shot.
  EXPECT_LT(dot(tiger.object().get<Body>().velocity, tiger.turret.Paotai_rot->up()), -1.5f);

  runSeconds(5);
  movePlayer({300, 0});
  // Fifteen seconds let the chase die down before the place is taken. A tank that drove on for the
  // next thirty would leave the 40 units.
  runSeconds(15);
  const Vec2 place = tiger.object().place();
  runSeconds(30);
  EXPECT_LT(distance(tiger.object().place(), place), 40);
}

TEST_F(Desert, TheLeaderStandsInHisStormAndOnlyARealVictoryCounts) {
  auto& leader = add<Gunman>("Npc_BanditLeader", {0, 4});
  runSeconds(20.5f);
  const Vec2 place = leader.object().place();
  EXPECT_NEAR(float(watch(4).size()), 80, 12);
  EXPECT_LT(distance(leader.object().place(), place), 0.1f);

  constexpr const char* kQuest = "FeederTask_00022_Save";
  // The death that does not count must come first: the quest value stays stored, and a 1 from the
  // other would spoil the check for 0.
  for (const bool counts : {false, true}) {
    auto& victim = add<Gunman>("Npc_BanditLeader", {0, 9});
    statsOf(victim).Reward_on = counts;
    statsOf(victim).Hp = 0;
    runFrames(3);
    EXPECT_EQ(plain().getInt(kQuest), counts);
  }
  const Ref<Object> late = spawn("Npc_BanditLeader", {0, 9});
  runFrames(2);
  // The quest is now at 1, so a leader who turns up late is removed within two frames.
  EXPECT_FALSE(late);
}

TEST_F(Desert, TheDrillHeedsItsClockOnlyBeforeTheQuest) {
  spawn("{Npc_all: {}}");  // its escort
  // The timer is running in both rounds, so the stage alone decides whether the drill stays.
  Game_EventTimer::Boss_BurstDrill_Timer = 100;
  for (const int stage : {0, 1}) {
    plain().setInt("FeederTask_00022_Save", stage);
    const Ref<Object> drill = spawn("Npc_Boss_BurstDrill", {0, 30});
    runFrames(3);
    EXPECT_EQ(bool(drill), stage == 1);
  }
}

}  // namespace
