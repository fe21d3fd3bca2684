// Gates, scene changes and the loading of areas.
#include <algorithm>

#include "combat/aim/Sides.h"
#include "core/Game_Scene.h"
#include "core/Game_ToScene.h"
#include "core/PlayerInTown.h"
#include "core/yard.h"
#include "engine/loop.h"
#include "engine/sound.h"
#include "hero/on_foot.h"
#include "vehicles/harbour.h"

namespace {

// A gate far from everything, awake unless it is younger, with the tank driven into it.
void enterGate(const std::string& settings, float age = 3.1f) {
  const Vec2 place = Game::Player_Pos + Vec2{-20, 0};
  spawn("{extends: gate, DestroyByInTown: {}, PlayerInTown: {" + settings + "}}", place);
  runSeconds(age);
  Game::Player_obj->place(Game::Player_Pos = place);
  runFrames(3);
}

const std::string kToCellar = "TagScene_ID: Scene_TestCellar, TagOutDian_ID: OutDian_Test, ";

// In the west, left of its middle, with an enemy in sight.
void expectWayOutAtASlant(const std::string& wideGate, Vec2 place) {
  const Object& gate = spawn(join("{extends: ", wideGate, ", PlayerInTown: {", kToCellar, "}}"), place, 90);
  spawn("{tag: Npc, RoleAttributes: {UserType: Npc, Hp: 9, Hp_max: 9}}", gate.toWorld({0, -9}));
  runSeconds(3.1f);
  Game::Player_obj->pose(Game::Player_Pos = gate.toWorld({-2, -4}), 150);
  runFrames(2);
  EXPECT_TRUE(Game::IsFire);
  play("stick 210 1");
  EXPECT_TRUE(runUntil([] { return Game::InTown; }, 5));
}

}  // namespace

TEST(Travel, AGateLeadsToTheNextAreaBehindTheCover) {
  startInYard();
  const Ref<Object> stray = spawn("{DestroyByInTown: {}}");
  Game::Player_obj->place({0, 40});
  runFrames(3);
  EXPECT_TRUE(Game::InTown && UI_fire::ToNextScene_heidi_on);
  EXPECT_EQ(plain().getText("TagScene_ID_Tank"), "Scene_TestCellar");
  EXPECT_FALSE(plain().has("TagScene_ID_Now"));

  runSeconds(0.9f);
  EXPECT_EQ(Game::Scene_TagObj->name, "Scene_TestYard");
  ASSERT_TRUE(runUntil([] { return !Game::Scene_TagObj; }, 0.5f));
  runSeconds(0.45f);
  EXPECT_FALSE(Game::Scene_TagObj);
  EXPECT_FALSE(stray);
  ASSERT_TRUE(runUntil([] { return bool(Game::Scene_TagObj); }));
  EXPECT_EQ(Game::Player_obj->place(), (Vec2{5, -10}));
  EXPECT_EQ(Game::Player_obj->angle(), 90);

  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestCellar"); }, 1));
  EXPECT_TRUE(Game::InSide_on);
  EXPECT_FALSE(Game::hasCoordinates());
  EXPECT_EQ(Game::Scene_TagObj->at("Pillar").layer(), Layer::Scenery);
  EXPECT_TRUE(layersMeet(Layer::Sky, Layer::Scenery));
  EXPECT_EQ(Game::Main_Camera_obj->get<Sound>().clip, "BGM_MapCave");
}

TEST(Travel, GatesSayWhyTheyRefuse) {
  startInYard();
  const std::pair<std::string, const char*> cases[] = {
      {"", "地图未开放，请等待后续更新"},
      {kToCellar + "User_Num: 1", "请下车，否则无法进入"},
      {kToCellar + "User_Num: 2", "仅船舰通行，无法进入"},
      {kToCellar + "inSize: 1", "体型过大，无法进入"},
      {kToCellar + "IsClose: true", "无法脱离"},
      {kToCellar + "IsClose: true, IsClose_Tip: 塌方了", "塌方了"},
  };
  for (const auto& [settings, tip] : cases) {
    enterGate(settings);
    EXPECT_TRUE(shows(tip)) << settings;
    EXPECT_FALSE(Game::InTown) << settings;
  }
}

TEST(Travel, WhoeverTurnsBackAtOnceIsLetThroughWhenTheGateWakes) {
  startInYard();
  enterGate(kToCellar, 1);
  EXPECT_FALSE(Game::InTown);
  runSeconds(2.1f);
  EXPECT_TRUE(Game::InTown);
}

TEST(Travel, WhoeverTurnsBackUnderFireMayStopInTheDoorway) {
  startInYard();
  spawn("{tag: Npc, RoleAttributes: {UserType: Npc, Hp: 9, Hp_max: 9}}", {-20, -9});
  Game::Player_obj->pose(Game::Player_Pos = {-20, -3}, 0);
  runSeconds(1);
  spawn("{extends: gate, PlayerInTown: {" + kToCellar + "}}", {-20, 0});
  play("stick 0 1\nwait 0.8\nstick off");
  EXPECT_TRUE(Game::IsFire && !Game::InTown);
  runSeconds(2.3f);
  EXPECT_TRUE(Game::InTown);
}

TEST(Travel, WhoeverAFightShovesIntoAGateStaysUntilHeWantsToLeave) {
  startInYard();
  const Vec2 place = Game::Player_Pos + Vec2{-20, 0};
  spawn("{extends: gate, DestroyByInTown: {}, PlayerInTown: {" + kToCellar + "}}", place);
  runSeconds(3.1f);
  const auto putInFight = [](Vec2 spot) {
    Game::Player_obj->pose(Game::Player_Pos = spot, 0);
    Game::Boss_on = true;
    runFrames(3);
  };
  putInFight(place - Vec2{4, 0});
  play("wait 5\nstick 90 1\nwait 0.5\nstick 180 1\nwait 2\nstick off");  // he looks out, but steers aside and back
  EXPECT_TRUE(standsIn("Scene_TestYard"));
  putInFight(place - Vec2{0, 3});
  play("stick 0 1\nuntil area Scene_TestCellar within 5");
}

TEST(Travel, WhoeverAFightKeepsInTheDoorwayLeavesWhenItIsOver) {
  startInYard();
  const Ref<Object> foe = spawn("{tag: Npc, RoleAttributes: {UserType: Npc, Hp: 9, Hp_max: 9}}", {-20, -9});
  spawn("{extends: gate, PlayerInTown: {" + kToCellar + "No_ByIsFire: true}}", {-20, 0});
  Game::Player_obj->pose(Game::Player_Pos = {-20, -4}, 0);
  play("wait 3.1\nstick 0 1\nuntil text \"先解决眼前的战斗吧！\" within 3");
  destroy(*foe);
  play("until area Scene_TestCellar within 5");
}

TEST(Travel, WhoeverAFightShovesIntoAGateMayLeaveItBackwards) {
  startOnFoot();
  Game::KeyCode_8Dir = 1;  // his keys turn him, and walk him backwards
  spawn("{extends: gate, DestroyByInTown: {}, PlayerInTown: {" + kToCellar + "}}", {0, 20});
  runSeconds(3.1f);
  Game::Player_obj->pose(Game::Player_Pos = {0, 19}, 180);
  Game::Boss_on = true;
  runSeconds(1);
  EXPECT_FALSE(Game::InTown);
  play("key S 1\nuntil area Scene_TestCellar within 5");
}

TEST(Travel, ATankCrossesAWideGateAtASlantInAFight) {
  startInYard();
  expectWayOutAtASlant("gate", {-40, 0});
}

TEST(Travel, AShipCrossesAWideGateAtASlantInAFight) {
  startInHarbour();
  goAboard();
  expectWayOutAtASlant("gate_sea", {-35, 0});
}

TEST(Travel, AGateDivertsNobodyWhoIsOnHisWay) {
  startInYard();
  spawn("{extends: gate, PlayerInTown: {" + kToCellar + "}}", {-20, 0});
  runSeconds(3.1f);
  Game::RePos();
  Game::Player_obj->place({-20, 0});  // where the tank of somebody on foot may have been parked
  runFrames(3);
  EXPECT_EQ(Game::TagScene_ID, Game::kHomeArea);
}

TEST(Travel, ATownBecomesKnownAndTheChangeWaitsBehindItsPage) {
  startInYard();
  enterGate("TownOrScene: 0, TagScene_ID: Scene_Kharga, TagOutDian_ID: OutDian_Test, TrainStation_ID: 3");
  EXPECT_EQ(secure().getInt("Town_Save_Kharga"), 1);
  EXPECT_EQ(plain().getText("TagScene_ID_Now"), "Scene_Kharga");
  EXPECT_EQ(Game::TrainStation_ID, 3);
  runSeconds(5);
  EXPECT_TRUE(shows("获得 哈尔加城 坐标信息"));
  EXPECT_TRUE(UI_fire::UI_open && Game::InTown);
  EXPECT_EQ(Game::Scene_TagObj->name, "Scene_TestYard");
}

TEST(Travel, OnlyTheControlledBodyWaitsOutAWaitGate) {
  startInYard();
  spawn("{tag: Player, body: {}, collider: {circle: 1, trigger: true}}", Game::Player_Pos + Vec2{-20, 0});
  enterGate(kToCellar + "IsNeedWait: true");
  runSeconds(10.7f);
  EXPECT_FALSE(Game::InTown);
  runSeconds(0.5f);
  EXPECT_TRUE(Game::InTown);
}

TEST(Travel, ATeleportTakesASecondAndAFixedPointInTheSameAreaLoadsNothing) {
  startInYard();
  const Ref<Object> yard = Game::Scene_TagObj;
  plain().setFloat("FixedPointFax_Csys_x", -30);
  plain().setFloat("FixedPointFax_Csys_y", 12);
  Game_ToScene::IsFixed = Game_ToScene::IsPointFax = true;
  Game_ToScene::ToScene("Scene_TestYard", "OutDian_FixedPointFax", kByLand, kArea);
  runSeconds(0.9f);
  EXPECT_GT(Game::Player_Pos.x, -20);
  runSeconds(3);
  EXPECT_EQ(Game::Player_Pos, (Vec2{-30, 12}));
  EXPECT_TRUE(yard);

  Game_ToScene::IsFixed = Game_ToScene::IsPointFax = true;
  Game_ToScene::ToScene("Scene_TestCellar", "OutDian_FixedPointFax", kByLand, kArea);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestCellar"); }));
  EXPECT_EQ(Game::Scene_TagObj_PlayerOutdian, (Vec2{-30, 12}));
}

TEST(Travel, ADreamIsEnteredWithoutAWordAndLeftAtTheStoredPlace) {
  startInYard();
  Game_ToScene::ToScene("Scene_Dream_Test", "OutDian_Test", kShipsOnly, kArea);
  EXPECT_FALSE(runUntil([] { return shows("仅船舰通行"); }, 5));
  ASSERT_TRUE(standsIn("Scene_Dream_Test"));
  Game_ToScene::OutDream();
  EXPECT_EQ(Game::TagScene_ID, "Scene_TestYard");
}

TEST(Travel, TheWrongBodyGetsThroughAndIsWarnedOnArrival) {
  startInYard();
  for (const auto& [passage, warning] :
       {std::pair{kOnFootOnly, "请下车，否则无法进入"}, {kShipsOnly, "仅船舰通行，其他无法进入"}}) {
    Game_ToScene::ToScene("Scene_TestCellar", "OutDian_Test", passage, kArea);
    ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestCellar"); }));
    runSeconds(0.5f);
    EXPECT_TRUE(shows(warning));
  }
}

TEST(Travel, AMissingArrivalSendsThePlayerHome) {
  startInYard();
  Game_ToScene::ToScene("Scene_TestCellar", "OutDian_Nowhere", kByLand, kArea);
  play("until text \"位置丢失！快呼叫信使！\" within 3\nuntil area Scene_Lado within 5");
  EXPECT_EQ(plain().getText("TagScene_ID_Now"), "Scene_Lado");
}

TEST(Travel, WithoutAHomeTheGameEndsWithOneMessage) {
  startInYard();
  load(Game::kHomeArea).get<Game_Scene>().Scene_Name.clear();
  expectFaults(1);
  Game::RePos();
  EXPECT_TRUE(runUntil([] { return loop::request() == loop::Request::Quit; }));
}

TEST(Travel, TheTombstoneStandsWhereTheCoffinWasLeft) {
  plain().setInt("FeederTask_00006_Save", 9999);
  plain().setText("Tombstone_FeederTask_00006_MapID", "Scene_TestYard");
  const auto stones = [] { return std::ranges::count(rootObjects(), "tombstone_plain", &Object::name); };
  startInYard();
  EXPECT_EQ(stones(), 1);

  Game_ToScene::ToScene("Scene_TestYard", "OutDian_Test", kByLand, kArea);
  runSeconds(4);
  EXPECT_EQ(stones(), 1);

  plain().setText("Tombstone_FeederTask_00006_MapID", "Scene_TestCellar");
  Game_ToScene::ToScene("Scene_TestCellar", "OutDian_Test", kByLand, kArea);
  runSeconds(4);
  EXPECT_EQ(stones(), 0);  // nobody is buried under a roof
  EXPECT_EQ(plain().getText("Tombstone_FeederTask_00006_MapID"), "Scene_UrSea1");
}
