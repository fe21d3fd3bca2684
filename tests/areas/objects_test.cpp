#include "areas/objects/Apc_NpcMove.h"
#include "areas/objects/Doors.h"
#include "areas/objects/Map_Apc_Open.h"
#include "areas/objects/Scene_DefenseDevice_obj.h"
#include "combat/Buff_EarthquakeUp.h"
#include "core/ShakeCamera.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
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
                        {"door_barred", "Player", true, false, false}}) {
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

TEST_F(WorkingThings, TheFirstAtADoorDecides) {
  plain().setInt("FeederTask_00011_Save", 1);
  Object &door = spawn("door_locked"), &ally = unit({0.6f, -1}, "Apc");
  runSeconds(0.2f);
  movePlayer({-0.6f, -1.2f});
  runSeconds(1);
  destroy(ally);
  runSeconds(3);
  EXPECT_TRUE(door.at("Bar").isActive());
  movePlayer({0, -9});
  runSeconds(2.1f);
  movePlayer({0, -1.2f});
  runSeconds(0.1f);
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

TEST_F(WorkingThings, AnAppearanceRunsItsCaseOnce) {
  struct Case {
    int number, quest, stage;
    bool shows;
    int talk;
  };
  for (const Case& c : {Case{0, 1, 5, true, 0},
                        {77, 1, 5, true, 0},
                        {2, 10, 1, false, 0},
                        {2, 10, 2, true, 100015},
                        {4, 23, 8, true, 100094},
                        {20, 58, 1, true, 100311},
                        {20, 58, 2, true, 0},
                        {21, 58, 4, false, 0},
                        {19, 58, 0, false, 0},
                        {22, 58, 3, true, 100313},
                        {23, 58, 7, true, 100318},
                        {14, 46, 2, true, 0}}) {
    const std::string key = join("FeederTask_", padded(c.quest, 5), "_Save");
    plain().setInt(key, c.stage);
    UI_NpcSay::NpcSay_Num = 0;
    Object& trigger = spawn(join("{Map_Apc_Open: {FeederTask_Save: ", key, ", Tag_TaskNum: ", c.stage,
                                 ", Num: ", c.number, ", Apc_obj: ./Who}, children: {Who: {}}}"));
    runFrames(2);
    EXPECT_TRUE(trigger.get<Map_Apc_Open>().on);
    EXPECT_EQ(trigger.at("Who").isActive(), c.shows) << c.number;
    EXPECT_EQ(UI_NpcSay::NpcSay_Num, c.talk) << c.number;
  }
  EXPECT_EQ(plain().getInt("FeederTask_00046_Save"), 3);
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
