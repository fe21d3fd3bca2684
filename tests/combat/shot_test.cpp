/*
 * Fires real shells, missiles and blasts at dummies and checks whom they hit, what stops them and
 * what they leave behind. The helpers of the range arm a carrier with an attack of 100 and no
 * critical hits, so a hit on an undefended body costs about 100 and the number of hits can be read
 * from the health lost. Collisions happen as frames run, so each test places its units first, then
 * fires, then lets time pass. Tests with several scenes set them far apart so that they do not
 * mix.
 */
#include "combat/fields/Bullet_MissileDetector.h"
#include "combat/range.h"
#include "combat/shots/Bullet_Intercept.h"
#include "core/view/ShakeCamera.h"
#include "engine/draw/line.h"
#include "support/allocations.h"
#include "support/testing.h"

namespace {

struct Shot : testing::Test, Range {};

TEST_F(Shot, ADuelStaysWithinTheSpread) {
  // The sets below must match exactly, so the sequence of random numbers has to be the same on
  // each run.
  seedRandom(7);
  RoleAttributes &ours = unit("Player"), &theirs = unit("Npc", {6, 0}, {.defence = 100});
  std::set<int> taken, dealt;
  for (int round = 0; round < 150; ++round) {
    const int ourHealth = ours.Hp, theirHealth = theirs.Hp;
    // The shells fly 0.6 apart, because shells of opposite sides that meet wear each other down.
    shell(Side::Apc, {0, 0.3f}, kEast, ours.object());
    shell(Side::Npc, {6, -0.3f}, kWest, theirs.object());
    runSeconds(0.5f);
    taken.insert(ourHealth - ours.Hp);
    dealt.insert(theirHealth - theirs.Hp);
  }
  EXPECT_EQ(taken, (std::set{95, 96, 97, 98, 99, 100, 101, 102, 103, 104}));
  // A defence of 100 halves the blow: 95 / 2 gives 47 and 104 / 2 gives 52.
  EXPECT_EQ(dealt, (std::set{47, 48, 49, 50, 51, 52}));
  EXPECT_EQ(Game::Dps_atk[0], lost(theirs));
  EXPECT_EQ(count("shell"), 0);
}

TEST_F(Shot, EachSideHurtsItsFoesOnceAndHealsItsFriends) {
  RoleAttributes* units[] = {&unit("Player", {-1, 0}), &unit("Apc", {0, 1}), &unit("Npc", {1, 0})};
  const struct {
    std::string side;
    // The order is that of the units above: Player, Apc, Npc.
    std::array<int, 3> hurt, healed;
  } cases[] = {
      {"Apc", {0, 0, 1}, {1, 1, 0}}, {"Player", {0, 0, 1}, {0, 0, 0}}, {"Npc", {1, 1, 0}, {0, 0, 1}},
      {"All", {1, 1, 1}, {1, 1, 1}}, {"", {0, 0, 0}, {0, 0, 0}},
  };
  for (const auto& c : cases) {
    for (const bool heals : {false, true}) {
      // Starting below the maximum of 100,000 leaves room for the healing to show.
      for (RoleAttributes* target : units) target->Hp = 90'000;
      // A value above 0 turns the blast into healing. 10 gives about 100 health, as much as the
      // blow would take.
      armed("blast_medium", c.side, {}).get<Hit_Obj>().InputBuff_HpUp(heals ? 10 : 0);
      runSeconds(0.3f);
      for (int i = 0; i < 3; ++i)
        EXPECT_NEAR(units[i]->Hp - 90'000, 100 * (heals ? c.healed[i] : -c.hurt[i]), 5) << c.side << heals << i;
    }
  }
}

TEST_F(Shot, AGroundShellCannotHitAFlyerExceptIndoors) {
  RoleAttributes &tank = unit("Player"), &flyer = unit("Npc", {4, 0}, {.flies = true});
  shell(Side::Apc, {}, kEast, tank.object());
  EXPECT_TRUE(within(1, [] { return texts("无法击中") == 1; }));
  // Long enough for the text to fade, so that the count at the end starts from none.
  runSeconds(2.5f);
  EXPECT_EQ(lost(flyer), 0);

  Game::InSide_on = true;
  shell(Side::Apc, {}, kEast, tank.object());
  EXPECT_TRUE(within(1, [&] { return lost(flyer) > 0; }));
  EXPECT_EQ(texts("无法击中"), 0);
}

TEST_F(Shot, ASkyShellPassesOverWallsAndWalkers) {
  // The walker and the wall both stand before the flyer, so a hit on the flyer proves that both
  // were passed.
  RoleAttributes &walker = unit("Npc", {2, 0}), &flyer = unit("Npc", {6, 0}, {.flies = true});
  wall({4, 0});
  shell(Side::Apc, {}, kEast, {}, 1, true);
  runSeconds(1);
  EXPECT_EQ(lost(walker), 0);
  EXPECT_NEAR(lost(flyer), 100, 5);
}

TEST_F(Shot, WallsCompanionsAndStrangersStopAShell) {
  wall({3, 0});
  RoleAttributes& covered = unit("Npc", {3.8f, 0});
  // At 150 the shell moves 2.5 in a frame, five times the thickness of the wall. It must still be
  // stopped, though the target stands just 0.8 behind the wall's middle.
  shell(Side::Apc, {}).Speed = 150;

  RoleAttributes &companion = unit("Apc", {2, 10}), &behindFriend = unit("Npc", {5, 10});
  shell(Side::Apc, {0, 10});

  RoleAttributes &stranger = unit("Npc", {2, 20}), &wanted = unit("Npc", {5, 20});
  // A shell meant for one body is stopped by another in its way, but hurts neither.
  shell(Side::Apc, {0, 20}).object().get<Hit_Obj>().Tag_Obj = wanted.object();
  runSeconds(1);
  for (const RoleAttributes* spared : {&covered, &companion, &behindFriend, &stranger, &wanted})
    EXPECT_EQ(lost(*spared), 0) << spared->object().place().y;
  // The companion registers the hit although it costs no health.
  EXPECT_TRUE(companion.BeHit_On);
}

TEST_F(Shot, APiercingShellExplodesOnceAndFliesOn) {
  RoleAttributes &first = unit("Npc", {2, 0}), &second = unit("Npc", {5, 0});
  Bullet_Fly& piercing = shell(Side::Apc, {});
  // The shell now ends at its full range instead of at its first hit. It hurts both targets for
  // 100, but its explosion and its four fragments appear once.
  piercing.Destroy_ByIsRangeMax = true;
  piercing.Bullet_obj = templateFromYaml("{}", "fragment");
  piercing.OtherBullet_Value = 4;
  piercing.OtherBullet_Range = 1;
  runSeconds(1);
  EXPECT_NEAR(lost(first) + lost(second), 200, 10);
  EXPECT_EQ(count("explosion_small"), 1);
  EXPECT_EQ(count("fragment"), 4);
  EXPECT_EQ(count("shell"), 0);
}

TEST_F(Shot, TheStrongerOfTwoShellsFliesOn) {
  const Ref<Bullet_Fly> strong = shell(Side::Apc, {}, kEast, {}, 10), weak = shell(Side::Npc, {4, 0}, kWest, {}, 3);
  runSeconds(0.4f);
  // Each loses the strength of the other: 10 - 3 = 7 remain, and the shell of 3 is gone.
  EXPECT_EQ(strong->Bullet_Hp, 7);
  EXPECT_FALSE(weak);
}

TEST_F(Shot, AnAreaHitsAgainAndDeliversItsDebuffs) {
  RoleAttributes& rooted = unit("Npc");
  // A static body cannot be pushed out of the pool between hits.
  rooted.object().get<Body>().kind = Body::Kind::Static;
  Hit_Obj& carrier = armed("acid_pool", Side::Apc, {}).get<Hit_Obj>();
  carrier.InputDeBuff_Ice(7, 3, "-");
  runSeconds(1.2f);
  EXPECT_NEAR(lost(rooted), 300, 15);
  // Three hits in 1.2 seconds bring 3 each, so the debuff adds up instead of starting again.
  EXPECT_EQ(rooted.Debuff_Freeze_Value, 9);
  // No shooter was given, so the carrier goes by its own name.
  EXPECT_EQ(carrier.UserName, "acid_pool");
}

TEST_F(Shot, ATorpedoHitsTheSubmergedAndGoesOffOnDryGround) {
  spawn("{tag: Water, collider: {box: [10, 10], trigger: true}}");
  RoleAttributes& diver = unit("Npc", {3, 0});
  diver.PosOnlyInWater = diver.IsHide = true;
  shell(Side::Apc, {});
  runSeconds(0.5f);
  // The shell passes over the hidden diver, whom the torpedo then hits from the same place.
  EXPECT_EQ(lost(diver), 0);
  armed("torpedo", Side::Apc, {});
  runSeconds(0.5f);
  EXPECT_GT(lost(diver), 0);

  // At y = 20 there is no water, so the torpedo is gone soon after its launch.
  const Ref<Object> stranded = armed("torpedo", Side::Apc, {0, 20});
  runSeconds(0.6f);
  EXPECT_FALSE(stranded);
}

TEST_F(Shot, HeavyShellsShakeTheViewAndWakeThePlayersReactions) {
  unit("Player", {8, 0});
  Game::IsReactionTime_on = true;
  Object& heavy = shell(Side::Npc, {}, kEast, {}, 20).object();
  heavy.get<Hit_Obj>().Atk_Value = 1001;
  heavy.localScale({1.5f, 1.5f});
  ASSERT_TRUE(within(1, [] { return Game::IsReactionTiming; }));
  // The reaction starts with the shell still about 4.7 short of the player, so there is time left
  // to act.
  EXPECT_NEAR(heavy.place().x, 3.3f, 0.3f);
  // The warning line is as wide as the shell's scaled collider, multiplied by the scale of 1.5
  // once more.
  EXPECT_NEAR(heavy.at("Line_SetTag_obj").get<Line>().width, 1.5f * heavy.get<Collider>().bounds().width, 0.001f);
  // The view must be still at this moment and shake only later in the flight.
  EXPECT_FALSE(ShakeCamera::Zhendong);
  EXPECT_TRUE(within(1, [] { return ShakeCamera::Zhendong; }));
}

TEST_F(Shot, AMissileFollowsItsTargetAndWithoutOneKeepsItsHeading) {
  RoleAttributes& runner = unit("Npc", {6, 0});
  runner.object().get<Body>().velocity = {0, -4};
  missile(Side::Apc, {}, runner.object());
  const Ref<Object> stray = missile(Side::Apc, {20, 5}, nullptr).object();
  runSeconds(3);
  EXPECT_NEAR(lost(runner), 100, 5);
  // Compared exactly: without a target the missile must not drift sideways at all.
  EXPECT_EQ(stray->place().x, 20);
  EXPECT_GT(stray->place().y, 25);
}

TEST_F(Shot, AMissileGoesOffAtTheLastKnownPoint) {
  RoleAttributes& vanishing = unit("Npc", {7, 3});
  Bullet_Track& flight = missile(Side::Apc, {}, vanishing.object());
  flight.Speed = 25;
  // The missile has to see its target before the target disappears, or it would know no last
  // point.
  runFrames(2);
  vanishing.object().activate(false);
  ASSERT_TRUE(within(1, [&] { return flight.Hit_on; }));
  // At a speed of 25 it moves about 0.4 in a frame, so it cannot just stop at the first frame near
  // the point; it has to end on it.
  EXPECT_LE(distance(flight.object().place(), {7, 3}), 0.1f);
}

TEST_F(Shot, ASkyMissileStrikesWalkersAndPeppersFlyers) {
  RoleAttributes &walker = unit("Npc", {8, 0}), &flyer = unit("Npc", {8, 20}, {.flies = true});
  wall({3, 0});
  missile(Side::Apc, {}, walker.object(), {}, true);
  missile(Side::Apc, {0, 20}, flyer.object(), {}, true).object().get<Hit_Obj>().Atk_Value = 3000;
  runSeconds(3);
  EXPECT_NEAR(lost(walker), 100, 5);
  // One hit of 3000 stays below about 3150, so more than 3500 means that the flyer was struck
  // repeatedly.
  EXPECT_GT(lost(flyer), 3500);
}

TEST_F(Shot, AMissileIsSpottedAndShotDown) {
  RoleAttributes &tank = unit("Player"), &launcher = unit("Npc", {0, -11}), &companion = unit("Apc", {5, 5});
  auto& detector = spawn("Bullet_MissileDetector").get<Bullet_MissileDetector>();
  detector.User_obj = tank.object();
  // This missile is nearer to the tank than the next one but aimed at the companion, so the
  // detector has to ignore it.
  missile(Side::Npc, {5, 0}, companion.object(), launcher.object());
  const Ref<Bullet_Track> incoming = missile(Side::Npc, {0, -10}, tank.object(), launcher.object());
  runSeconds(0.2f);
  EXPECT_EQ(detector.Near_Tag_obj, incoming->object());

  // Both shells fly down the path of the incoming missile, the second starting 1 ahead of the
  // first.
  for (int i = 0; i < 2; ++i) shell(Side::Apc, {0, -float(i)}, 180, tank.object(), 5);
  runSeconds(1);
  EXPECT_TRUE(incoming->Hit_on);
  EXPECT_FALSE(detector.Near_Tag_obj);
  runSeconds(2);
  EXPECT_EQ(lost(tank), 0);
}

TEST_F(Shot, InterceptorsTakeAsManyMissilesAsTheirSalvoHolds) {
  RoleAttributes &tank = unit("Player"), &launcher = unit("Npc", {30, 30});
  auto& defence = spawn("interceptor_launcher").get<Bullet_Intercept>();
  defence.Tag_UserObj = tank.object();
  // Gives the launcher time to get ready before the missiles appear.
  runSeconds(1.8f);
  missile(Side::Npc, {14, 0}, tank.object(), launcher.object());
  missile(Side::Npc, {-14, 0}, tank.object(), launcher.object(), true);
  missile(Side::Npc, {0, -13}, tank.object(), launcher.object());
  runSeconds(3);
  // Of three missiles, one of them in the sky, two are intercepted and one gets through for 100.
  EXPECT_NEAR(lost(tank), 100, 5);
}

TEST_F(Shot, AHeavyBlastSplashesOnlyInWater) {
  spawn("{tag: Water, layer: 2, collider: {box: [10, 10], trigger: true}}");
  // The first blast lies in the water and the second on dry ground. The count covers both, so
  // splashes at the second would raise it.
  for (const Vec2 place : {Vec2{0, 0}, Vec2{20, 0}})
    armed("hit_area", Side::Apc, place).get<Hit_Obj>().Atk_Value = 1499;
  runSeconds(0.3f);
  EXPECT_EQ(count("baozha_InWater_Chongji_S"), 2);
}

TEST_F(Shot, ALobbedMissileSailsOverWalkersAndDivesOnItsTarget) {
  RoleAttributes &between = unit("Npc", {0, 5}), &target = unit("Npc", {0, 12});
  Bullet_Track& flight = missile(Side::Apc, {}, target.object());
  flight.IsStateToThrow = true;
  // The missile is up from 1 after its start until 3 before its target, that is from y = 1 to y =
  // 9, and so passes over the walker at 5.
  flight.IsStateToThrow_ToStartRange = 1;
  flight.IsStateToThrow_ToTagRange = 3;
  runSeconds(2.5f);
  EXPECT_EQ(lost(between), 0);
  EXPECT_NEAR(lost(target), 100, 5);
}

TEST_F(Shot, AMissileHaltsOnceForHalfASecond) {
  Bullet_Track& flight = missile(Side::Apc, {}, nullptr);
  flight.WaitStop_on = true;
  int standing = 0;
  for (int frame = 0; frame < 120; ++frame) {
    const Vec2 before = flight.object().place();
    runFrames(1);
    standing += flight.object().place() == before;
  }
  // 30 frames are half a second, and a second halt within the two seconds would raise the count.
  EXPECT_EQ(standing, 30);
}

TEST_F(Shot, AHitAsksForNoMemory) {
  RoleAttributes &tank = unit("Player"), &target = unit("Npc", {3, 0});
  Hit_Obj& pool = spawn("{extends: hit_area, Bullet_Box: none}", {3, 0}).get<Hit_Obj>();
  pool.Input(tank.object(), Side::Apc, nullptr, true, 100, 50, false, false, false, 0);
  pool.InputDeBuff_Poison(3, 5, "-");
  // Lets texts, debuffs and buffers reach their steady size, so that what is measured afterwards
  // is hits alone.
  runSeconds(20);

  const int lostBefore = lost(target);
  const std::size_t before = allocations();
  runSeconds(3);
  EXPECT_EQ(allocations(), before);
  // Proves that the pool went on hitting during the three measured seconds; without hits the check
  // on memory would mean nothing.
  EXPECT_GT(lost(target), lostBefore + 900);
}

}  // namespace
