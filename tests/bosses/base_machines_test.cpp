// The machines of the sealed base. Its script wakes the first; here the tests do.
#include <algorithm>

#include "bosses/story/StoryBoss.h"
#include "combat/fields/Bullet_AThood.h"
#include "combat/shots/Shots.h"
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

TEST_F(DefenceMachine, GivesAWarningOfEachOfItsWeapons) {
  machine->on = true;
  for (const char* warning : {"Turret/Aim", "Turret/Lamps", "Turret/Lanes", "BlastMark"})
    EXPECT_TRUE(comesTrue(600, [&] { return machine->object().at(warning).isActive(); })) << warning;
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
    destroy(*std::exchange(Game::Scene_TagObj, createObject("Area")));
    runSeconds(0.2f);
    EXPECT_FALSE(find("defence_machine_wreck")) << "it follows the player";
    plain().setInt(kState, state);
    Game_EventTimer::Save_BartMilitaryBase_timer = timer;
    const Ref<Object> next = spawn("Npc_Boss_DefenseDevicePaotai", {0, 8});
    runFrames(2);
    EXPECT_EQ(bool(next), state == 0 && timer == 0);
    EXPECT_EQ(find("defence_machine_wreck") == nullptr, bool(next));
  }
}

// ---- the armour ----

struct DefensiveArmour : BaseMachine {
  static constexpr Vec2 kHome{0, 8};
  const Ref<StoryBoss> armour = add<StoryBoss>("Npc_Boss_DefensiveArmor", kHome);

  DefensiveArmour() {
    armour->object().angle(180);
    player().IsInLand = true;
  }

  void wake() {
    statsOf(*armour).BeHit_On = true;
    ASSERT_TRUE(comesTrue(2.2f, [&] { return armour->on; }));
  }
  Vec2 place() const { return armour->object().place(); }
};

TEST_F(DefensiveArmour, CannotBeHurtBeforeItHasGrownAndIsWokenOnlyByAHit) {
  armour->object().localScale(0);
  pass(0.2f);
  EXPECT_TRUE(statsOf(*armour).IsImmune_Hit && !statsOf(*armour).IsImmune_Hit_Tip);
  armour->object().localScale({0.95f, 0.85f});
  pass(0.2f);
  EXPECT_TRUE(statsOf(*armour).IsImmune_Hit);
  armour->object().localScale(0.91f);
  pass(0.2f);
  EXPECT_FALSE(statsOf(*armour).IsImmune_Hit);
  EXPECT_EQ(armour->object().scale().x, 1);

  movePlayer(kHome - Vec2{0, 2});
  armour->object().get<Body>().velocity = {9, 0};
  pass(6);
  EXPECT_TRUE(statsOf(*armour).IsNeutral);
  EXPECT_EQ(place(), kHome);
  wake();
  EXPECT_TRUE(statsOf(*armour).IsInSky);
}

TEST_F(DefensiveArmour, StrafesGrabsStrikesAndBurnsWithinItsTether) {
  wake();
  std::set<int> attacks;
  float furthest = 0;
  comesTrue(90, [&] {
    if (oneIn(600)) movePlayer(kHome + direction(float(randomInt(0, 360))) * 16);
    furthest = std::max(furthest, distance(place(), kHome));
    for (Object* object : rootObjects())
      object->eachBelow<Hit_Obj>([&](const Hit_Obj& blow) { attacks.insert(blow.Atk_Value); });
    return false;
  });
  for (const int attack : {300, 700, 800, 1600}) EXPECT_EQ(attacks.count(attack), 1u) << attack;
  EXPECT_GT(furthest, 2);
  EXPECT_LT(furthest, 15.5f);
  EXPECT_LT(player().Hp, kHealth);
}

TEST_F(DefensiveArmour, HoldsItsPreyWhereItCaughtIt) {
  wake();
  Game::Player_obj->get<Body>().kind = Body::Kind::Dynamic;
  ASSERT_TRUE(comesTrue(60, [] { return player().IsCaught; }));
  const Vec2 caughtAt = Game::Player_obj->place();
  Game::Player_obj->get<Body>().velocity = {5, 0};
  pass(0.5f);
  EXPECT_LT(distance(Game::Player_obj->place(), caughtAt), 0.2f);
  EXPECT_TRUE(comesTrue(4, [] { return !player().IsCaught; }));
}

TEST_F(DefensiveArmour, SlipsAsideFromHeavyShotsOnly) {
  wake();
  for (const int strength : {5, 20}) {
    pass(1);
    ASSERT_TRUE(comesTrue(60, [&] { return !armour->Firing && !statsOf(*armour).Canying_on; }));
    Object& shot =
        spawn("{tag: Apc_Hit, layer: 16, collider: {circle: 0.1, trigger: true}, Hit_Obj: {}, Bullet_Fly: {}}",
              place() + Vec2{1.8f, 0});
    *strengthOf(shot) = strength;
    const bool slips = comesTrue(0.1f, [&] { return length(armour->object().get<Body>().velocity) > 8; });
    EXPECT_EQ(slips, strength == 20);
    destroy(shot);
  }
}

TEST_F(DefensiveArmour, DriftsHomeBeforeItFallsAndShutsTheBaseDown) {
  plain().setInt(kState, 1);
  plain().setInt("FeederTask_00034_Save", 9);
  wake();
  armour->object().place(kHome + Vec2{9, 0});
  statsOf(*armour).Hp = 0;
  pass(2);
  ASSERT_TRUE(armour);
  EXPECT_EQ(plain().getInt(kState), 1);
  EXPECT_TRUE(comesTrue(4, [&] { return !armour; }));
  EXPECT_EQ(plain().getInt(kState), 0);
  EXPECT_EQ(plain().getInt("FeederTask_00034_Save"), 10);
  EXPECT_EQ(plain().getInt("Save_BartMilitaryBase_timer"), 10'800);
  EXPECT_EQ(plain().getInt("Kill_Boss_DefensiveArmor"), 1);

  const Ref<Object> next = spawn("Npc_Boss_DefensiveArmor", kHome);
  runFrames(2);
  EXPECT_FALSE(next);
}

}  // namespace
