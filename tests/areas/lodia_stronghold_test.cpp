// The raiders' stronghold at Lodia: its locks, and the climb up its turning ladder.
#include "areas/lodia/Map_LodiaPredator.h"
#include "areas/lodia/Map_LodiaPredator_RotateLadder.h"
#include "dialogue/visiting.h"
#include "hero/on_foot.h"

namespace {

constexpr const char *kLocks = "LodiaPredatorDoor_state", *kCassiaQuest = "FeederTask_00037_Save";

struct TurningLadder : testing::Test {
  void SetUp() override {
    startOnFoot();
    UI_fire::m_FPS = 0;  // nobody but those whom a test asks for
  }

  static Map_LodiaPredator_RotateLadder& enter(bool fromTheRoof = false) {
    play(join("travel Scene_LodiaPredator_RotateLadder OutDian_Scene_LodiaPredator_", fromTheRoof ? "Top" : "2F_Centre",
              "_To_LodiaPredator_RotateLadder"));
    return Game::Scene_TagObj->get<Map_LodiaPredator_RotateLadder>();
  }

  // Up the ladder, or down.
  static void climb(int steps) {
    for (; steps != 0; steps -= steps > 0 ? 1 : -1) {
      Game::Player_obj->place(rotated(Game::Player_obj->place(), steps > 0 ? 90 : -90));
      runFrames(2);
    }
  }

  static void pass(float seconds) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      if (UI_NpcSay::NpcSay_on && frame % 10 == 0) play("key Space");
      hunter().stats().Hp = hunter().Human_HpMax;
      runFrames(1);
    }
  }
};

TEST_F(TurningLadder, IsClimbedAgainstTheClockByQuarterTurns) {
  const auto& ladder = enter();
  EXPECT_EQ(ladder.LadderNum_value, 0);
  EXPECT_TRUE(ladder.Door0_obj->isActive() && !ladder.Door6_obj->isActive());
  climb(4);
  EXPECT_EQ(ladder.LadderNum_value, 4);
  EXPECT_EQ(ladder.LadderNum_Now, 1);
  EXPECT_FALSE(ladder.Door0_obj->isActive());
  Game::Player_obj->place(-Game::Player_obj->place());
  runFrames(2);
  EXPECT_EQ(ladder.LadderNum_value, 4) << "right across counts nothing";
  climb(-5);
  EXPECT_EQ(ladder.LadderNum_value, 0);
  EXPECT_EQ(ladder.LadderNum_Now, 0);
  climb(23);
  EXPECT_EQ(ladder.LadderNum_value, 22);
  EXPECT_TRUE(ladder.Door6_obj->isActive());
}

TEST_F(TurningLadder, BeginsAtTheDoorThatHeCameThrough) {
  const auto& ladder = enter(true);
  EXPECT_EQ(ladder.LadderNum_value, 22);
  EXPECT_EQ(ladder.LadderNum_Now, 6);
}

TEST_F(TurningLadder, WhoeverIsLeftBehindIsOutOfSightAndComesAfterHim) {
  const auto& ladder = enter();
  climb(5);
  const Ref<Object> raider =
      spawn("{tag: Npc, body: {mass: 5}, collider: {circle: 0.3}, RoleAttributes: {UserType: Npc, Hp: 99, Hp_max: 99}}",
            Game::Player_Pos);
  runFrames(3);
  climb(1);
  EXPECT_TRUE(raider->isActive());
  climb(3);
  EXPECT_FALSE(raider->isActive());
  pass(31);
  ASSERT_TRUE(raider->isActive());
  EXPECT_LT(distance(raider->place(), ladder.Npc_PosBehind->place()), 1);
}

TEST_F(TurningLadder, WhileCassiaIsChasedTheMachineShutsHimInUntilItFalls) {
  plain().setText(kLocks, "0010");
  plain().setInt(kCassiaQuest, 3);
  for (const char* lieutenant : {"Greg", "Lolotte", "Clara"}) plain().setInt(join("Kill_", lieutenant), 1);
  enter();
  pass(2);
  EXPECT_EQ(plain().getText(kLocks), "00000");

  const auto machines = present<RoleAttributes>([](const auto& unit) { return unit.Hp_max == 70'000; });
  ASSERT_EQ(machines.size(), 1u);
  RoleAttributes& machine = machines.front()->get<RoleAttributes>();
  EXPECT_TRUE(machine.IsNeutral) << "it is far below";
  pass(65);
  EXPECT_FALSE(machine.IsNeutral);
  machine.Hp = 0;
  pass(1);
  EXPECT_EQ(plain().getInt(kCassiaQuest), 4);
  EXPECT_EQ(plain().getText(kLocks), "00100");
  EXPECT_EQ(plain().getInt("Kill_RotateLadderDefenseRobot"), 1);
}

}  // namespace
