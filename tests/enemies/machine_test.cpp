/*
 * Sets single machines against a dummy player and checks when they fire, what their blows carry
 * and how they steer. A test places a unit, often fixes one of its fields, and then lets time
 * pass, either collecting the blows of that span or just running frames. Each later span starts
 * where the previous one ended, so the order and length of the waits are part of what is checked.
 * Units that could disturb a later measurement are destroyed first.
 */
#include "combat/hit/Buff_EarthquakeUp.h"
#include "enemies/arena.h"
#include "enemies/machines/EnemyTanks.h"
#include "enemies/machines/Mines.h"
#include "support/testing.h"

namespace {

struct Machines : testing::Test, Arena {};

TEST_F(Machines, EachGunKeepsItsCadenceAndHits) {
  struct Case {
    const char* unit;
    float interval;
    int attack;
  };
  for (const Case& c : {Case{"Npc_tank_1", 5, 300},
                        {"Npc_tank_2", 4, 600},
                        {"Npc_tank_3", 4, 400},
                        {"Npc_tank_4", 3, 800},
                        {"Npc_tank_5", 7, 600}}) {
    SCOPED_TRACE(c.unit);
    const int health = player().Hp;
    auto& tank = add<Machine>(c.unit, {0, 6});
    // The window must hold two shots but not three. With an interval of 5 it lasts 12 seconds: a
    // third shot would come 10 seconds after the first, so it stays out as long as the first takes
    // more than 2 seconds to come.
    const auto shots = watch(2 * c.interval + 2);
    ASSERT_EQ(shots.size(), 2u);
    EXPECT_NEAR(shots[1].time - shots[0].time, c.interval, 0.05f);
    EXPECT_EQ(shots[0].attack, c.attack);
    // A stall of 5 marks the shell of the tank with the 7 second interval; the next check makes
    // sure no other case has it.
    const bool stalls = shots[0].stall == 5;
    EXPECT_EQ(stalls, c.interval == 7);
    EXPECT_TRUE(stalls || player().Hp < health) << "only the stalker may miss: it fires askew while it backs off";
    destroy(tank.object());
  }
}

TEST_F(Machines, TwoKindsThatShareAShellDoNotShareItsDebuffs) {
  // This variant of the fifth tank is given the fourth one's kind of shell. The set folds repeated
  // shots together, so a debuff leaking from one kind to the other would show up as an extra pair
  // such as 800 with 5.
  add("{extends: Npc_tank_5, Npc_tank_5: {gun: {shots: shell_enemy, interval: 1}}}", {0, 20});
  add("Npc_tank_4", {0, -6});
  std::set<std::pair<int, float>> shells;
  for (const Blow& shot : watch(10)) shells.emplace(shot.attack, shot.stall);
  EXPECT_EQ(shells, (std::set<std::pair<int, float>>{{600, 5}, {800, 0}}));
}

TEST_F(Machines, AConfusedTankShellsItsOwnSide) {
  Enemy &tank = add("Npc_tank_4", {0, 12}), &fellow = add("Npc_tank_10", {0, 18});
  fellow.Speed_temp = 0;
  // The list is filled by hand with both tanks, which gives the confused one its fellow to aim at.
  Game::Npc_all = {tank.object(), fellow.object()};
  statsOf(tank).Debuff_Confusion(60, false, true);
  runSeconds(8);
  EXPECT_LT(statsOf(fellow).Hp, statsOf(fellow).Hp_max);
  EXPECT_EQ(player().Hp, kHealth);
}

TEST_F(Machines, TheHeavyTankTriesThreeTimesBeforeItReloads) {
  auto& tank = add<Npc_tank_1>("Npc_tank_1", {0, 6});
  // The first shot uses up the single round. At a cadence of 5 seconds the tries at 5, 10 and 15
  // find nothing, and the shot at 20 is the next one.
  tank.rack.Bullet_temp = 1;
  const auto shots = watch(28);
  ASSERT_EQ(shots.size(), 2u);
  EXPECT_NEAR(shots[1].time - shots[0].time, 20, 0.1f);
  EXPECT_GE(tank.rack.Bullet_temp, 2);
}

TEST_F(Machines, SteeringBandsAndOneLateShot) {
  auto& tank = add<Machine>("Npc_tank_1", {0, 15});
  statsOf(tank).Debuff_Engine(60, false, true);
  // Each pair is a gap and the angle the hull should hold to the player below: straight on at
  // 10.5, 60 degrees off at 8, broadside at 5.5. The last pair shows that it straightens out
  // again.
  for (const auto& [gap, angle] : {std::pair{10.5f, 0}, {8.f, 60}, {5.5f, 90}, {15.f, 0}}) {
    movePlayer(tank.object().place() - Vec2{0, gap});
    EXPECT_TRUE(watch(1.1f).empty());
    EXPECT_NEAR(std::abs(angleBetween(180, tank.Rot_z)), angle, 1) << gap;
  }
  // At its usual 5 seconds between shots the tank could fit two into this span.
  EXPECT_EQ(watch(12).size(), 1u);
}

TEST_F(Machines, StuckAtAWallItPushesSixSecondsAndBacksOffForOne) {
  spawn("{tag: Scene, layer: 6, collider: {box: [40, 1]}}", {0, 12});
  auto& tank = add<Machine>("Npc_tank_1", {0, 14.5f});
  tank.object().angle(180);
  const int side = tank.Rot_temp;
  // The change of Rot_temp marks the moment from which the six seconds are counted; the loop gives
  // up after ten seconds.
  for (int frame = 0; frame < 600 && tank.Rot_temp == side; ++frame) runFrames(1);
  runSeconds(5.9f);
  EXPECT_FALSE(tank.reversal.Speed_RD);
  // Now 6.2 seconds have passed, so the tank is reversing; at 7.2 it must be driving forward
  // again.
  runSeconds(0.3f);
  EXPECT_LT(tank.Speed, 0);
  runSeconds(1);
  EXPECT_GT(tank.Speed, 0);
}

TEST_F(Machines, AJammedTurretHoldsTheLightTanksFire) {
  auto& tank = add<Machine>("Npc_tank_4", {0, 6});
  statsOf(tank).Debuff_Engine(60, false, true);
  statsOf(tank).Debuff_Auto(8, false, true);
  runFrames(2);
  // The turret is turned away by hand once the debuff holds it. A gun with a 3 second cadence
  // would otherwise fire within the six silent seconds; the jam of 8 ends inside the next four.
  tank.turret.Paotai_rot->angle(160);
  EXPECT_TRUE(watch(6).empty());
  EXPECT_FALSE(watch(4).empty());
}

TEST_F(Machines, CarriersAndScoutsKeepTheirDistance) {
  Enemy& gun = add("Npc_tank_3", {0, 12});
  runSeconds(20);
  EXPECT_NEAR(range(gun), 10.5f, 1.5f);
  destroy(gun.object());

  Enemy& scout = add("Npc_gemasixiao", {0, 10});
  watch(15);
  // That is about ten shots a second, measured after 15 seconds in which the scout settles at its
  // distance.
  EXPECT_NEAR(watch(5).size(), 50, 5);
  EXPECT_NEAR(range(scout), 4, 1.5f);
}

TEST_F(Machines, TheDrillGathersSpeedAndHitsByItsOwnRhythm) {
  auto& drill = add<Npc_tank_10>("Npc_tank_10", {0, 40});
  EXPECT_FALSE(drill.drill.shots->isActive());
  destroy(drill.object());

  // From 15 away it has room to pick up speed. The loop below ends at the first damage, so the
  // speed is read at the impact.
  auto& rammer = add<Npc_tank_10>("Npc_tank_10", {0, 15});
  while (player().Hp == kHealth && gameTime() < 20) runFrames(1);
  EXPECT_GT(rammer.Speed, 2.5f);
  runSeconds(1);
  EXPECT_LT(kHealth - player().Hp, 6 * 1000) << "arming it in every step must not make it hit in every step";
  EXPECT_TRUE(player().Debuff_Move_on && player().Debuff_Def_on);
}

TEST_F(Machines, OnlyTheGroundedPartyArmsAMine) {
  const Ref<Object> mine = spawn("Npc_dilei", {20, 0});
  // The ant stands on the mine for half a second before it is removed. Neither it nor the flying
  // player may arm the mine.
  destroy(add("Npc_ant_1", {20, 0}).object(), 0.5f);
  player().IsInSky = true;
  movePlayer({20, 0});
  runSeconds(1);
  EXPECT_FALSE(mine->get<Npc_dilei>().on);

  player().IsInSky = false;
  const int health = player().Hp;
  const auto blasts = watch(2);
  ASSERT_FALSE(blasts.empty());
  EXPECT_NEAR(blasts.back().time, 1.5f, 0.1f);
  EXPECT_EQ(blasts.back().attack, 1200);
  EXPECT_LT(player().Hp, health);
  EXPECT_FALSE(mine);
}

TEST_F(Machines, ABubbleShotDownBurstsOverBothSides) {
  Enemy& tank = add("Npc_tank_10", {0, 3});
  auto& bubble = add<Npc_BubbleBomb>("Npc_BubbleBomb", {0, 1.5f});
  statsOf(bubble).Hp = 0;
  // The burst is delayed: nothing for 0.45 seconds, then one blow before 0.75. The bubble hangs
  // halfway between tank and player, so both are in reach.
  EXPECT_TRUE(watch(0.45f).empty());
  EXPECT_EQ(watch(0.3f).size(), 1u);
  EXPECT_LT(statsOf(tank).Hp, statsOf(tank).Hp_max);
  EXPECT_TRUE(player().Debuff_Engine_on && player().Debuff_Move_on);
}

}  // namespace
