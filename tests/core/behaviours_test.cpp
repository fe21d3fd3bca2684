// The small behaviours that templates carry, each on a bare stage.
#include <algorithm>

#include "core/Game.h"
#include "core/behaviours/Decorations.h"
#include "core/behaviours/Lifetimes.h"
#include "core/behaviours/Rotators.h"
#include "core/view/MainCamera.h"
#include "core/view/Markers.h"
#include "engine/draw/draw.h"
#include "hud/UI_fire.h"
#include "support/testing.h"
#include "vehicles/Tow_obj.h"

namespace {

long countNamed(const std::string& name) { return std::ranges::count(rootObjects(), name, &Object::name); }

}  // namespace

TEST(Lifetimes, EachKindGoesForItsOwnReason) {
  const struct {
    const char* yaml;
    void (*reason)();
  } cases[] = {
      {"DestroyByInTown: {}", [] { Game::Scene_TagObj = createObject("next"); }},
      {"DestroyByInTown: {DestroyByScene_ID: true}", [] { Game::TagScene_ID = "Scene_Next"; }},
      {"DestroyByInTown: {Num: 1}", [] { UI_fire::m_FPS = 30; }},
      {"DestroyByInTown: {Num: 3}, collider: {circle: 1}",
       [] { spawn("{extends: zone_land, collider: {circle: 2}}"); }},
      {"DestroyTimer: {timer: 9}", [] { Game::InTown = true; }},
      {"DestroyAdd2: {timer: 9}", [] { Game::PlayGame_on = true; }},
      {"InNight_Scene: {Destroy_ByInNight: true}", [] { Game::InNight_on = true; }},
      {"Effect_Chongji: {Speed: 0.1}", [] { runSeconds(0.5f); }},
  };
  Game::Scene_TagObj = createObject("area");
  for (const auto& [yaml, reason] : cases) {
    Game::InTown = false;
    const Ref<Object> thing = spawn(join("{", yaml, "}"));
    runSeconds(0.5f);
    EXPECT_TRUE(thing) << yaml;
    reason();
    runSeconds(0.2f);
    EXPECT_FALSE(thing) << yaml;
  }
}

TEST(Lifetimes, SpawnersMakeTheirCopiesOnTime) {
  spawn("{Auto_Instantiate: {TagObj: Player_null, Instantiate_DelayTimer: 1, Instantiate_timer: 0.5}}");
  spawn("{DestroyAdd2: {timer: 1.2, Add_obj: look_marker}}");
  runSeconds(1.1f);
  EXPECT_EQ(countNamed("Player_null") + countNamed("look_marker"), 0);
  runSeconds(1.1f);
  EXPECT_EQ(countNamed("Player_null"), 2);
  EXPECT_EQ(countNamed("look_marker"), 1);
}

TEST(Lifetimes, APatchWearsOutByTheVisitsOfItsFoes) {
  const Ref<Object> patch = spawn(
      "{DestroyByStay: {Tag_UserType: Npc, Stay_value: 2, reduce_ByExit: true}, collider: {circle: 2, trigger: true}}");
  for (const char* visitor : {"Player", "Npc", "Npc"}) {
    Object& unit = spawn(join("{tag: ", visitor, ", body: {}, collider: {circle: 0.5}}"));
    runFrames(5);
    EXPECT_TRUE(patch);
    unit.place({50, 0});
    runFrames(5);
  }
  EXPECT_FALSE(patch);
}

TEST(Lifetimes, ARemoverSwallowsOnlyLightLooseScenery) {
  spawn("{Auto_Destroy: {TagObj: Player_null, Type: 1}, collider: {circle: 9, trigger: true}}");
  const auto crate = [](const char* body, float x) -> Ref<Object> {
    return spawn(join("{Scene_CanHit_obj: {}, collider: {circle: 0.5}, body: {", body, "}}"), {x, 0});
  };
  const auto light = crate("mass: 50", 0), heavy = crate("mass: 51", 2), fixed = crate("kind: kinematic", 4);
  runFrames(5);
  EXPECT_TRUE(!light && heavy && fixed);
}

TEST(Movers, TheTowedLoadEasesInAndJumpsWhenLeftBehind) {
  Object& tank = spawn("{children: {Hook: {place: [0, -1]}}}");
  auto& load = spawn("{Tow_obj: {}}", {0, -2}).get<Tow_obj>();
  load.User_obj = tank;
  load.TowDian_obj = tank.at("Hook");
  runFrames(1);
  EXPECT_NEAR(load.object().place().y, -2 + 2 * kStepTime, 1e-4f);
  tank.place({40, 0});
  runFrames(1);
  EXPECT_EQ(load.object().place(), (Vec2{40, -3}));
}

TEST(Movers, ACloudComesRoundWithItsShadow) {
  Object& cloud =
      spawn("{sprite: {art: cloud_1}, cloud_move: {X_min: -5, X_max: 5, Speed: 4, Direction_Num: 3}}", {-3, 7});
  runSeconds(1);
  EXPECT_NEAR(cloud.place().x, 3, 0.1f);
  EXPECT_EQ(cloud.place().y, 7);
  EXPECT_EQ(cloud.get<cloud_move>().Shadow_obj->get<Sprite>().art, "cloud_1");
}

TEST(Movers, AFishKeepsToItsBoxAndShowsOnlyInOpenWater) {
  spawn("{extends: zone_water, collider: {box: [20, 20]}}");
  Object& fish =
      spawn("{sprite: {art: big_fish}, sea_shadow_move: {X_min: -4, X_max: 4, Y_min: -4, Y_max: 4, Speed: 3}}");
  runSeconds(20);
  EXPECT_TRUE(Rect::around({}, {8, 8}).contains(fish.place()));
  EXPECT_EQ(fish.get<Sprite>().colour.a, 0.5f);
  spawn("{extends: zone_land, collider: {box: [20, 20]}}");
  runFrames(3);
  EXPECT_EQ(fish.get<Sprite>().colour.a, 0);
}

TEST(Movers, AParallaxLayerLeansByItsShareOfTheWay) {
  for (const auto& [camera, reverse, lean] : {std::tuple{5.f, false, 0.5f}, {-50.f, false, -1.f}, {-5.f, true, 0.5f}}) {
    auto& layer = spawn("{NewGrey_City_move: {}}").get<NewGrey_City_move>();
    layer.SetLimit(1);
    layer.SetReference(10);
    layer.IsReverse = reverse;
    MainCamera::MainCamera_Pos = {camera, 0};
    runFrames(1);
    EXPECT_EQ(layer.object().place(), (Vec2{lean, 0}));
  }
}

TEST(Movers, ASwingingPartTurnsRoundAtBothLimits) {
  Object& part = spawn("{RotOther: {Rot_min: -0.2, Rot_max: 0.2, Rot_Speed: 1}}");
  part.get<RotOther>().Pos_Tag = spawn("{}");
  std::vector<float> angles;
  for (int frame = 0; frame < 180; ++frame) {
    runFrames(1);
    angles.push_back(angleBetween(0, part.angle()));
  }
  EXPECT_NEAR(std::ranges::min(angles), -24, 2);
  EXPECT_NEAR(std::ranges::max(angles), 24, 2);
}

TEST(Markers, ALineShowsOnlyBetweenTwoObjectsOrThroughAList) {
  Object &from = spawn("{}", {1, 1}), &to = spawn("{}", {4, 5});
  auto& tie = spawn("{line: {}, Line_SetTag: {}}").get<Line_SetTag>();
  const auto pointsShown = [&] {
    runFrames(1);
    const Line& line = tie.object().get<Line>();
    return line.isEnabled() ? line.points.size() : 0;
  };
  tie.StartTag_obj = from;
  tie.EndTag_obj = to;
  EXPECT_EQ(pointsShown(), 2u);
  to.activate(false);
  EXPECT_EQ(pointsShown(), 0u);
  tie.EndTag_obj = nullptr;
  tie.List_obj = {from, to, from};
  EXPECT_EQ(pointsShown(), 0u);
  tie.StartTag_obj = nullptr;
  EXPECT_EQ(pointsShown(), 3u);
}

TEST(Markers, APointerKeepsToTheEdgeAndGoesWithItsTarget) {
  Object& target = spawn("{}", {30, -2});
  const Ref<Object> pointer = spawn("{worldText: {}, OtherPos_tip: {Tip: 战车}}");
  pointer->get<OtherPos_tip>().OtherObj = target;
  runFrames(1);
  EXPECT_EQ(pointer->get<WorldText>().text, "战车30.1m");
  EXPECT_EQ(pointer->place(), (Vec2{8, -2}));
  target.place({3, 0});
  runFrames(1);
  EXPECT_EQ(pointer->get<WorldText>().text, "");
  target.activate(false);
  runFrames(1);
  EXPECT_FALSE(pointer);
}
