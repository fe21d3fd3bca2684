// The raiders' stronghold at Lodia: its locks, and the climb up its turning ladder.
#include <functional>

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

TEST_F(TurningLadder, LeavesNothingBehind) {
  plain().setInt(kCassiaQuest, 3);
  enter();
  pass(12);
  play("travel Scene_TestYard OutDian_Test");
  for (const Object* left : rootObjects()) EXPECT_NE(left->name, "Arm");
  EXPECT_TRUE(findTagged(Tag::Npc).empty());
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

// ---- the locks ----

TEST(StrongholdLocks, AreWorkedInTheWingsAndShownInTheHall) {
  startOnFoot();
  plain().setText(kLocks, "1");  // from another hand
  const auto part = [](const char* area, const char* arrival, const char* panel) -> Scene_Device& {
    play(join("travel Scene_LodiaPredator_", area, " OutDian_Scene_", arrival));
    runFrames(2);
    return Game::Scene_TagObj->at(panel).get<Scene_Device>();
  };
  Scene_Device& right = part("1F_Right", "LodiaPredator_1F_Centre_To_LodiaPredator_1F_Right", "Ramp/Lock");
  EXPECT_EQ(plain().getText(kLocks), "10000");
  right.setSwitch(1, false);
  right.Check_on = true;
  runFrames(2);
  EXPECT_EQ(plain().getText(kLocks), "11000");

  part("1F_Centre", "LodiaSeaside3_To_LodiaPredator_1F_Centre", "Vault/Left");
  for (const char* panel : {"Vault/Left", "Vault/Right"})
    EXPECT_FALSE(Game::Scene_TagObj->at(panel).get<Scene_Device>().isSwitchedOn(1)) << panel;
  Map_LodiaPredator::release(Map_LodiaPredator::LeftWing, false);
  runFrames(2);
  EXPECT_EQ(plain().getText(kLocks), "01000") << "the panel must not write its old state back";
  EXPECT_TRUE(Game::Scene_TagObj->at("Vault/Left").get<Scene_Device>().isSwitchedOn(1));
}

// ---- played by input alone, with a launcher that kills at once ----

struct CassiaPlayed : testing::Test {
  void SetUp() override {
    secure().setInt("Hunter_Lv", Player_1::kTopLevel);
    startOnFoot();
    plain().setFloat("Human_Weapon_1_AtkRate", 1e5f);
    plain().setInt("Human_Weapon_1_Mp", 0);
    arm(Player_1::kRocketLauncher);
  }

  // Lets everybody finish meanwhile.
  static void runOn(float seconds, const std::function<bool()>& holds, Vec2 way = {}) {
    for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) {
      if (UI_NpcSay::NpcSay_on && frame % 20 == 0) play("key Space");
      input::feed::stick(way);
      runFrames(1);
    }
    input::feed::stick({});
  }

  // Through a gate that lies in this direction.
  static void go(Vec2 from, Vec2 way, const std::string& area) {
    closeTips();
    runOn(5, [] { return false; });
    play(join("at ", from.x, ' ', from.y));
    runOn(
        10, [&] { return standsIn("Scene_" + area); }, way);
    ASSERT_TRUE(standsIn("Scene_" + area));
  }

  // Shoots at whoever comes, and lets everybody finish.
  static void fightUntil(const std::function<bool()>& holds, float seconds) {
    for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) {
      ASSERT_FALSE(Game::Dead);
      if (frame % 20 == 0) play(UI_NpcSay::NpcSay_on ? "key Space" : "key K");
      input::feed::key(Key("J"), !UI_NpcSay::NpcSay_on);
      runFrames(1);
    }
    input::feed::key(Key("J"), false);
    EXPECT_TRUE(holds());
  }

  static void release(const char* lock) {
    closeTips();
    ASSERT_TRUE(stepUpTo(Game::Scene_TagObj->at(lock)));
    play(
        "key E\nuntil text \"是否进入操作？\" within 1\nwait 0.2\npress \"是的\"\nwait 0.3\npress \"关闭\"\nwait "
        "0.3\nkey Escape\nwait 0.3");
  }
};

TEST_F(CassiaPlayed, FromTheAlarmToTheRoof) {
  const auto stage = [](int reached) { return [reached] { return quest(37) == reached; }; };
  play("travel Scene_LodiaSeaside3 OutDian_Scene_LodiaSeaside2_To_LodiaSeaside3");
  go({0, 23}, {0, 1}, "LodiaPredator_1F_Centre");
  overhear();
  go({-14.8f, -3}, {-1, 0}, "LodiaPredator_1F_Left");
  overhear();
  EXPECT_EQ(quest(37), 3);
  for (const char* lieutenant : {"Lolotte", "Clara"}) {
    const std::string kills = join("Kill_", lieutenant);
    play("at 2.4 0.6");
    fightUntil([&] { return plain().getInt(kills) == 1; }, 60);
  }

  go({-15, -7.8f}, {0, -1}, "LodiaPredator_1F_Centre");
  go({14.8f, -3}, {1, 0}, "LodiaPredator_1F_Right");
  release("Ramp/Lock");
  go({10, 6.2f}, {0, 1}, "LodiaPredator_2F_Centre");
  release("Ladder/Lock");
  go({0, 8}, {0, 1}, "LodiaPredator_RotateLadder");
  fightUntil(stage(4), 150);

  const auto& ladder = Game::Scene_TagObj->get<Map_LodiaPredator_RotateLadder>();
  while (ladder.LadderNum_value < Map_LodiaPredator_RotateLadder::kTopStep) TurningLadder::climb(1);
  go({-3.6f, 6.2f}, {-0.5f, 0.87f}, "LodiaPredator_Top");
  play("at 0 0");
  fightUntil(stage(5), 150);
  EXPECT_EQ(secure().getInt("Items_MaraudersIDCassia"), 1);
}

}  // namespace
