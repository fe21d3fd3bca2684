#include "combat/SkyShadow_obj.h"
#include "combat/aim/Find_FollowTagObj.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/range.h"
#include "combat/shots/Bullet_AddForce.h"
#include "combat/shots/Bullet_SkyTrack.h"
#include "combat/shots/Bullet_Thunder.h"
#include "support/testing.h"

namespace {

struct SmallObject : testing::Test, Range {};

TEST_F(SmallObject, ANumberRisesAndFadesWithinASecond) {
  std::vector<Ref<Object>> hopping;
  for (int i = 0; i < 12; ++i) hopping.push_back(spawn("{worldText: {}, BeHit_Num_move: {Num: 0}}", {5, 5}));
  const Object& rising = spawn("{worldText: {}, BeHit_Num_move: {Num: 1}}", {5, 5});
  runSeconds(1);

  std::set<std::pair<long, long>> tenths;
  for (const Ref<Object>& number : hopping)
    tenths.insert({std::lround(number->place().x * 10), std::lround(number->place().y * 10)});
  EXPECT_EQ(tenths, (std::set<std::pair<long, long>>{{40, 55}, {50, 55}}));
  EXPECT_NEAR(distance(rising.place(), {5, 6}), 0, 0.02f);
  runSeconds(0.5f);
  EXPECT_EQ(rising.get<WorldText>().colour.a, 0);
}

TEST_F(SmallObject, AFlyersShadowShowsInTheSkyAndGoesWithIt) {
  RoleAttributes& flyer = unit("Npc", {2, 2}, {.flies = true});
  flyer.object().parent(Game::Scene_TagObj.get());
  auto& caster = flyer.object().add<SkyShadow_obj>();
  caster.Tag_obj = flyer.object().get<Sprite>();
  caster.value = -1;
  runFrames(1);
  const Ref<Object> shadow = caster.Shadow_obj;
  EXPECT_NEAR(distance(shadow->place(), {2, 1}), 0, 0.001f);

  Game::InSide_on = true;
  runFrames(1);
  EXPECT_NEAR(distance(shadow->place(), {2, 1.5f}), 0, 0.001f);
  flyer.IsInSky = false;
  runFrames(1);
  EXPECT_FALSE(shadow->isActive());
  destroy(flyer.object());
  runFrames(1);
  EXPECT_FALSE(shadow);
}

TEST_F(SmallObject, AHailOfMissilesFallsAroundItsPoint) {
  spawn("{MissileGroup_obj: {Bullet_obj: sticky_charge, Start_v3_obj: .}}", {20, 0}, kEast);
  std::set<Ref<Object>> seen;
  for (int frame = 0; frame < 120; ++frame) {
    runFrames(1);
    for (const Object* missile : rootObjects()) {
      const auto* flight = missile->find<Bullet_AddForce>();
      if (!flight || !flight->hasStarted() || !seen.insert(missile).second) continue;
      EXPECT_NEAR(missile->place().x, 20, 6.5f);
      EXPECT_NEAR(missile->place().y, 0, 5.01f);
      EXPECT_NEAR(missile->get<Body>().velocity.x, 29, 11);
    }
  }
  EXPECT_GT(seen.size(), 15u);
  EXPECT_LT(seen.size(), 45u);
}

TEST_F(SmallObject, ARayFromTheSkyCreepsAfterItsMachinesTarget) {
  unit("Player", {9, 0});
  Object& machine = unit("Npc", {0, 5}, {.flies = true}).object();
  machine.add<Find_TagObj>().Input(Side::Apc, 40);
  runFrames(2);
  Object& spot = spawn("{Bullet_SkyTrack: {dankeng: StoneKeng_S}}");
  spot.get<Bullet_SkyTrack>().UFO = machine;
  runSeconds(1);
  EXPECT_NEAR(distance(spot.place(), {3, 0}), 0, 0.06f);
  EXPECT_EQ(count("StoneKeng_S"), 4);

  spot.get<Bullet_SkyTrack>().IsVolley = spot.get<Bullet_SkyTrack>().IsFocus = true;
  runSeconds(13);
  EXPECT_NEAR(distance(spot.place(), {9, 0}), 0, 0.1f) << "its wandering has narrowed to nothing";
  destroy(machine);
  runFrames(2);
  EXPECT_FALSE(spot.isActive());
}

TEST_F(SmallObject, ACurrentSendsTheHeavyOffMoreSlowly) {
  Body &light = unit("Npc", {0, 2}).object().get<Body>(), &heavy = unit("Apc", {0, -2}).object().get<Body>();
  heavy.mass = 1000;
  spawn("{layer: 16, collider: {circle: 3, trigger: true}, Buff_AddForce_obj: {}}", {}, kEast);
  ASSERT_TRUE(within(0.1f, [&] { return light.velocity != Vec2{}; }));
  EXPECT_NEAR(distance(light.velocity, {15 / 1.1f, 0}), 0, 0.01f);
  EXPECT_NEAR(distance(heavy.velocity, {5, 0}), 0, 0.01f);
}

TEST_F(SmallObject, AFollowerKeepsToThePlayerUntilItsLeaderAppears) {
  const RoleAttributes& player = unit("Player");
  unit("Apc", {2, 0});
  const auto& follower =
      spawn("{Find_FollowTagObj: {Tag_tagName: Apc, Tag_objName: 队长, FollowPlayer: true}}").get<Find_FollowTagObj>();
  runFrames(1);
  EXPECT_EQ(follower.FollowTagObj, player.object());
  RoleAttributes& leader = unit("Apc", {4, 0});
  leader.Name = "队长";
  runSeconds(3);
  EXPECT_EQ(follower.FollowTagObj, leader.object());
}

TEST_F(SmallObject, AFlowingBoltDrainsTowardsItsStrike) {
  const Ref<Bullet_Thunder> bolt =
      spawn("{extends: lightning, DestroyTimer: none, Bullet_Thunder: {IsFlow: true}}").get<Bullet_Thunder>();
  bolt->Hit_obj = spawn("{tag: Untagged}", {4.5f, 0});
  runFrames(6);
  const std::vector<Vec2>& points = bolt->Effect_obj->points;
  ASSERT_EQ(points.size(), 11u);
  EXPECT_NEAR(points.front().x, 4.5f * 6 / 11, 0.11f);
  EXPECT_NEAR(points.back().x, 4.5f * 10 / 11, 0.11f);
  runFrames(6);
  EXPECT_FALSE(bolt);
}

}  // namespace
