#include <algorithm>

#include "app/script.h"
#include "areas/objects/Apc_NpcMove.h"
#include "areas/objects/Doors.h"
#include "areas/objects/Map_Apc_Open.h"
#include "areas/objects/Scene_DefenseDevice_obj.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/arena.h"
#include "enemies/creatures/Npc_BoxingKangaroo.h"
#include "engine/draw/particles.h"
#include "party/dogs/Apc_Dog.h"

namespace {

class WorkingThings : public testing::Test, protected Arena {
 protected:
  void SetUp() override { movePlayer({0, -30}); }

  static Object& unit(Vec2 place, const std::string& tag = "Npc", int size = 1) {
    return spawn(join("{tag: ", tag, ", body: {}, collider: {circle: 0.3}, collider#2: {circle: 0.4, trigger: true},",
                      " RoleAttributes: {Hp: 9999, Hp_max: 9999, BodySize: ", size, "}}"),
                 place);
  }
};

}  // namespace

TEST_F(WorkingThings, ADoorOpensForThoseWhoMayPass) {
  struct Case {
    const char *door, *visitor;
    bool key, fight, opens;
  };
  for (const Case& c : {Case{"sliding_door", "Apc", false, false, true},
                        {"sliding_door", "Npc", false, false, false},
                        {"sliding_door", "Npc", false, true, true},
                        {"door_locked", "Player", false, false, false},
                        {"door_locked", "Player", true, false, true},
                        {"door_locked", "Apc", true, false, false},
                        {"{extends: sliding_door, Scene_door: {Need_Num: 2}}", "Player", true, false, false}}) {
    secure().setInt("Items_Key1", c.key);
    Game::IsFire = c.fight;
    Object &door = spawn(c.door), &visitor = unit({0, -1}, c.visitor);
    runSeconds(3);
    EXPECT_EQ(door.at("Bar").isActive(), !c.opens) << c.door << " " << c.visitor;
    destroy(visitor);
    runSeconds(2.1f);
    EXPECT_TRUE(door.at("Bar").isActive() && !door.at("Bar").get<Collider>().trigger());
    destroy(door);
    runFrames(1);
  }
}

TEST_F(WorkingThings, CompanionsAtADoorDontKeepTheKeyWaiting) {
  plain().setInt("FeederTask_00011_Save", 1);
  Object& door = spawn("door_locked");
  unit({0.6f, -1}, "Apc");
  runSeconds(0.2f);
  EXPECT_TRUE(door.at("Bar").isActive());
  movePlayer({-0.6f, -1.2f});
  runSeconds(0.3f);
  EXPECT_FALSE(door.at("Bar").isActive());
}

TEST_F(WorkingThings, ABattleGateShutsForAFightAndReturnsSlowly) {
  Object &gate = spawn("battle_gate"), &foe = unit({4, 0});
  movePlayer({-4, 0});
  foe.get<RoleAttributes>().IsNeutral = true;
  runSeconds(1);
  EXPECT_EQ(gate.at("Upper").place().y, 3);
  foe.get<RoleAttributes>().IsNeutral = false;
  runSeconds(3);
  EXPECT_EQ(gate.at("Upper").place().y, 1);
  destroy(foe);
  runSeconds(3);
  EXPECT_NEAR(gate.at("Upper").place().y, 2, 0.1f);
}

TEST_F(WorkingThings, ARailingTakesThePartyOutOfItsVehicles) {
  spawn("railing", Game::Player_Pos);
  runFrames(3);
  EXPECT_EQ(plain().getInt("Now_TankOrHuman"), 0);
  Game::User_Num = kHunter;
  runFrames(3);
  EXPECT_EQ(plain().getInt("Now_TankOrHuman"), 1);
}

TEST_F(WorkingThings, EveryAppearanceRunsItsCaseOnceAndOnlyWhenItIsDue) {
  enum Figure { kHidden, kShown, kLookedAt };
  using Keys = std::vector<std::pair<std::string, int>>;
  using Units = std::map<std::string, Vec2>;
  struct Case {
    int number;
    Keys needs;  // with any of them off by `miss`, nothing happens
    Figure figure;
    int talk = 0;
    Units comes = {};
    int miss = 1;
  };
  const auto quest = [](int number, int stage) {
    return std::pair{join("FeederTask_", padded(number, 5), "_Save"), stage};
  };
  const Vec2 spot{7, 8};
  const std::string elia = "Apc_Elia_1", ghost = "Npc_Boss_WaterGhost";
  const Case cases[] = {
      {0, {}, kShown, 0, {{"Npc_ant_1", spot}}},
      {77, {}, kShown, 0, {{"Npc_ant_1", spot}}},
      {1, {{"Task_Main_ID", 33}, {"Apc_Nina_on", 0}}, kHidden, 0, {{"Npc_ant_1", spot}}, -1},
      {2, {quest(10, 2)}, kLookedAt, 100015},
      {3, {{"Boss_Amoeba_Kill", 1}}, kShown},
      {4, {quest(23, 8)}, kLookedAt, 100094},
      {5, {quest(23, 9)}, kLookedAt, 100096},
      {6, {quest(37, 0)}, kHidden, 100162, {{"Npc_Lolotte", {-0.55f, -3.84f}}, {"Npc_Clara", {0.74f, 4.14f}}}},
      {7, {quest(43, 3)}, kShown, 100221},
      {8, {quest(43, 4)}, kShown, 100222},
      {9, {quest(43, 5)}, kHidden, 100224, {{elia, spot}}},
      {10, {quest(43, 6)}, kHidden, 100225, {{elia, spot}}},
      {11, {quest(43, 7)}, kHidden, 0, {{ghost, spot}}, -1},
      {11, {quest(43, 8)}, kHidden, 0, {{ghost, spot}}},
      {12, {quest(43, 9)}, kHidden, 0, {{elia, {2.409f, 6.783f}}, {ghost, {0.35f, -1.88f}}}},
      {13, {quest(43, 10)}, kShown, 100227},
      {15, {quest(46, 3)}, kShown},
      {16, {quest(46, 11)}, kShown},
      {17, {quest(55, 3)}, kHidden, 0, {{"Npc_BoxingKangaroo", {-3.992f, -3.06f}}}},
      {18, {quest(55, 4)}, kLookedAt, 100291},
      {19, {quest(58, 0), quest(9, 9999), quest(33, 9999)}, kLookedAt, 100310},
      {20, {quest(58, 1)}, kLookedAt, 100311, {}, -1},
      {20, {quest(58, 2)}, kShown},
      {21, {quest(58, 1)}, kShown, 0, {}, -1},
      {21, {quest(58, 3)}, kShown},
      {22, {quest(58, 3)}, kLookedAt, 100313},
      {23, {quest(58, 7), {"Apc_Leo_on", 0}}, kLookedAt, 100318},
      {14, {quest(46, 2)}, kShown},
  };

  std::set<std::string> cast;
  for (const Case& c : cases)
    for (const auto& [name, place] : c.comes) cast.insert(name);
  Npc_all::slots[5] = UnitSlot("Npc_ant_1");

  const auto expectRun = [&](const Case& c) {
    SCOPED_TRACE(join("case ", c.number));
    for (const auto& [key, value] : c.needs) plain().setInt(key, value);
    UI_NpcSay::NpcSay_Num = 0;
    MainCamera::Tag_v3 = Game::Null_V3;
    Object& trigger = spawn(join("{Map_Apc_Open: {FeederTask_Save: Stage, Num: ", c.number,
                                 ", Apc_obj: ./Who, Npc_InstantiateID: 5, Npc_InstantiateCsys: [7, 8]},",
                                 " children: {Who: {place: [1, 2]}}}"));
    runFrames(1);
    EXPECT_TRUE(trigger.get<Map_Apc_Open>().on);
    EXPECT_EQ(trigger.at("Who").isActive(), c.figure != kHidden);
    EXPECT_EQ(MainCamera::Tag_v3, (c.figure == kLookedAt ? Vec2{1, 2} : Game::Null_V3));
    EXPECT_EQ(UI_NpcSay::NpcSay_Num, c.talk);
    Units come;
    for (Object* unit : rootObjects())
      if (cast.contains(unit->name) && !unit->isDoomed()) {
        EXPECT_TRUE(come.emplace(unit->name, unit->place()).second);
        if (const auto* boxer = unit->find<Npc_BoxingKangaroo>()) {
          EXPECT_TRUE(boxer->IsTask);
        }
        destroy(*unit);
      }
    EXPECT_EQ(come, c.comes);
  };
  for (const Case& c : cases) {
    for (std::size_t i = 0; i < c.needs.size(); ++i) {
      Keys undue = c.needs;
      undue[i].second += c.miss;
      expectRun({c.number, undue, kHidden});
    }
    expectRun(c);
  }
  EXPECT_EQ(plain().getInt("FeederTask_00046_Save"), 3);
  expectRun({4, {quest(23, 8), quest(20, 1)}, kLookedAt, 100095});
  movePlayer({0, -1.9f});
  expectRun({2, {quest(10, 2)}, kShown, 100015});
}

TEST_F(WorkingThings, AnAppearanceWaitsOnlyAtItsStage) {
  auto& trigger = spawn("{Map_Apc_Open: {FeederTask_Save: Stage, Tag_TaskNum: 1, Delay_timer: 2}}").get<Map_Apc_Open>();
  for (const auto& [stage, seconds] : {std::pair{0, 5.f}, {1, 1.5f}, {2, 5.f}, {1, 0.4f}}) {
    plain().setInt("Stage", stage);
    Map_Apc_Open::ReTurn = true;
    runSeconds(seconds);
    EXPECT_FALSE(trigger.on);
  }
  runSeconds(0.2f);
  EXPECT_TRUE(trigger.on);
}

TEST_F(WorkingThings, ACallerSummonsTheDogs) {
  spawn("{Map_Apc_CallPet: {TagScripts_name: Apc_Dog}}", {3, 4});
  runSeconds(10.1f);
  EXPECT_EQ(Apc_Dog::ApcCallCome_v3, (Vec2{3, 4}));
}

TEST_F(WorkingThings, AWalkerIsParkedThenWalksThenGoes) {
  Object& scene = spawn(R"({children: {A: {place: [0, 3]}, B: {place: [3, 3]}, C: {place: [3, 0]}, Who: {Apc_NpcMove:
      {minTask_Num: 2, maxTask_Num: 3, Move_dian: [./A], FeederTask_Save: Walked, FeederTask_Save_Num: 4}}}})");
  Object& who = scene.at("Who");
  runSeconds(2);
  EXPECT_EQ(who.place(), Game::Null_V3);
  plain().setInt("Task_Main_ID", 2);
  runSeconds(1.5f);
  who.get<Apc_NpcMove>().Move_dian = {scene.at("A"), scene.at("B"), scene.at("C")};
  ASSERT_TRUE(runUntil([&] { return !who.isActive(); }));
  EXPECT_LE(distance(who.place(), {3, 0}), 0.6f);
  EXPECT_EQ(plain().getInt("Walked"), 4);
}

TEST_F(WorkingThings, ASluiceSendsASwimmerOneWay) {
  spawn("{extends: zone_water, collider: {box: [60, 20]}}");
  spawn(R"({children: {
      A: {extends: sluice, Scene_WaterTransport: {Other_obj: ./B, Outdian_obj: ./B/Exit, BodySize: 2}},
      B: {extends: sluice, place: [20, 0], Scene_WaterTransport: {Other_obj: ./A, Outdian_obj: ./A/Exit}}}})");
  Object &small = unit({0, -6}), &large = unit({3, -6}, "Npc", 3);
  for (Object* swimmer : {&small, &large}) swimmer->get<RoleAttributes>().PosOnlyInWater = true;
  runSeconds(0.2f);
  large.place({0.6f, -1});
  runSeconds(0.2f);
  small.place({-0.5f, -1});
  runSeconds(1.2f);
  EXPECT_FALSE(runUntil([&] { return small.place().x < 19 || large.place().x > 1; }, 4));
}

TEST_F(WorkingThings, BeltsCarryAndRampsThrowOnlyWhatIsOnTheGround) {
  spawn("conveyor");
  spawn("ramp", {10, 0});
  spawn("{collider: {circle: 1, trigger: true}, Scene_Gliding_obj: {IsEarthquakeUp: true}}", {20, 0});
  Object &rider = unit({-0.5f, -2}), &flyer = unit({0.5f, -2}), &resting = unit({20, 0}),
         &sliding = unit({10.5f, -1.5f});
  flyer.get<RoleAttributes>().IsInSky = true;
  sliding.get<Body>().velocity = {0, 6};
  EXPECT_TRUE(runUntil([&] { return sliding.find<Buff_EarthquakeUp>(); }, 1));
  EXPECT_FALSE(resting.find<Buff_EarthquakeUp>());
  runSeconds(2);
  EXPECT_GT(rider.place().y, -0.7f);
  EXPECT_LT(rider.place().y, 1.5f);
  EXPECT_EQ(flyer.place().y, -2);
}

TEST_F(WorkingThings, LightningStrikesWhereItHasWarned) {
  Object& field = spawn("{extends: lightning_field, Scene_Thunder: {ThunderEffect_obj: [./Bolt1]}}");
  runSeconds(4.5f);
  const Vec2 marked = field.at("danger_mark").place();
  movePlayer(marked);
  const auto blows = watch(5);
  ASSERT_EQ(blows.size(), 1u);
  EXPECT_NEAR(blows[0].time, 0.5f, 0.05f);
  EXPECT_EQ(blows[0].attack, 1500);
  EXPECT_LT(player().Hp, kHealth);

  destroy(field);
  spawn("{extends: lightning_field, Scene_Thunder: {Tag_obj: ./Far}, children: {Far: {place: [10.5, 0]}}}");
  EXPECT_TRUE(watch(12).empty());
}

TEST_F(WorkingThings, ACrusherWarnsStrikesAndReturns) {
  Object& crusher = spawn("crusher", {}, 35);
  movePlayer(crusher.toWorld({0, 3.5f}));
  ASSERT_TRUE(runUntil([&] { return crusher.at("Warning").isActive(); }, 2));
  EXPECT_EQ(player().Hp, kHealth);
  ASSERT_TRUE(runUntil([&] { return crusher.at("Arm").localPlace().y >= 3.4f; }, 2));
  EXPECT_LT(player().Hp, kHealth);
  EXPECT_TRUE(runUntil([&] { return crusher.at("Arm").localPlace().y <= 1.1f; }, 3));
  EXPECT_FALSE(crusher.at("Arm/Teeth").isActive());
}

TEST_F(WorkingThings, EveryHazardHurts) {
  for (const char* name : {"rockfall", "Scene_SandStorm", "Scene_Tornado"}) {
    player().Hp = kHealth;
    Object& hazard = spawn(name, Game::Player_Pos);
    EXPECT_TRUE(runUntil([] { return player().Hp < kHealth; }, 7)) << name;
    destroy(hazard);
    runSeconds(1);
  }
}

TEST_F(WorkingThings, APropFinishesBreakingAfterThePause) {
  openBag();
  plain().setInt("Charges", 1);
  Object& scene = spawn(R"({children: {Hole: {}, Prop: {collider: {circle: 1}, Scene_CanHit_obj:
      {SetActive_obj: ./Hole, ItemsName_2: Items_Scrap, ItemsRollMax_2: 1, TaskID: Charges, Task_Value: 3}}}})");
  runFrames(2);
  RoleAttributes& stats = scene.at("Prop").get<RoleAttributes>();
  EXPECT_EQ(stats.Hp, 1000);
  stats.Hp = 0;
  Game::ActionStop = true;
  runFrames(5);
  EXPECT_FALSE(scene.at("Hole").isActive());
  Game::ActionStop = false;
  runFrames(2);
  EXPECT_TRUE(scene.at("Hole").isActive() && !scene.child("Prop"));
  EXPECT_EQ(secure().getInt("Items_Scrap"), 1);
  EXPECT_EQ(plain().getInt("Charges"), 3);
}

TEST(DefenceHatch, ReleasesNoMoreThanItsShareAndOnlyNearby) {
  startInYard();
  Object& hatch = spawn("{extends: defence_hatch, Scene_DefenseDevice_obj: {Npc_obj: Add_Pos_obj, Npc_Max: 2, CD: 1}}",
                        Game::Player_Pos + Vec2{8.2f, 0});
  const auto released = [] {
    runSeconds(9);
    return std::ranges::count(rootObjects(), "Add_Pos_obj", &Object::name);
  };
  auto& device = hatch.get<Scene_DefenseDevice_obj>();
  device.on = device.isFire = true;
  EXPECT_EQ(released(), 0);
  hatch.move({-0.4f, 0});
  device.isFire = false;
  EXPECT_EQ(released(), 0);
  EXPECT_TRUE(hatch.at("Blue").isActive() && !hatch.at("Red").isActive());
  device.isFire = true;
  EXPECT_EQ(released(), 2);
}

TEST_F(WorkingThings, TheTideDecidesWhatIsThere) {
  struct Case {
    bool tide;
    const char *ship, *arrival, *left;
  };
  Game::TagScene_ID = "Bay";
  for (const Case& c : {Case{true, "", "", "High"},
                        {false, "", "", "Low"},
                        {false, "Bay", "", "High"},
                        {true, "Bay", "OutDian_Scene_RockSeasideB1F_To_UrSea1", "Low"}}) {
    Game::Seaside_on = c.tide;
    Game::TagOutDian_ID = c.arrival;
    plain().setText("Ship12_StartMapID", c.ship);
    Object& bay = spawn("{children: {High: {Scene_Seaside: {Num: 0}}, Low: {Scene_Seaside: {Num: 1}}}}");
    EXPECT_NE(bay.at("High").isActive(), bay.at("Low").isActive());
    EXPECT_TRUE(bay.at(c.left).isActive()) << c.left;
  }
}

TEST_F(WorkingThings, ShelterAndCanopyFollowThePlayer) {
  spawn("{extends: shelter, collider: {circle: 3}}");
  Object& canopy = spawn("canopy");
  runSeconds(1.1f);
  for (const bool inside : {true, false}) {
    Game::Weather_ReTurn = false;
    movePlayer({inside ? 0.f : 9.f, 0});
    runSeconds(0.5f);
    EXPECT_TRUE(Game::Weather_Clear == inside && !Game::Weather_ReTurn);
    runSeconds(0.6f);
    EXPECT_TRUE(Game::Weather_ReTurn);
    EXPECT_EQ(canopy.get<Sprite>().colour.a, inside ? 0 : 1);
  }
}

TEST(Shelter, IsLeftBehindWithItsArea) {
  startInYard();
  spawn("{extends: shelter, collider: {circle: 3}}", Game::Player_Pos).parent(Game::Scene_TagObj.get());
  runSeconds(1.5f);
  ASSERT_TRUE(Game::Weather_Clear);
  play("travel Scene_TestCellar OutDian_Test");
  EXPECT_FALSE(Game::Weather_Clear);
}

TEST(Lighthouse, KeepsItsBeamAndMovesLouisToAGift) {
  startInYard();
  plain().setFloat("GiantLightHouse_Light_RotZ", 40);
  Object& tower = spawn("lighthouse");
  play("until text \"啊……好耀眼……\" within 1\nwait 2\nplain GiantLightHouse_Light_on 0\nwait 2");
  play("plain Apc_Louis_on 1\nplain Apc_Louis_feel 80\nplain GiantLightHouse_Light_on 1");
  EXPECT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_Num == 100204; }, 0.1f));
  destroy(tower);
  runFrames(1);
  EXPECT_NEAR(std::abs(plain().getFloat("GiantLightHouse_Light_RotZ") - 40), 10, 1);
}

TEST(Lighthouse, DazzlesNobodyBeforeThePictureIsGone) {
  startInYard();
  UI_fire::ToNextScene_heidi_on = true;
  const Object& lamp = spawn("lighthouse").at("Beam/Lit");
  EXPECT_FALSE(runUntil([&] { return lamp.isActive(); }, 0.3f));
  EXPECT_TRUE(runUntil([&] { return lamp.isActive(); }, 1));
  EXPECT_FALSE(UI_fire::ToNextScene_heidi_on);
}

TEST(TreadMarks, AreWipedWhenTheTankJumps) {
  startInYard();
  const auto marks = [] {
    int alive = 0;
    Game::Player_obj->eachBelow<Particles>(
        [&](Particles& some) { alive += some.art == "tk_tread_mark" ? some.alive() : 0; });
    return alive;
  };
  play("stick 90 1\nwait 5");
  EXPECT_GT(marks(), 10);
  for (const auto& [ahead, wipes] : {std::pair{"RoleAttributes: {}", false}, {"layer: 0", true}}) {
    Object& thing =
        spawn(join("{tag: Scene_bian, collider: {box: [0.2, 3]}, ", ahead, "}"), Game::Player_Pos + Vec2{1.2f, 0});
    runFrames(2);
    EXPECT_EQ(marks() == 0, wipes) << ahead;
    destroy(thing);
  }
  runSeconds(4);
  EXPECT_GT(marks(), 0);
  Game::Player_obj->add<Buff_EarthquakeUp>();
  runFrames(2);
  EXPECT_EQ(marks(), 0);
  runSeconds(4);
  EXPECT_GT(marks(), 0);
  play("travel Scene_TestCellar OutDian_Test");
  EXPECT_EQ(marks(), 0);
}

TEST_F(WorkingThings, SceneryFollowsArrivalTimerAndNight) {
  Game::TagOutDian_ID = "OutDian_Test";
  plain().setInt("Running", 5);
  Object& area = spawn(R"({children: {Guard: {}, Porter: {}, Crater: {extends: meteor_crater},
      Here: {Map_Apc_Close: {TagOutDian_ID: OutDian_TestWorks, Obj: [./Porter]}},
      There: {Map_Apc_Close: {TagOutDian_ID: OutDian_Test, Obj: [./Guard]}},
      Heap: {Map_ByTagTimer_Destroy: {TagTimer_Name: Running}},
      Kept: {Map_ByTagTimer_Destroy: {TagTimer_Name: Absent}},
      Gone: {Map_ByTagTimer_Destroy: {TagTimer_Name: Absent, IsGreaterThanZero: false}}}})");
  runFrames(2);
  EXPECT_TRUE(!area.at("Guard").isActive() && area.at("Porter").isActive());
  EXPECT_TRUE(!area.child("Heap") && area.child("Kept") && !area.child("Gone"));
  for (const bool night : {true, false}) {
    Game::InNight_on = night;
    runSeconds(3.1f);
    EXPECT_EQ(area.at("Crater/Glow").isActive(), night);
  }
}

TEST(Warnings, AShutWaySaysSoOnceInSixSecondsAndTheGroundTrembles) {
  startInYard();
  play("at 20 23.5\nwait 0.5");
  spawn("no_exit", {20, 20});
  play(R"(at 20 20
          until text "无法脱离" within 0.5
          at 20 23.5
          wait 4
          at 20 20
          wait 0.2
          expect no text "无法脱离"
          at 20 23.5
          wait 2
          at 20 20
          until text "无法脱离" within 0.5)");
  spawn("{extends: tremors, Map_autoZhendong: {Cd: 2, Roll: 1}}");
  EXPECT_FALSE(runUntil([] { return ShakeCamera::Zhendong; }, 1.9f));
  EXPECT_TRUE(runUntil([] { return ShakeCamera::Zhendong; }, 0.2f));
}
