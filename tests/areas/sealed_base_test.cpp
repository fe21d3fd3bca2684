// The base under the ice: platforms that carry, and what its script does floor by floor.
#include "areas/bart/Map_BartMilitaryBase.h"
#include "areas/objects/Doors.h"
#include "areas/objects/Scene_Device.h"
#include "areas/objects/Scene_JopUse_obj.h"
#include "areas/objects/Scene_MobileStation_obj.h"
#include "bosses/story/StoryBoss.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "hero/on_foot.h"

namespace {

using Station = Scene_MobileStation_obj;

// A shaft that runs north from one dock to another, and a platform at the first.
struct MobileStation : testing::Test {
  // Where the platform's middle rests at either end. The docks stand 5 units further out, at -5
  // and 13, just inside the wall.
  static constexpr float kSouth = 0, kNorth = 8;

  void SetUp() override {
    startOnFoot();
    spawn(
        "{tag: Scene_bian, layer: 7, collider: {wall: [[-5.3, -5.3], [5.3, -5.3], [5.3, 13.3], [-5.3, 13.3], [-5.3, "
        "-5.3]],"
        " thickness: 0.4}}");
    station = spawn("mobile_station").get<Station>();
    southDock = spawn("station_dock", {0, kSouth - 5}).get<Station>();
    northDock = spawn("station_dock", {0, kNorth + 5}, 180).get<Station>();
    runSeconds(0.5f);
  }

  // Sets the lever as if it had been used, without walking the hunter to it. Lever 0 turns, 1
  // drives ahead and 2 drives back.
  void pull(int lever) { station->Set_obj[lever]->on = true; }
  bool standsAt(float y) const { return std::abs(station->object().place().y - y) < 0.1f; }
  bool rides() const { return hunter().stats().IsInMobileStation; }

  Ref<Station> station, southDock, northDock;
};

TEST_F(MobileStation, HoldsItsLoadUntilItStandsExactlyAtADock) {
  // A dock's box bars the way while no platform stands there ready, and is inactive when one does.
  EXPECT_FALSE(southDock->Box_obj->isActive()) << "it stands there";
  EXPECT_TRUE(northDock->Box_obj->isActive());
  EXPECT_TRUE(rides());
  // Past the rail, which should bring him back to less than 4 from the middle. The same is tried
  // below between the docks.
  hunter().object().place({5.6f, 1});
  runSeconds(0.2f);
  EXPECT_LT(hunter().object().place().x, 4) << "he has been thrown over the rail";
  hunter().object().place({});

  pull(1);
  runSeconds(2);
  EXPECT_TRUE(southDock->Box_obj->isActive());
  EXPECT_NEAR(hunter().object().place().y, station->object().place().y, 0.1f) << "left behind";
  // Letting go of the lever halts the platform halfway.
  station->Set_obj[1]->on = false;
  hunter().object().place({9, 4});
  runSeconds(0.2f);
  EXPECT_LT(hunter().object().place().x, 4) << "also while it stands between the docks";

  pull(1);
  runSeconds(6);
  EXPECT_TRUE(standsAt(kNorth)) << station->object().place().y;
  // Arriving is not enough to dock: it still faces the way it came, so it stays in use and the box
  // stays up.
  EXPECT_TRUE(station->IsUse && northDock->Box_obj->isActive()) << "its tread shows the other way";
  EXPECT_FALSE(station->Set_obj[1]->on);

  for (int quarter = 0; quarter < 2; ++quarter) {
    pull(0);
    runSeconds(1);
    pull(2);
    runSeconds(0.1f);
    // The quarter turn is not over after one second, so the other lever must spring back. The 8.5
    // seconds below let the turn finish before the next one.
    EXPECT_FALSE(station->Set_obj[2]->on) << "not during a turn";
    runSeconds(8.5f);
  }
  EXPECT_FALSE(station->IsUse || northDock->Box_obj->isActive());
  // At y = 17, four units beyond the northern dock, he is off the platform and no longer counts as
  // a rider.
  hunter().object().place({0, kNorth + 9});
  runSeconds(0.2f);
  EXPECT_FALSE(rides());
}

TEST_F(MobileStation, OutlivesItsAreaAndLetsEverybodyGo) {
  pull(1);
  runSeconds(1);
  // On the move the platform belongs to no area, so a change of area does not take it away by
  // itself. It must vanish all the same and leave its rider alive.
  EXPECT_EQ(station->object().parent(), nullptr);
  play("travel Scene_TestYard OutDian_Test");
  EXPECT_FALSE(station);
  EXPECT_FALSE(rides());
  EXPECT_TRUE(hunter().object().isActive());
}

TEST_F(MobileStation, ATankLeftOnItWaitsWhereItStartsNextTime) {
  // The short wait lets the platform take the tank on before it sets off.
  Game::Player_tank_obj_Tag->place({1, 1});
  runSeconds(0.2f);
  pull(1);
  runSeconds(2);
  EXPECT_EQ(plain().getInt("MobileStation_PlayerTankIsIn"), 1);
  // The tank began at y = 1, so more than 3 shows that the stored place follows the ride.
  EXPECT_GT(plain().getFloat("save_Tank_y"), 3);
  station->Set_obj[1]->on = false;
  runFrames(2);

  Object& next = spawn("mobile_station", {40, 0});
  runSeconds(0.5f);
  // The new platform uses up the mark as it fetches the tank, so the tank is not moved a second
  // time.
  EXPECT_EQ(plain().getInt("MobileStation_PlayerTankIsIn"), 0);
  EXPECT_LT(distance(Game::Player_tank_obj_Tag->place(), next.place()), 1);
}

struct SealedBase : testing::Test {
  void SetUp() override { startInYard(); }

  static Map_BartMilitaryBase& enter(const std::string& floor, const std::string& from, int stage) {
    // Stored before the journey, so that the floor's script finds the stage when it starts. For
    // "1F" from "BartIceField1" the way in is OutDian_Scene_BartIceField1_To_BartMilitaryBase1F.
    // The returned map lasts until the next journey.
    plain().setInt("FeederTask_00034_Save", stage);
    const std::string base = "BartMilitaryBase";
    play(join("travel Scene_", base, floor, " OutDian_Scene_", from, "_To_", base, floor));
    return Game::Scene_TagObj->get<Map_BartMilitaryBase>();
  }
  static int stage() { return plain().getInt("FeederTask_00034_Save"); }
  // Time stands still while something is said.
  static void pass(float seconds) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      // Space is pressed on every twentieth frame, three times a second, while somebody speaks.
      // Frames spent on talk count towards the seconds too, so a long conversation leaves less
      // time for the game.
      if (UI_NpcSay::NpcSay_on && frame % 20 == 19) play("key Space");
      runFrames(1);
    }
  }
};

TEST_F(SealedBase, OneChargeSetsOffAllAndOpensThePassage) {
  Map_BartMilitaryBase& base = enter("1F", "BartIceField1", 0);
  EXPECT_TRUE(base.Obj_1F_DoorClose->isActive());
  // Stands for one charge being shot; the others are left to the script.
  destroy(base.Effect_Baozha_pos_obj[2]);
  runSeconds(2);
  EXPECT_EQ(stage(), Map_BartMilitaryBase::kBlasting);
  EXPECT_TRUE(shows("谁干的"));
  pass(25);
  EXPECT_EQ(stage(), Map_BartMilitaryBase::kOpen);
  EXPECT_EQ(plain().getInt("FeederTask_00035_Save"), 1);
  EXPECT_TRUE(base.Obj_1F_DoorOpen->isActive() && !base.Obj_1F_DoorClose->isActive());
}

TEST_F(SealedBase, TheSecondPowerUnitBringsBackTheLight) {
  // Both orders are played, since they pass through different stages: 7 when the first unit runs
  // alone, 8 when the second does, 9 when both do.
  for (const bool firstFirst : {true, false}) {
    Map_BartMilitaryBase& base = enter("B4F", "BartMilitaryBase_Lift", Map_BartMilitaryBase::kOpen);
    const auto start = [](Scene_Device& panel, const std::vector<Ref<Scene_JopUse_obj>>& repairs) {
      EXPECT_FALSE(panel.Is_on);
      // Starts at 1: the entry at 0 is not needed for the panel to come on.
      for (std::size_t i = 1; i < repairs.size(); ++i) repairs[i]->Finish = true;
      pass(2);
      EXPECT_TRUE(panel.Is_on);
      for (int number = 1; number <= 3; ++number) panel.setSwitch(number, true);
      pass(2);
      // Once its three switches are set, the panel takes no more input.
      EXPECT_FALSE(panel.CanSet);
    };
    const auto startFirst = [&] { start(*base.Device_obj_1_4F, base.DeviceJobUse_obj_1_4F); };
    const auto startSecond = [&] { start(*base.Device_obj_2_4F, base.DeviceJobUse_obj_2_4F); };
    firstFirst ? startFirst() : startSecond();
    EXPECT_EQ(stage(), firstFirst ? 7 : 8);
    EXPECT_TRUE(Game::LimitOfVision);
    firstFirst ? startSecond() : startFirst();
    EXPECT_EQ(stage(), 9);
    EXPECT_FALSE(Game::LimitOfVision);
    // Leaves the base, so that the next round enters a fresh floor.
    play("travel Scene_TestYard OutDian_Test");
  }
}

TEST_F(SealedBase, TheMachineSleepsUntilItsGateOpens) {
  Map_BartMilitaryBase& base = enter("B3F", "BartMilitaryBase_Lift", 9);
  const auto machine = [] {
    for (Object* unit : peekTagged(Tag::Npc))
      if (auto* boss = unit->find<StoryBoss>()) return boss;
    // Throws instead of returning null, because the checks below read the result directly.
    throw std::runtime_error("the hall is empty");
  };
  EXPECT_FALSE(base.DoorByTagObj_obj->on || machine()->on);
  play("at 0 -3\nwait 1");
  EXPECT_TRUE(base.DoorByTagObj_obj->on && machine()->on);
  pass(1);
  // Going back out shuts the gate and puts the machine to sleep again.
  play("at 0 -19\nwait 4");
  EXPECT_FALSE(base.DoorByTagObj_obj->on || machine()->on);
}

TEST_F(SealedBase, APlatformWaitsWhereThePlayerComesIn) {
  // Kept as a Ref to the object, not through the map, which is replaced by the second visit.
  const Ref<Object> above = enter("B6F", "BartMilitaryBaseB5F", 9).MobileStation_obj_6F;
  EXPECT_EQ(above->place(), (Vec2{0, -6.8f}));
  const Ref<Object> below = enter("B6F", "BartMilitaryBaseB7F", 9).MobileStation_obj_6F;
  EXPECT_EQ(below->place(), (Vec2{0, 37.6f}));
  // Coming from below, he finds it at the far dock and already turned half round, so it counts as
  // docked.
  EXPECT_EQ(below->angle(), 180);
  EXPECT_FALSE(below->get<Station>().IsUse);
}

}  // namespace
