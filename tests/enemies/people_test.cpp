/*
 * Checks the footwork rule that people share and then several fighters on foot, an anti-aircraft
 * vehicle and a falling mecha in the arena. The footwork test calls the rule directly with
 * distances and needs no arena. The others place a unit near the dummy, skip its approach and
 * measure its blows, position or flags over fixed spans. Very short spans are used where a flag
 * must be read right next to the blow it belongs to.
 */
#include <algorithm>

#include "enemies/arena.h"
#include "enemies/machines/Machine.h"
#include "enemies/machines/Npc_GroundMecha.h"
#include "support/testing.h"

namespace {

struct People : testing::Test, Arena {};

TEST(Footwork, EachBandHasItsAngleAndItsWayOfMoving) {
  struct Case {
    float distance, angle;
    bool backsOff;
  };
  // A sight of 14 makes the bands 14, 7, 4 and 3.
  for (const Case c :
       {Case{14.1f, 0, false}, {14, 30, false}, {7, 60, true}, {4.5f, 60, true}, {4, 100, true}, {3, 0, true}}) {
    SCOPED_TRACE(c.distance);
    Footwork footwork;
    // A distance equal to a limit belongs to the nearer band: 14 gives 30 degrees and 14.1 gives
    // 0, 4 gives 100 and 4.5 gives 60.
    EXPECT_EQ(footwork.keepDistance(c.distance, 14), c.angle);
    EXPECT_EQ(footwork.walks(), c.distance > 14);
    // Backing off is decided in a call made while Move is set, hence the second call with the same
    // distance.
    footwork.Move = true;
    footwork.keepDistance(c.distance, 14);
    EXPECT_EQ(footwork.RD_on, c.backsOff);
  }

  Footwork close;
  // The limits and angles can be replaced. Distance 0 falls into the innermost band with 40
  // degrees, and 5 lies beyond the outermost limit of 4, so there is no angle and no firing.
  close.bands = {4, 3, 2};
  close.angles = {30, 60, 40};
  EXPECT_EQ(close.keepDistance(0, 12), 40);
  EXPECT_EQ(close.keepDistance(5, 12), 0);
  EXPECT_FALSE(close.Firing);
}

TEST_F(People, ABanditStandsToShootForOneSecondInThree) {
  auto& bandit = add<Gunman>("Npc_Bandit", {0, 8});
  watch(5);
  int shots = 0;
  // Nine seconds hold three cycles of three seconds, so 15 shots are five in each second of
  // standing. The slices are short so that the footwork is read close to the shot.
  for (int frame = 0; frame < 9 * 60; ++frame) {
    for (const Blow& shot : watch(0.02f)) {
      ++shots;
      EXPECT_EQ(shot.attack, 180);
      EXPECT_FALSE(bandit.footwork.isAboutToShoot());
    }
  }
  EXPECT_NEAR(shots, 15, 1);
}

TEST_F(People, OneWhoComesAngryStaysSoAndOnlyTheUnleashedLeaveTheirLeash) {
  auto& angry = add<Gunman>("{extends: Npc_Bandit, Npc_Bandit: {BeHit_InOut: true}}", {0, 25});
  runSeconds(8);
  EXPECT_TRUE(angry.BeHit_InOut && angry.Seeing);

  // A limit of zero leaves no room to stray from the start. The two soldiers differ only in
  // keepFightUnleashes, so that field decides who keeps seeing his enemy.
  Game::Npc_toStartMax = 0;
  for (const bool unleashed : {false, true}) {
    auto& soldier = add<Gunman>("Npc_Bandit", {0, -25});
    soldier.heedsKeepFight = statsOf(soldier).IsKeepFight = true;
    soldier.keepFightUnleashes = unleashed;
    runSeconds(5);
    EXPECT_EQ(soldier.Seeing, unleashed);
  }
}

TEST_F(People, ARogueStrikesNoFasterThanHisArmAndNotWhileHeFlinches) {
  player().IsMechanics = false;  // a tank would crush him
  auto& rogue = add("Npc_Rogue1", {0, 1.5f});
  watch(3);
  // Ten strikes in three seconds are one every 0.3 seconds.
  EXPECT_NEAR(double(watch(3).size()), 10, 1);
  for (int hit = 0; hit < 10; ++hit) {
    // Each round starts a flinch, checks that no blow falls in the next 0.17 seconds and leaves
    // 0.25 for him to strike again.
    statsOf(rogue).BeHit_On = true;
    watch(0.02f);
    EXPECT_TRUE(watch(0.17f).empty());
    watch(0.25f);
  }
}

TEST_F(People, TheAntiAircraftVehicleEmptiesItsRackStandingAndFillsItDriving) {
  auto& truck = add<Machine>("Npc_AntiAircraftVehicle", {0, 25});
  truck.object().angle(180);
  // A loaded missile is an active child of the rack, so counting those gives the rounds left.
  const auto loaded = [&] { return std::ranges::count_if(truck.object().at("Rack").children(), &Object::ownActive); };
  player().IsInSky = true;
  runSeconds(3.1f);
  const Vec2 stand = truck.object().place();
  const auto missiles = watch(4.5f);
  ASSERT_EQ(missiles.size(), 4u);
  EXPECT_EQ(missiles[0].attack, 2000);
  EXPECT_TRUE(truck.gun.ToSky);
  EXPECT_EQ(loaded(), 0);
  // The exact comparison is meant: the truck may not move at all while it fires.
  EXPECT_EQ(truck.object().place(), stand);

  runSeconds(7);
  EXPECT_EQ(loaded(), 2);
  EXPECT_GT(distance(truck.object().place(), stand), 3);
  runSeconds(9);
  EXPECT_TRUE(truck.Firing);
}

TEST_F(People, TheMechaLandsOnItsLockOrWithoutOne) {
  auto &locked = add<Npc_GroundMecha>("Npc_GroundMecha", {0, 10}),
       &lost = add<Npc_GroundMecha>("Npc_GroundMecha", {20, 0});
  locked.LockTag_obj = Game::Player_obj;
  runSeconds(1.8f);
  // The locked mecha comes down between 1.8 and 2.1 seconds, the one without a target between 2.1
  // and 3.1. Until then the collider is a trigger, which blocks nobody.
  EXPECT_FALSE(locked.IsDown_on);
  EXPECT_TRUE(locked.object().get<Collider>().trigger());
  runSeconds(0.3f);
  EXPECT_TRUE(locked.IsDown_on);
  EXPECT_NEAR(range(locked), 1.25f, 0.2f) << "beside him, not on him";
  EXPECT_FALSE(lost.IsDown_on);
  runSeconds(1);
  EXPECT_TRUE(lost.IsDown_on);
  EXPECT_FALSE(lost.object().get<Collider>().trigger());
}

TEST_F(People, TheMechaBreaksArmourOverheatsAndPaysNothing) {
  auto& mecha = add<Npc_GroundMecha>("Npc_GroundMecha", {0, 6});
  // The mecha fires until it overheats, for which it has at most about 70 seconds if a slice is
  // one frame. It must then be silent for 4.9 seconds and fire again within the next four.
  for (int frame = 0; frame < 70 * 60 && !mecha.heat.Hot_on; ++frame) watch(0.02f);
  ASSERT_TRUE(mecha.heat.Hot_on);
  EXPECT_TRUE(player().Debuff_Def_on);
  EXPECT_TRUE(watch(4.9f).empty());
  EXPECT_FALSE(watch(4).empty());

  statsOf(mecha).Hp = 0;
  runFrames(2);
  EXPECT_TRUE(mecha.Dead);
  EXPECT_EQ(plain().getInt("Kill_"), 0);
}

}  // namespace
