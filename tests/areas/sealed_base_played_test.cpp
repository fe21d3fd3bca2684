// The whole way from the ice to the bottom of the base and back, by the player's own inputs.
#include "areas/objects/Scene_MobileStation_obj.h"
#include "areas/sealed_base_visitor.h"
#include "party/party.h"

namespace {

using Station = Scene_MobileStation_obj;
// The order is the index into Set_obj, so it has to match the platform's own levers.
enum Lever { Turn, Up, Down, Left, Right };

struct SealedBasePlayed : testing::Test, SealedBaseVisitor {
  static Ref<Station> station() {
    // Searched among the root objects, because a platform leaves its area's tree when it moves.
    // The docks are of the same class, and IsMobileStation_obj tells them apart; the result is
    // null where there is no platform.
    for (Object* object : rootObjects())
      if (auto* found = object->find<Station>(); found && found->IsMobileStation_obj) return *found;
    return nullptr;
  }

  static void board(Vec2 dock, int course) {
    read();
    stand(dock);
    play(join("stick ", course, " 1\nwait 3\nstick off\nwait 0.3"));
    ASSERT_TRUE(statsOf(Game::Player_obj)->IsInMobileStation) << "the way onto it is shut";
  }

  // Until it has done all it can.
  static void pull(std::initializer_list<Lever> levers) {
    for (const Lever lever : levers) {
      const Ref<Station> platform = station();
      ASSERT_TRUE(platform);
      const Scene_Use_obj& handle = *platform->Set_obj[lever];
      const Vec2 middle = platform->object().place(), grip = handle.object().place();
      const Vec2 outward = normalized(grip - middle);
      // He stands 1.8 units inside the lever and then walks out to it. With the middle at 0, 0 and
      // the grip at 0, 5, outward is 0, 1 and he starts from 0, 3.2.
      stand(grip - outward * 1.8f);
      // The stick counts its course the other way round from a heading, hence the minus.
      play(join("stick ", -angleBetween(0, heading({}, outward)), " 1\nwait 1.5\nstick off\nkey E\nwait 0.2"));
      ASSERT_TRUE(handle.on) << "lever " << lever;
      // The lever springs back when the platform has finished, so its release marks the end of the
      // move.
      ASSERT_TRUE(runUntil([&] { return !handle.on; }, 40));
      const Vec2 now = platform->object().place();
      // A turn stays on the spot. Any other lever must carry it more than 9 units, or one that
      // sprang back at once would pass for a journey.
      EXPECT_TRUE(lever == Turn || distance(now, middle) > 9) << lever << " ends at " << now.x << ", " << now.y;
    }
  }
  static void turnRound() {
    // Two quarter turns make the half turn that a platform needs before the far dock accepts it
    // and IsUse falls.
    pull({Turn, Turn});
    play("wait 0.2");
    ASSERT_TRUE(station() && !station()->IsUse) << "it has not docked";
  }
};

TEST_F(SealedBasePlayed, FromTheIceToTheBottomAndBack) {
  secure().setInt("Hunter_Lv", 60);
  plain().setInt(kQuest, 3);
  startWithTeam({"Leo"});
  plain().setInt("Chassis1_HpMax_Value", 900'000);
  Game::Game_AllReTurn();
  runSeconds(0.2f);
  // Filled up separately, after the maximum has been raised, so that he survives the whole way
  // down.
  statsOf(Game::Player_obj)->Hp = 900'000;

  play("travel Scene_BartIceField1 OutDian_Scene_BartMilitaryBase1F_To_BartIceField1\nwait 3");
  leave({20, 35.4f}, 0, "Scene_BartMilitaryBase1F");
  // Two presses at the same spot, each moving the quest on by one stage from the 3 set above.
  for (const int stageAfter : {4, 5}) {
    stand({-4.6f, -1});
    play("wait 0.5\nkey E\nwait 0.3");
    read();
    EXPECT_EQ(stage(), stageAfter);
  }
  play("until text \"成功炸开了通道\" within 40");
  leave({0, 9.6f}, 0, "Scene_BartMilitaryBaseB2F");

  // The main lift is dead; the small ones have batteries.
  leave({6, 3.6f}, 0, "Scene_BartMilitaryBase_Lift");
  play("press \"离开电梯\"\nuntil area Scene_BartMilitaryBaseB2F within 10\nwait 3\nkey Tab\nwait 1");
  // Remembered now, because he goes on foot from here and has to find the tank again after the
  // visit to B4F.
  const Vec2 tank = Game::Player_tank_obj_Tag->place();
  ride({-14, 0.6f}, "_HumanLift1", "-4F", "B4F");
  // The panel can be switched on after its machines are mended, so the order within each unit
  // matters.
  for (const char* machine : {"First/Coil", "First/Pipe", "First/Switchgear"}) mend(machine);
  switchOn(part("First/Panel").place(), 3);
  EXPECT_EQ(stage(), 7);
  for (const char* machine : {"Second/Coil", "Second/Shutter", "Second/Pipe"}) mend(machine);
  switchOn(part("Second/Panel").place(), 3);
  EXPECT_EQ(stage(), 9);
  EXPECT_FALSE(Game::LimitOfVision);

  ride({6, -13.8f}, "_Lift", "-2F", "B2F");
  stand(tank - Vec2{0, 2.6f});
  play("stick 0 1\nwait 1.5\nstick off\nkey Tab\nwait 1");
  ASSERT_TRUE(Game::inTank());
  ride({6, 3.6f}, "_Lift", "-5F", "B5F");

  leave({0, 4.6f}, 0, "Scene_BartMilitaryBaseB6F");
  board({0, -14}, 0);
  pull({Up});
  turnRound();
  leave({12, 43.6f}, 0, "Scene_BartMilitaryBaseB7F");
  board({0, -49}, 0);
  pull({Up, Right, Up, Left, Up});
  turnRound();
  leave({12, 43.6f}, 0, "Scene_BartMilitaryBaseB8F");
  switchOn(part("Desk").place(), 4);
  play("wait 4");
  read();
  EXPECT_EQ(part("Platform").scale(), (Vec2{1, 1}));

  // And up again. The platforms have waited, and stand the other way round.
  leave({-6, -16.4f}, 0, "Scene_BartMilitaryBaseB7F");
  board({0, 45}, 180);
  // On the way down it went north, east, north, west, north. Now it faces south, so Up is south,
  // Left is east and Right is west: south, east, south, west, south retraces the same shaft.
  pull({Up, Left, Up, Right, Up});
  turnRound();
  leave({-12, -43.4f}, 0, "Scene_BartMilitaryBaseB6F");
  board({0, 45}, 180);
  pull({Up});
  turnRound();
  leave({-12, -11.4f}, 0, "Scene_BartMilitaryBaseB5F");
  ride({6, -15.4f}, "_Lift", "-2F", "B2F");
  leave({-2, 3.4f}, 0, "Scene_BartMilitaryBase1F");
  leave({0, -11.4f}, 180, "Scene_BartIceField1");
}

}  // namespace
