// The war colossus: how it wakes, what its five turrets do, and what the recorder makes of it.
#include <algorithm>

#include "core/yard.h"
#include "enemies/arena.h"

namespace {

// The empty Npc_all object is spawned first, so every test here has it in the scene before any
// enemy is added.
struct Colossus : testing::Test, Arena {
  Colossus() { spawn("{Npc_all: {}}"); }

  // Looks through root objects only and returns the first of that name, or null, so a test can use
  // the result as a check that the thing exists.
  static Object* unit(const std::string& name) {
    const auto all = rootObjects();
    const auto found = std::ranges::find(all, name, [](const Object* object) { return object->name; });
    return found == all.end() ? nullptr : *found;
  }
  static Object* awake() { return unit("Npc_Boss_WarColossus"); }

  // It stands still, so that the distance stays.
  Enemy& face(float range) {
    // The player stands at the origin and angle 0 points up the y axis, so a body at {0, range}
    // turned to 180 looks straight at him. The turrets are turned as well, so that no test has to
    // wait for them to swing round first.
    Enemy& colossus = add("Npc_Boss_WarColossus", {0, range});
    colossus.Speed_temp = 0;
    colossus.object().angle(180);
    for (const char* turret : {"Silos", "Stunner", "FrontGun", "HeavyGun"}) colossus.object().at(turret).angle(180);
    return colossus;
  }
};

TEST_F(Colossus, WakesForWhoeverComesNearWhileTheTowerSends) {
  const Ref<Object> sleeper = spawn("Npc_Boss_WarColossus_Wait", {0, 18});
  runSeconds(7);
  EXPECT_FALSE(awake()) << "nothing calls it";
  plain().setInt("SpaceObservationTower_on", 1);
  // This leaves 21 between the two, and the later move to the origin leaves 18, so the waking
  // distance must lie between those figures.
  movePlayer({0, -3});
  runSeconds(7);
  EXPECT_FALSE(awake()) << "nobody is near";

  movePlayer({0, 0});
  const float asItLay = sleeper->angle();
  // Waking takes between 4.9 and 6.4 seconds. The earlier waits of 7 seconds are longer than that,
  // so an absent colossus there was not merely late.
  runSeconds(4.9f);
  EXPECT_TRUE(sleeper);
  ASSERT_TRUE(runUntil(awake, 1.5f));
  EXPECT_LT(distance(awake()->place(), {0, 18}), 0.1f);
  EXPECT_LT(std::abs(angleBetween(awake()->angle(), asItLay)), 1);
}

TEST_F(Colossus, SleepsOnlyInTheGreatDesertWhileItIsRecordedAgain) {
  plain().setInt("FeederTask_00046_Save", 8);
  for (const auto& [area, isThere] : {std::pair{"Scene_CarlaDesert4", true}, {"Scene_UrDesert", false}}) {
    Game::TagScene_ID = area;
    const Ref<Object> sleeper = spawn("Npc_Boss_WarColossus_Wait", {0, 30});
    runFrames(2);
    // The Ref turns false once its object is gone, so two frames are enough to see whether the
    // sleeper removed itself.
    EXPECT_EQ(bool(sleeper), isThere) << area;
    destroy(sleeper);
  }
}

TEST_F(Colossus, ItsTurretsKeepTheirOwnPaceWhileTheBodyTurnsBelowThem) {
  Object& colossus = face(20).object();
  // The player is at about 180 degrees, so each turret has 179 to go and none can arrive and stop
  // within the three seconds measured.
  colossus.angle(1);  // and all that stands on it
  const std::pair<const char*, int> paces[] = {{"Stunner", 10}, {"FrontGun", 15}, {"HeavyGun", 20}};
  for (const auto& [turret, pace] : paces) colossus.at(turret).angle(1);
  runSeconds(3);
  // The body must turn further than the fastest turret, which covers 3 * 20 = 60 degrees. Turrets
  // carried along by the body would miss their expected 30, 45 and 60.
  EXPECT_GT(std::abs(angleBetween(colossus.angle(), 1)), 80);
  for (const auto& [turret, pace] : paces)
    EXPECT_NEAR(std::abs(angleBetween(colossus.at(turret).angle(), 1)), 3 * pace, 2) << turret;
}

TEST_F(Colossus, ItsHeavyGunShowsItsLineAndThrowsAtWhoeverIsNear) {
  struct Case {
    float range;
    int shell, blast;
  };
  // A shell of 0 marks the close case: no shell blow is expected, the Landing mark shows instead,
  // and the blast is the stronger one.
  for (const auto& [range, shell, blast] : {Case{12, 2200, 11000}, {4.5f, 0, 17000}}) {
    Object& colossus = face(range).object();
    const Object& line = colossus.at("HeavyGun/Muzzle/LineTag");
    ASSERT_TRUE(runUntil([&] { return line.isActive(); }, 18));
    EXPECT_EQ(colossus.at("HeavyGun/Muzzle/Landing").isActive(), shell == 0);
    // The line must give fair warning: no blast in the first 2.8 seconds after it lights up, then
    // exactly one within the next 2.
    const auto early = watch(2.8f);
    EXPECT_EQ(std::ranges::count(early, blast, &Blow::attack), 0);
    const auto blows = watch(2);
    EXPECT_EQ(std::ranges::count(blows, blast, &Blow::attack), 1) << range;
    EXPECT_TRUE(shell == 0 || std::ranges::count(blows, shell, &Blow::attack) == 1) << range;
    EXPECT_FALSE(line.isActive());
    destroy(colossus);
    runFrames(2);
  }
}

TEST_F(Colossus, ItsPipesFireFiveVolleysAndItsSilosEmptyInTurn) {
  face(14);
  std::set<Ref<Object>> bolts, missiles;
  // 370 steps of 6 frames are 37 seconds at 60 frames a second. A shot is seen in several steps,
  // and the sets count it once.
  for (int tenth = 0; tenth < 370; ++tenth) {
    runFrames(6);
    for (const Object* shot : rootObjects()) {
      if (shot->name == "colossus_bolt") bolts.insert(shot);
      if (shot->name == "colossus_missile") missiles.insert(shot);
    }
  }
  EXPECT_EQ(bolts.size(), 25u);
  EXPECT_GT(missiles.size(), 0u);
  // A remainder would mean that a salvo had been cut short or that a silo had been skipped.
  EXPECT_EQ(missiles.size() % 8, 0u) << "one from each silo";
}

TEST_F(Colossus, IsRecordedCallsTheShipsHuntersAndBreaksTheRecorder) {
  constexpr const char* kStage = "FeederTask_00046_Save";
  constexpr const char* kProgress = "Items_SancheilRecorder_value";
  const auto progress = [] { return plain().getInt(kProgress); };
  Enemy& colossus = face(9);

  plain().setInt(kStage, 6);
  runSeconds(20);
  EXPECT_EQ(progress(), 0) << "without the recorder";
  secure().setInt("Items_SancheilRecorder", 1);
  plain().setInt(kProgress, 99);
  EXPECT_TRUE(runUntil([&] { return progress() == 100; }, 60));

  plain().setInt(kStage, 8);
  plain().setInt(kProgress, 48);
  // At 13 away the recording still advances from 48 to 52, but no tank comes. Moving in to 6
  // brings both, so the call depends on distance as well as on progress.
  movePlayer(colossus.object().place() - Vec2{0, 13});
  EXPECT_TRUE(runUntil([&] { return progress() == 52; }, 120));
  EXPECT_FALSE(unit("Apc_MeskoTank_1")) << "too far away";
  movePlayer(colossus.object().place() - Vec2{0, 6});
  EXPECT_TRUE(runUntil([&] { return unit("Apc_MeskoTank_1") && unit("Apc_ElonTank_1"); }, 60));

  // With the recorder owned and the stage at 8, the death moves the stage to 9, marks the recorder
  // as damaged, stuns the player's electronics and removes both helpers.
  statsOf(colossus).Hp = 0;
  runFrames(3);
  EXPECT_EQ(plain().getInt(kStage), 9);
  EXPECT_TRUE(plain().getText("Items_SancheilRecorder_tip").ends_with("已损坏"));
  EXPECT_TRUE(player().Debuff_Emp_on);
  EXPECT_FALSE(unit("Apc_MeskoTank_1") || unit("Apc_ElonTank_1"));
}

TEST_F(Colossus, ItsFallAloneMovesNothing) {
  plain().setInt("FeederTask_00046_Save", 8);
  Enemy& colossus = face(12);
  // The recorder is not handed out in this test, so the kill is counted while the stage stays
  // where it was.
  statsOf(colossus).Hp = 0;
  runFrames(3);
  EXPECT_EQ(plain().getInt("FeederTask_00046_Save"), 8);
  EXPECT_EQ(plain().getInt("Kill_Boss_WarColossus"), 1);
}

}  // namespace
