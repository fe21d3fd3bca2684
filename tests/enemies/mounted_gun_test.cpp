/*
 * Checks a turret that turns, aims and fires by itself from a carrier built out of text. Each test
 * mounts it at a chosen angle below the dummy, lets it run and reads back its shots, its angle or
 * the state of its gun. Angles are compared in world terms through one helper, and the turret's
 * settings are either written into the text or changed while it runs.
 */
#include "combat/shots/Bullet_Laser.h"
#include "enemies/arena.h"
#include "support/testing.h"
#include "units/Npc_autoFire.h"

namespace {

struct MountedGun : testing::Test, Arena {
  // On a mount six units below the dummy, and turned so far away from him.
  static Npc_autoFire& mount(float angle, const std::string& fields) {
    // The gun has two muzzles, 0.2 to either side, and the caller's fields are pasted into the
    // turret's own block. The muzzle names must match the paths used in those fields.
    Object& carrier =
        spawn("{children: {Gun: {children: {Left: {place: [-0.2, 1]}, Right: {place: [0.2, 1]}}, Npc_autoFire: {" +
                  fields + "}}}}",
              {0, -6}, angle);
    runFrames(1);
    return carrier.at("Gun").get<Npc_autoFire>();
  }
  static float off(const Npc_autoFire& turret, float angle) {
    // The remainder folds the difference into -180 to 180, so 359 and 1 count as two degrees
    // apart, not 358.
    return std::abs(std::remainder(turret.object().angle() - angle, 360.f));
  }

  // The text ends in a comma because callers append further fields. Both muzzles are listed, so
  // one salvo makes two shots.
  const std::string cannon = "gun: {shots: shell_enemy, Hitdian: [./Gun/Left, ./Gun/Right]}, See_Num: 10, ";
};

TEST_F(MountedGun, TurnsToItsTargetFiresFromEveryMuzzleAndTakesNewNumbersAtOnce) {
  // Turning 120 degrees at 50 a second takes at most 2.4 seconds. With 3 seconds of reloading
  // after it, the first salvo falls between 4.5 and 6.
  Npc_autoFire& turret = mount(120, cannon + "Rot_Speed: 50");
  EXPECT_TRUE(watch(4.5f).empty()) << "two seconds of turning do not count toward the three of reloading";
  ASSERT_EQ(watch(1.5f).size(), 2u);
  EXPECT_LT(player().Hp, kHealth);

  turret.Input(1, 0, 700, false, false, 1, 15, 12, true);
  const auto shots = watch(2);
  ASSERT_EQ(shots.size(), 4u);
  EXPECT_EQ(shots[0].attack, 700);

  movePlayer({0, 5});
  // The short wait swallows a salvo that was already under way, so it does not count against the
  // silence that follows.
  watch(0.1f);
  EXPECT_TRUE(watch(3).empty());
  EXPECT_LT(off(turret, 120), 0.01f) << "out of range, it goes back to where it stood";
}

TEST_F(MountedGun, KeepsToItsArc) {
  const Npc_autoFire& turret = mount(70, cannon + "Fire_CD: 1, Start_Up_obj: .");
  EXPECT_TRUE(watch(5).empty());
  EXPECT_LT(off(turret, 70), 0.01f);
  // The target lies 70 degrees from the reference at first and 50 after this, so the edge of the
  // arc is somewhere between.
  turret.Start_Up_obj->angle(50);
  EXPECT_FALSE(watch(2).empty());
}

TEST_F(MountedGun, StoppedItFreezesUnlessItSweeps) {
  Npc_autoFire &plain = mount(90, cannon + "Fire_CD: 1"), &sweeping = mount(0, cannon + "Look_on: true, Stop: true");
  runSeconds(0.5f);
  // Half a second into its turn the turret is stopped midway, which is the angle it must keep for
  // the whole run.
  plain.Stop = true;
  const float frozen = plain.object().angle();
  bool left = false, right = false;
  for (int second = 0; second < 26; ++second) {
    EXPECT_TRUE(watch(1).empty());
    // The angle is sampled once a second, and in 26 seconds the sweep must be met at both ends, 30
    // degrees to either side. Neither turret may fire meanwhile.
    left |= off(sweeping, 30) < 0.01f;
    right |= off(sweeping, -30) < 0.01f;
  }
  EXPECT_TRUE(left && right);
  EXPECT_EQ(plain.object().angle(), frozen);
}

TEST_F(MountedGun, OneShotAtAFlyerMakesAllLaterOnesPierce) {
  const Npc_autoFire& turret = mount(0, cannon + "Fire_CD: 1, Bullet_toSky: true");
  runSeconds(2);
  EXPECT_FALSE(turret.gun.Penetrate);
  player().IsInSky = true;
  runSeconds(1.1f);
  EXPECT_TRUE(turret.gun.ToSky);
  player().IsInSky = false;
  runSeconds(1.1f);
  // Landing clears ToSky, but Penetrate remains set from the shot at the flyer.
  EXPECT_TRUE(turret.gun.Penetrate && !turret.gun.ToSky);
}

TEST_F(MountedGun, ItsBeamStaysAtTheMuzzle) {
  const Npc_autoFire& turret = mount(0, "gun: {shots: laser, IsFixed: true, Hitdian: ./Gun/Left}, See_Num: 10");
  runSeconds(4);
  movePlayer({6, -6});
  runSeconds(2);
  // The beam is searched for below the turret: as part of its hierarchy it turns along when the
  // target moves a quarter circle to the side.
  const auto* beam = turret.object().findBelow<Bullet_Laser>();
  ASSERT_TRUE(beam);
  EXPECT_LT(off(turret, beam->object().angle()), 0.01f);
  EXPECT_LT(player().Hp, kHealth);
}

}  // namespace
