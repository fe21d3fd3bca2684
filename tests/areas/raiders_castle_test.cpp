// The raiders' castle: who sets off its alarm, who answers it, and what silences it.
#include "areas/ur/Map_UrPredator.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/input.h"
#include "hero/on_foot.h"

namespace {

constexpr const char *kGrounds = "Scene_UrPredator", *kPowerFloor = "Scene_UrPredatorB1F";
constexpr const char *kFromUr = "OutDian_Scene_UR_To_UrPredator",
                     *kFromTheKeep = "OutDian_Scene_UrPredator1F_To_UrPredator",
                     *kDownTheWestRamp = "OutDian_Scene_UrPredator1F_To_UrPredatorB1F1";
int& shutDown = Game_EventTimer::Event_UrPredator_Find_Timer;

// The garrison is away. Nobody reads what is announced.
struct RaidersCastle : testing::Test {
  void SetUp() override {
    plain().setInt("Chassis1_HpMax_Value", 900'000);
    plain().setInt("Hp", 900'000);
  }

  static Object& enter(const std::string& area, const std::string& arrival, Vec2 place) {
    play(join("travel ", area, ' ', arrival, "\nat ", place.x, ' ', place.y));
    Game::Scene_TagObj->at("Spawns").activate(false);
    for (const Ref<Object>& unit : findTagged(Tag::Npc)) destroy(unit);
    pass(0.1f);
    return *Game::Scene_TagObj;
  }

  static void pass(float seconds) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      if (UI_NpcSay::NpcSay_on && frame % 10 == 0) play("key Space");
      runFrames(1);
    }
  }

  static std::vector<Ref<Object>> soldiers() {
    std::vector<Ref<Object>> found = findTagged(Tag::Npc);
    std::erase_if(found, [](const Ref<Object>& unit) { return !unit->get<RoleAttributes>().IsKeepFight; });
    return found;
  }
  static Ref<Object> standIn(Vec2 place) {
    return spawn("{tag: Npc, body: {kind: kinematic}, collider: {circle: 0.3}, RoleAttributes: {Hp: 99, Hp_max: 99}}",
                 place);
  }
};

TEST_F(RaidersCastle, TheMastSeesMachinesWithinTheYellowLine) {
  startInYard();
  enter(kGrounds, kFromUr, {0, 37});
  pass(7);
  EXPECT_FALSE(Map_UrPredator::IsFind) << "beyond the line";
  shutDown = 100;
  play("at 0 33");
  pass(4);
  EXPECT_FALSE(Map_UrPredator::IsFind) << "without power";
  shutDown = 0;
  pass(4);
  EXPECT_TRUE(Map_UrPredator::IsFind);
}

TEST_F(RaidersCastle, ASoldierComesEveryThreeSecondsUntilTwelveAreOut) {
  startInYard();
  enter(kGrounds, kFromUr, {0, 44});
  Map_UrPredator::IsFind = true;
  pass(10);
  EXPECT_NEAR(soldiers().size(), 3, 1);
  pass(36);
  EXPECT_EQ(soldiers().size(), 12u);
  destroy(soldiers().front());
  pass(4);
  EXPECT_EQ(soldiers().size(), 12u);
}

TEST_F(RaidersCastle, TheWarShipComesOnceLeavesWoundedAndStaysForWhoComesOutOfTheKeep) {
  const auto ship = []() -> Object& { return Game::Scene_TagObj->at("WarShip"); };
  startInYard();
  enter(kGrounds, kFromUr, {0, 44});
  Map_UrPredator::IsFind = true;
  pass(90);
  ASSERT_TRUE(Map_UrPredator::WarShip_on && ship().isActive());
  const Vec2 berth = ship().place();
  enter(kGrounds, kFromTheKeep, {0, 44});
  EXPECT_LT(distance(ship().place(), berth), 1);

  RoleAttributes& hull = ship().at("Hull").get<RoleAttributes>();
  hull.Hp = hull.Hp_max / 2;
  pass(4);
  EXPECT_TRUE(Map_UrPredator::WarShip_Out && hull.IsInvincible);
  EXPECT_EQ(hull.Hp, 160'000);
  pass(60);
  EXPECT_FALSE(ship().isActive());
  enter(kGrounds, kFromTheKeep, {0, 44});
  EXPECT_FALSE(Map_UrPredator::IsFind || Map_UrPredator::WarShip_on || ship().isActive());
}

TEST_F(RaidersCastle, BelowGroundItTakesTwoToMakeANoise) {
  startInYard();
  enter(kPowerFloor, kDownTheWestRamp, {-14, 4});
  standIn({-14, 0});
  pass(4);
  EXPECT_FALSE(Map_UrPredator::IsFind);
  standIn({-14, 8});
  pass(3);
  EXPECT_TRUE(Map_UrPredator::IsFind);
  pass(3);
  ASSERT_FALSE(soldiers().empty());
  EXPECT_LT(distance(soldiers().front()->place(), Game::Player_Pos), 6) << "out of the nearest hatch";
}

TEST_F(RaidersCastle, WithoutItsPowerSourceItIsDeafForTwoHours) {
  startInYard();
  Object& floor = enter(kPowerFloor, kDownTheWestRamp, {-16, 12});
  const Ref<Object> near = standIn({0, 8}), far = standIn({16, -12});
  const auto isRoused = [](const Ref<Object>& unit) { return unit->get<RoleAttributes>().IsKeepFight; };
  RoleAttributes& power = floor.at("Power").get<RoleAttributes>();
  EXPECT_EQ(power.Hp, 30'000);
  pass(2);
  power.BeHit_On = true;
  pass(2);
  EXPECT_TRUE(isRoused(near) && !isRoused(far));

  power.Hp = 0;
  power.BeHit_On = true;
  pass(0.2f);
  EXPECT_NEAR(shutDown, 7200, 60);
  EXPECT_TRUE(isRoused(far));
  enter(kPowerFloor, kDownTheWestRamp, {-16, 12});
  EXPECT_EQ(Game::Scene_TagObj->at("Power").get<RoleAttributes>().Hp, 0);
}

// By input alone, reading whatever is said to him.
void walk(std::initializer_list<Vec2> way) {
  for (const Vec2 goal : way)
    for (int frame = 0; distance(Game::Player_Pos, goal) > 0.4f && !Game::InTown; ++frame) {
      ASSERT_FALSE(Game::Dead || frame > 60 * 60) << "at " << Game::Player_Pos.x << ", " << Game::Player_Pos.y;
      if (UI_NpcSay::NpcSay_on && frame % 30 == 0) play("key Space");
      input::feed::stick(normalized(goal - Game::Player_Pos));
      runFrames(1);
    }
  input::feed::stick({});
}

TEST(RaidersCastlePlayed, AManOnFootSilencesTheSirenBeforeItSounds) {
  startOnFoot();
  play("travel Scene_UrPredator OutDian_Scene_UR_To_UrPredator\nwait 1.2");
  walk({{8, 42}, {24, 37}, {30.5f, 32.5f}, {30.5f, 27}, {24, 22}, {20.5f, 18}, {10, 17}, {10, 20}});
  play("until area Scene_UrPredator1F within 10\nwait 2");
  walk({{0, -4}, {-4, -1}, {-15, -1}, {-16.5f, 3}, {-16.5f, 11}});
  play("until area Scene_UrPredatorB1F within 10\nwait 2");
  walk({{-14, 4}, {-13, 0}});
  constexpr int kSword = 8;
  arm(kSword);
  for (int blow = 0; blow < 100 && shutDown < 1; ++blow) {
    ASSERT_NO_FATAL_FAILURE(walk({{-3, 0}}));
    play("stick 90 0.2\nkey K 0.6\nstick off\nwait 0.1");
  }
  EXPECT_GT(shutDown, 0);
  EXPECT_FALSE(Map_UrPredator::IsFind);
}

}  // namespace
