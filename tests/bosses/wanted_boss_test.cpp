/*
 * Checks how wanted bosses hunt, fall and stay away afterwards, and how a boss of the story
 * differs from them. The tests spawn a boss in the arena, change its stats or the global game
 * state, and let frames run before they look at the result. Times are measured by running frames
 * until a condition holds, so each measurement starts where the one before ended. A fall is
 * brought about by setting Hp to zero, and its traces are read from the event timers, the stored
 * keys and the bag.
 */
#include <algorithm>

#include "bosses/wanted/Npc_Boss_StarAnt.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "items/Game_Items.h"
#include "support/testing.h"

namespace {

struct Bosses : testing::Test, Arena {
  static Npc_Boss_StarAnt& starAnt(Vec2 place) { return add<Npc_Boss_StarAnt>("Npc_Boss_StarAnt", place); }

  // Tests the condition before each frame, so one that holds already gives 0. The limit of 3600
  // frames is 60 seconds. When it is reached the expectation fails, but 60 is still returned and
  // the test goes on.
  template <class Condition>
  static float secondsUntil(Condition holds) {
    int frames = 0;
    for (; !holds() && frames < 3600; ++frames) runFrames(1);
    EXPECT_LT(frames, 3600) << "it never came to pass";
    return float(frames) / 60;
  }
};

TEST_F(Bosses, TheStarAntCirclesWindsUpAndDashesFasterInRage) {
  auto& ant = starAnt({0, 8});
  const auto aiming = [&] { return ant.Skill1_on; };
  const auto dashing = [&] { return ant.Hit_box.shots->isActive(); };
  secondsUntil(aiming);
  EXPECT_EQ(player().Hp, kHealth);
  EXPECT_NEAR(secondsUntil(dashing), 3, 0.05f);
  EXPECT_NEAR(secondsUntil([&] { return !dashing(); }), 1, 0.05f);
  EXPECT_LT(player().Hp, kHealth - 1000);
  EXPECT_NEAR(secondsUntil(aiming), 4, 0.05f);

  Game::InNight_on = true;
  statsOf(ant).Hp = 100;
  secondsUntil(dashing);
  ASSERT_EQ(ant.Rage_power, 4);
  // With a Rage_power of 4 the times are a quarter of the calm ones. This one is measured from the
  // start of the dash, so the dash and the pause of 1 + 4 seconds become 5 / 4 = 1.25, and the
  // wind-up of 3 becomes 0.75.
  EXPECT_NEAR(secondsUntil(aiming), 1.25f, 0.05f);
  EXPECT_NEAR(secondsUntil(dashing), 0.75f, 0.05f);

  Game::Dead = true;
  runFrames(1);
  EXPECT_FALSE(dashing());
}

TEST_F(Bosses, WhoeverDrivesOffDuringTheWindUpEscapesTheDash) {
  auto& ant = starAnt({0, 8});
  secondsUntil([&] { return ant.Skill1_on; });
  const Vec2 away = (Game::Player_Pos - ant.object().place()) / range(ant);
  secondsUntil([&] {
    // The condition moves him each time it is tested, once per frame: 0.8 / 60 a frame is 0.8 a
    // second, or about 2.4 units during the three seconds of the wind-up.
    movePlayer(Game::Player_Pos + away * (0.8f / 60));
    return !ant.Skill1_on;
  });
  runSeconds(1);
  EXPECT_EQ(player().Hp, kHealth);
}

TEST_F(Bosses, AHitWakesItAtOnceAndItNeverGivesUpInsideItsLeash) {
  Game::Boss_toStartMax = 10000;
  auto& ant = starAnt({0, 35});
  runSeconds(3.5f);
  statsOf(ant).BeHit_On = true;
  runFrames(1);
  EXPECT_TRUE(ant.Seeing && Game::IsApcSkill_on);

  movePlayer({0, -55});
  runSeconds(20);
  EXPECT_TRUE(ant.Seeing);
  Game::Boss_toStartMax = 5;
  runSeconds(2);
  EXPECT_FALSE(ant.Seeing);
}

TEST_F(Bosses, ACopyWithoutRewardsIgnoresTheTimerAndLeavesNoTrace) {
  Game_EventTimer::Boss_StarAnt_Timer = 5;
  plain().setInt("Task_Main_ID", 4);
  const Ref<Object> barred = spawn("Npc_Boss_StarAnt", {0, -8}), called = spawn("Npc_Boss_StarAnt", {0, 8});
  // No frame has run since the two spawns, so the switch is set before either ant starts. Apart
  // from their places it is the only difference between them.
  called->get<RoleAttributes>().Reward_on = false;
  runSeconds(2);
  EXPECT_FALSE(barred);
  EXPECT_TRUE(Game::Boss_on);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);

  called->get<RoleAttributes>().Hp = 0;
  runFrames(1);
  EXPECT_TRUE(called->get<Enemy>().Dead);
  EXPECT_EQ(plain().getInt("Task_Main_ID"), 4);
  EXPECT_FALSE(plain().has("Boss_StarAnt_Kill") || plain().has("Boss_StarAnt_Timer"));
}

TEST_F(Bosses, AGiantMayHeedNoRewardSwitch) {
  openBag();
  const std::string giant = R"(
    extends: wanted_giant
    WantedBoss: {Kill: Boss_Ufo, alwaysStaysAway: true, alwaysPays: true, away: {seconds: 10800}, prize: [Cpu, 4]}
    RoleAttributes: {Hp_max: 100, Reward_on: false})";
  statsOf(add(giant, {0, 60})).Hp = 0;
  runFrames(1);
  EXPECT_EQ(Game_EventTimer::Boss_Ufo_Timer, 10800);
  EXPECT_EQ(plain().getInt("Kill_Boss_Ufo"), 1);

  const Ref<Object> next = spawn(giant, {9, 60});
  runFrames(2);
  EXPECT_FALSE(next);
}

TEST_F(Bosses, OnlyTheFirstKillIsSureToLeaveThePart) {
  openBag();
  std::vector<int> parts;
  for (int kill = 0; kill < 12; ++kill) {
    // The kill before has set this to 3600, and a running timer would bar the next ant.
    Game_EventTimer::Boss_StarAnt_Timer = 0;
    const int materials = Game_Items::GetNum("Items_fupaoNeed");
    statsOf(starAnt({float(kill) * 5, 60})).Hp = 0;
    runFrames(1);
    // Records 1 when the kill added no material, which the test takes as a sign of the part.
    parts.push_back(Game_Items::GetNum("Items_fupaoNeed") == materials);
    EXPECT_EQ(Game_EventTimer::Boss_StarAnt_Timer, 3600);
  }
  EXPECT_EQ(parts.front(), 1);
  EXPECT_LE(std::ranges::count(parts, 1), 4);
}

TEST_F(Bosses, ABossOfTheStoryStaysAsSceneryAndWritesNoTimer) {
  const Ref<Boss> boss = add<Boss>(
      "{extends: boss, Boss: {Kill: Boss_Mouse, See_Num: 16, removal: never}, RoleAttributes: {Hp_max: 100}}", {0, 8});
  secondsUntil([] { return Game::Boss_on; });
  Game::ActionStop = false;
  statsOf(*boss).Hp = 0;
  runFrames(1);
  EXPECT_TRUE(Game::BulletTime_on);
  runSeconds(30);
  ASSERT_TRUE(boss);
  EXPECT_TRUE(isSceneTag(boss->object().tag()));
  EXPECT_EQ(plain().getInt("Kill_Boss_Mouse"), 1);
  EXPECT_EQ(Game_EventTimer::Boss_Mouse_Timer, 0);
  EXPECT_FALSE(plain().has("Boss_Mouse_Timer") || plain().has("Boss_Mouse_Kill"));
}

TEST_F(Bosses, PhasesTurnWhileNobodyIsThereAndTheBurstWaits) {
  auto& boss = add<WantedBoss>(R"(
    extends: wanted_boss
    WantedBoss:
      {Kill: Boss_Test, See_Num: 16, leash: none,
       phases: {FY_box_fire: ./Fire, FY_box: ./Cover, Baoqi_obj: explosion_small,
                Behit_di: ./Legs, Behit_top: ./Top}}
    RoleAttributes: {Hp_max: 100}
    children: {Fire: {}, Cover: {}, Legs: {states: {Wait_di: {}}}, Top: {states: {Wait_top: {}}}})",
                               {0, 30});
  EXPECT_EQ(boss.object().angle(), 0);
  const WantedBoss::Phases& phases = *boss.phases;
  EXPECT_NEAR(secondsUntil([&] { return phases.Waitting_state; }), 4, 2.1f);
  EXPECT_NEAR(secondsUntil([&] { return phases.FYing_state; }), 5, 2.1f);
  EXPECT_FALSE(phases.Skill_state);
  EXPECT_NEAR(secondsUntil([&] { return phases.Firing_state; }), 5, 2.1f);
  runSeconds(1);
  EXPECT_TRUE(phases.Skill_state);

  // This is ten units from the boss and so within its See_Num of 16. The burst that was held back
  // while he was away must now be over within five seconds.
  movePlayer({0, 20});
  EXPECT_LT(secondsUntil([&] { return !phases.Skill_state; }), 5);
  EXPECT_EQ(phases.FY_box_fire->isActive(), phases.Firing_state);
  EXPECT_EQ(phases.FY_box->isActive(), phases.FYing_state);
}

TEST_F(Bosses, ADrivenBossBacksOffAWallOnItsWayHomeUnlessItComesFree) {
  for (const bool comesFree : {false, true}) {
    auto& truck = add<WantedBoss>(R"(
      extends: wanted_boss
      collider#2: {circle: 0.5}
      WantedBoss: {Kill: Boss_Test, reversal: {when: whileTouching, speed: 1.2, seconds: 2}}
      RoleAttributes: {Hp_max: 100, IsMechanics: true})",
                                  {0, 50});
    // Moved only after it was added at (0, 50), so its home stays there and the wall at 53 lies
    // between.
    truck.object().pose({0, 55}, 180);
    Object& wall = spawn("{tag: Scene, layer: 6, collider: {box: [40, 1]}}", {0, 53});
    const int side = truck.Rot_temp;
    secondsUntil([&] { return truck.Rot_temp != side; });
    runSeconds(2.5f);
    if (comesFree) wall.place({0, 90});
    runSeconds(0.7f);
    EXPECT_EQ(truck.reversal.Speed_RD, !comesFree);
    if (!comesFree) {
      EXPECT_FLOAT_EQ(truck.Speed, -1.2f);
      EXPECT_NEAR(angleBetween(180, truck.Rot_z), truck.Rot_temp == 0 ? 30 : -30, 3);
      // Since Rot_temp changed, 2.5 + 0.7 = 3.2 seconds have passed. With 1.8 of the 2 seconds of
      // backing left, it began about 0.2 ago, some three seconds after that change.
      EXPECT_NEAR(secondsUntil([&] { return !truck.reversal.Speed_RD; }), 1.8f, 0.1f);
    }
    destroy(truck.object());
    destroy(wall);
  }
}

}  // namespace
