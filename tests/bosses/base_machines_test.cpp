// The machines of the sealed base. Its script wakes the first; here the tests do.
#include "bosses/story/StoryBoss.h"
#include "combat/Bullet_AThood.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

constexpr const char* kState = "BartMilitaryBase_state";

struct BaseMachine : testing::Test, Arena {
  BaseMachine() { Game::InSide_on = true; }

  static Object* find(const std::string& name) {
    const auto objects = rootObjects();
    const auto found = std::ranges::find(objects, name, [](const Object* object) { return object->name; });
    return found == objects.end() ? nullptr : *found;
  }

  // Nobody reads what is said.
  static bool comesTrue(float seconds, auto holds) {
    for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) {
      UI_NpcSay::NpcSay_on = false;
      runFrames(1);
    }
    return holds();
  }
  static void pass(float seconds) {
    comesTrue(seconds, [] { return false; });
  }
};

// ---- the defence machine ----

struct DefenceMachine : BaseMachine {
  const Ref<StoryBoss> machine = add<StoryBoss>("Npc_Boss_DefenseDevicePaotai", {0, 8});

  bool isPlateUp(Vec2 side) const {
    bool isUp = false;
    machine->object().eachBelow<Bullet_AThood>([&](const Bullet_AThood& plate) {
      const Vec2 from = machine->object().place();
      isUp |= plate.object().isActive() && isWithinAngle(side, plate.object().place() - from, 20);
    });
    return isUp;
  }
  RoleAttributes& vent(int number) const { return machine->object().at(join("Vent", number)).get<RoleAttributes>(); }

  // Until it breathes out the cold again. Gives its reach.
  float nextBlast() const {
    const auto blast = [] {
      for (const Object* object : rootObjects())
        if (object->name.starts_with("cold_blast")) return object->get<Collider>().radius();
      return 0.f;
    };
    comesTrue(40, [&] { return blast() == 0; });
    comesTrue(600, [&] { return blast() > 0; });
    return blast();
  }
};

TEST_F(DefenceMachine, SleepsBehindAllItsPlatesUntilItIsSwitchedOnAndWhenItsPreyIsFar) {
  pass(8);
  EXPECT_TRUE(isPlateUp({0, 1}) && isPlateUp({0, -1}) && statsOf(*machine).IsImmune_Hit);
  EXPECT_EQ(player().Hp, kHealth);

  machine->on = true;
  machine->object().at("Turret").angle(180);
  EXPECT_TRUE(comesTrue(20, [] { return player().Hp < kHealth; }));
  EXPECT_FALSE(statsOf(*machine).IsImmune_Hit);
  EXPECT_FALSE(isPlateUp({0, -1})) << "it fires to the front";
  EXPECT_TRUE(isPlateUp({0, 1}));

  movePlayer({0, -4.7f});
  pass(2);
  EXPECT_FALSE(machine->on);
  EXPECT_TRUE(isPlateUp({0, -1}) && statsOf(*machine).IsImmune_Hit);
}

TEST_F(DefenceMachine, EveryVentThatIsLostWeakensItsBlastUntilItHasNone) {
  machine->on = true;
  int number = 0;
  for (const float reach : {9.f, 7.5f, 6.f, 4.5f}) {
    ASSERT_EQ(nextBlast(), reach);
    ASSERT_TRUE(vent(++number).IsImmune_Hit) << "it opens only after a while";
    ASSERT_TRUE(comesTrue(12, [&] { return !vent(number).IsImmune_Hit; }));
    vent(number).Hp = 0;
    comesTrue(1, [&] { return !vent(number).On; });
  }
  EXPECT_EQ(nextBlast(), 0);
  EXPECT_TRUE(machine->on);
}

TEST_F(DefenceMachine, LeavesAWreckThatStaysUntilTheBaseStartsAgain) {
  statsOf(*machine).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(machine);
  EXPECT_EQ(plain().getInt(kState), 1);
  ASSERT_TRUE(find("defence_machine_wreck"));

  for (const auto& [state, timer] : {std::pair{1, 0}, {0, 60}, {0, 0}}) {
    destroy(*find("defence_machine_wreck"));
    plain().setInt(kState, state);
    Game_EventTimer::Save_BartMilitaryBase_timer = timer;
    const Ref<Object> next = spawn("Npc_Boss_DefenseDevicePaotai", {0, 8});
    runFrames(2);
    EXPECT_EQ(bool(next), state == 0 && timer == 0);
    EXPECT_EQ(find("defence_machine_wreck") == nullptr, bool(next));
  }
}

}  // namespace
