// The sand ship in the desert: where it goes, whom it answers, and who gets in and out.
#include <algorithm>

#include "areas/carla/Map_Utatok.h"
#include "combat/fields/Bullet_Gravity.h"
#include "dialogue/visiting.h"
#include "enemies/arena.h"

namespace {

constexpr const char* kQuest = "FeederTask_00046_Save";

struct SandShip : testing::Test, Arena {
  Ref<Map_Utatok> ship;

  void SetUp() override {
    spawn("{Npc_all: {}}");
    // Well beyond the 61 units at which a caller is lost, so a test that wants the ship to notice
    // him has to move him nearer.
    movePlayer({0, 80});
  }

  void launch(Vec2 place = {}, float angle = 0) {
    // The place has to be stored before the spawn, because the ship takes its position from these
    // values when it starts.
    plain().setFloat("Utatok_Pos_x", place.x);
    plain().setFloat("Utatok_Pos_y", place.y);
    plain().setFloat("Utatok_Rot_z", angle);
    ship = spawn("Town_Utatok").get<Map_Utatok>();
    runFrames(2);
  }

  Object& hull() const { return ship->object(); }
  bool isUp() const { return ship->Town_obj->isActive(); }
  bool isOpen() const { return ship->Door_on_obj->isActive(); }
  Vec2 seen(const Object& thing) const { return hull().toLocal(thing.place()); }

  static bool comesTrue(float seconds, auto holds) {
    // The condition is tested before each frame, so one that holds already costs no time. Thirty
    // seconds are at most 1800 frames.
    for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) runFrames(1);
    return holds();
  }
  static Object& parkTank(Vec2 place) {
    return spawn("{tag: Player, layer: 20, body: {drag: 5}, collider: {circle: 0.7}, RoleAttributes: {}}", place);
  }
};

TEST_F(SandShip, BeginsInItsDesertAndStaysThereUnderTheSand) {
  // Spawned without launch, so no place is stored first and the ship begins where it does by
  // itself.
  ship = spawn("Town_Utatok").get<Map_Utatok>();
  runFrames(2);
  EXPECT_LT(distance(hull().place(), {50, 17}), 0.1f);
  EXPECT_NEAR(hull().angle(), 70, 0.5f);
  runSeconds(300);
  EXPECT_FALSE(isUp());
  // The tag tells the two states apart: SceneEdge below the sand, Scene once it is up.
  EXPECT_EQ(hull().tag(), Tag::SceneEdge);
  EXPECT_GT(distance(hull().place(), {50, 17}), 2);
  EXPECT_TRUE((Rect{-74, -49, 148, 98}.contains(hull().place())));
  // The stored place may lag behind the moving hull, hence the wide margin.
  EXPECT_NEAR(plain().getFloat("Utatok_Pos_x"), hull().place().x, 16);
}

TEST_F(SandShip, ComesToWhoeverCallsItAndOpensOnlyBeforeItsBow) {
  launch();
  movePlayer({19, 0});
  Map_Utatok::Use_on = true;
  runFrames(1);
  EXPECT_TRUE(Map_Utatok::Link_on);
  runSeconds(1.7f);
  EXPECT_TRUE(isUp());
  EXPECT_EQ(hull().tag(), Tag::Scene);
  EXPECT_FALSE(ship->Stop);

  // It has to turn round, and to come five units nearer.
  ASSERT_TRUE(comesTrue(30, [&] { return isOpen(); }));
  // In the hull's own frame the bow is at bearing 0, however far the ship has turned. The guest
  // must be within 14.1 units and 10.5 degrees to either side of it.
  const Vec2 guest = hull().toLocal(Game::Player_Pos);
  EXPECT_LE(length(guest), 14.1f);
  EXPECT_LE(std::abs(angleBetween(0, heading({}, guest))), 10.5f);

  // However long it was under way, it waits for half a minute.
  runSeconds(29);
  // Still open after 29 seconds and shut after 32: the two checks bracket the half minute.
  EXPECT_TRUE(isOpen());
  runSeconds(3);
  EXPECT_FALSE(isOpen() || isUp() || Map_Utatok::Link_on || Map_Utatok::Use_on);
}

TEST_F(SandShip, LosesWhoeverGoesTooFar) {
  launch();
  Map_Utatok::Use_on = true;
  // No frame runs between the call and this move, so the ship first sees him at 59 units, not at
  // 80. The limit lies between 59 and 61.
  movePlayer({0, 59});
  runFrames(3);
  EXPECT_TRUE(Map_Utatok::Link_on);
  movePlayer({0, 61});
  runFrames(2);
  EXPECT_FALSE(Map_Utatok::Link_on || Map_Utatok::Use_on);
}

TEST_F(SandShip, OnlyHaltsOnClearGround) {
  launch();
  Object& rock = spawn("{tag: Scene, collider: {circle: 0.5}}", {0, 1});
  // Puts the ship straight into its halt, without a caller. Stop, Door_open and Sneak_on have to
  // change together before the next frame.
  ship->Stop = ship->Door_open = true;
  ship->Sneak_on = false;
  for (int second = 0; second < 12; ++second) {
    // Put back under the hull every second, so that neither can drift away from the other. Twelve
    // seconds without opening, against 3.5 once the rock is gone, show that the rock is what holds
    // it up.
    rock.place(hull().place());
    runSeconds(1);
  }
  EXPECT_TRUE(isUp() && !isOpen());
  destroy(rock);
  runSeconds(3.5f);
  EXPECT_TRUE(isOpen());
}

TEST_F(SandShip, CarriesOffWhoeverStandsOnItWhenItSurfaces) {
  launch();
  // The ship is launched at the origin with angle 0, so these places are at first also places on
  // its hull.
  const Vec2 places[] = {{0.1f, -4}, {3, 0}, {-2.5f, 4}, {1, -12}, {0.3f, 4}};
  std::vector<Ref<Object>> tanks;
  for (const Vec2 place : places) tanks.push_back(parkTank(place));
  ship->Stop = true;
  ship->Sneak_on = false;
  runSeconds(4);
  for (const Ref<Object>& tank : tanks) {
    // A tank may end up between the walls, but its middle must not be inside one. The message
    // gives hull coordinates, as the ship may have moved.
    const auto holds = [&](const Ref<Collider>& wall) { return wall->contains(tank->place()); };
    EXPECT_TRUE(std::ranges::none_of(ship->Town_Collider, holds)) << seen(*tank).x << ' ' << seen(*tank).y;
  }
}

TEST_F(SandShip, ItsStormKnowsItsFriends) {
  const auto side = [&](int stage, int cards) {
    plain().setInt(kQuest, stage);
    secure().setInt("Items_UtatokID", cards);
    launch();
    // Copied into a string, because the ship is destroyed before the name is returned. The two
    // frames after that let it go before the next launch.
    const std::string name = ship->SandStorm_obj->get<Bullet_Gravity>().Name;
    destroy(hull());
    runFrames(2);
    return name;
  };
  EXPECT_EQ(side(8, 0), Side::All);
  // Stage 9 alone turns the storm to the side of the hunters; its neighbours 8 and 10 give All
  // again, and the card gives Apc.
  EXPECT_EQ(side(9, 0), Side::Npc);
  EXPECT_EQ(side(10, 0), Side::All);
  EXPECT_EQ(side(22, 1), Side::Apc);
}

TEST_F(SandShip, SendsItsHuntersWhoOpenItWhenTheyAreBeaten) {
  plain().setInt(kQuest, 9);
  launch();
  movePlayer({18, 0});
  runSeconds(10);
  const std::vector<Ref<Object>> hunters = findTagged(Tag::Npc);
  // Must hold before hunters[0] and hunters[1] are read below.
  ASSERT_EQ(hunters.size(), 2u);
  for (const Ref<Object>& tank : hunters) tank->get<RoleAttributes>().Hp = 1000;
  // A Ref turns false once its object is gone. The list is taken beforehand, so hunters sent later
  // cannot be mistaken for these two.
  EXPECT_TRUE(comesTrue(40, [&] { return !hunters[0] && !hunters[1]; }));
  EXPECT_TRUE(isOpen());

  runSeconds(45);  // nobody has gone in: they come again
  EXPECT_EQ(findTagged(Tag::Npc).size(), 2u);
}

TEST_F(SandShip, WaitsForItsGuestAsLongAsHeLivesThere) {
  plain().setInt(kQuest, 10);
  launch();
  // Three times the half minute it grants a caller, and nobody has called: the stage alone keeps
  // it open. From 22 on it leaves within 33 seconds.
  runSeconds(90);
  EXPECT_TRUE(isUp() && isOpen());
  plain().setInt(kQuest, 22);
  runSeconds(33);
  EXPECT_FALSE(isUp() || isOpen());
  EXPECT_TRUE(ship->Tip_obj->isActive());  // from now on the map shows it
}

// From wherever he touches its hull, with an engine that labours.
TEST(SandShipStorm, LetsWhoeverSteersAwayGo) {
  startInYard();
  plain().setInt(kQuest, 10);
  plain().setFloat("Utatok_Pos_x", 0);
  plain().setFloat("Utatok_Pos_y", -45);
  plain().setInt("Chassis1_HpMax_Value", 900'000);
  Game::Game_AllReTurn();
  play("travel Scene_CarlaDesert4 OutDian_Scene_Carla_To_CarlaDesert4\nwait 8");
  readOn();
  const Vec2 middle = present<Bullet_Gravity>([](const Bullet_Gravity&) { return true; }).at(0)->place();
  for (const int body : {kOwnTank, kHunter}) {
    // The second round begins with the stick still pushed outwards from the first, so it is let go
    // before he changes bodies.
    if (Game::User_Num != body) play("stick off\nkey Tab\nwait 1");
    ASSERT_EQ(Game::User_Num, body);
    for (const float bearing : {0, 90, 225}) {
      const Vec2 outward = direction(bearing);
      // Set down 16 units out and steered inwards for 15 seconds, he is pressed against the hull
      // before he tries to get away.
      Game::Player_obj->place(middle + outward * 16);
      input::feed::stick(-outward);
      runSeconds(15);
      input::feed::stick(outward);
      RoleAttributes& own = Game::Player_obj->get<RoleAttributes>();
      for (int second = 0; second < 30; ++second) {
        // Refilled every second so that he outlives the half minute, while Sp is held at zero
        // throughout.
        own.Hp = own.Hp_max;
        own.Sp = 0;
        runSeconds(1);
      }
      EXPECT_GT(distance(Game::Player_Pos, middle), 15) << "body " << body << ", bearing " << bearing;
    }
  }
}

}  // namespace
