// The heavy mecha, the honeycomb and its guards.
#include "bosses/EliteMachines.h"

#include "core/yard.h"
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

struct EliteMachines : testing::Test, Arena {
  // The Npc tag alone would let in units that are no guards, so whatever lacks an Npc_FlightGuard
  // is thrown out.
  static std::vector<Object*> guards() {
    std::vector<Object*> units = peekTagged(Tag::Npc);
    std::erase_if(units, [](const Object* unit) { return !unit->find<Npc_FlightGuard>(); });
    return units;
  }

  // Measuring lets a quarter of a second of the game pass. The straight distance covered, times 4,
  // is units per second, so 0.75 units read as 3.
  static float speedOf(const Component& unit) {
    const Vec2 before = unit.object().place();
    runSeconds(0.25f);
    return distance(before, unit.object().place()) * 4;
  }
};

TEST_F(EliteMachines, TheHeavyMechaComesOnJetsAndFiresWhatItHasWithinTwelve) {
  auto& mecha = add<Npc_NrHeavyMecha>("Npc_NrHeavyMecha", {0, 20});
  mecha.object().angle(180);
  runSeconds(1);
  EXPECT_TRUE(mecha.Run_obj->isActive());
  EXPECT_NEAR(speedOf(mecha), 3, 0.1f);

  // With both timers wound to 20, distance is what holds the weapons back: at 14 neither starts,
  // at 7 the salvo does. The place is read anew for each move because the mecha itself travels.
  mecha.salvo.timer = mecha.barrage.timer = 20;
  movePlayer(mecha.object().place() - Vec2{0, 14});
  runFrames(3);
  EXPECT_FALSE(mecha.salvo.on || mecha.barrage.on);
  movePlayer(mecha.object().place() - Vec2{0, 7});
  runSeconds(1.5f);
  EXPECT_FALSE(mecha.Run_obj->isActive());
  EXPECT_TRUE(mecha.salvo.on);
  EXPECT_FALSE(mecha.barrage.on) << "it lasts a second";
  movePlayer(mecha.object().place() - Vec2{0, 14});
  runSeconds(1.1f);
  EXPECT_FALSE(mecha.salvo.on);
}

TEST_F(EliteMachines, TheHeavyMechasLungeStallsOnceAndStopsAtItsPrey) {
  auto& mecha = add<Npc_NrHeavyMecha>("Npc_NrHeavyMecha", {0, 2.8f});
  mecha.object().angle(180);
  mecha.Speed_temp = 0;
  ASSERT_TRUE(runUntil([&] { return mecha.Firing; }, 7));
  EXPECT_TRUE(player().Debuff_Engine_timer == 0);
  runSeconds(0.5f);
  EXPECT_TRUE(player().Debuff_Engine_on);
  // The loss is kept so that the same figure two seconds later shows that the lunge has not struck
  // again.
  const int once = kHealth - player().Hp;
  EXPECT_GT(once, 0);
  EXPECT_LT(length(mecha.object().get<Body>().velocity), 0.5f);
  runSeconds(2);
  EXPECT_FALSE(mecha.Firing);
  EXPECT_EQ(kHealth - player().Hp, once);
}

TEST_F(EliteMachines, TheHoneycombKeepsSixGuardsThatAreWorthNothing) {
  auto& honeycomb = add<Npc_NrHoneycombDefenseMachine>("Npc_NrHoneycombDefenseMachine", {0, 12});
  // At two fifths of full health it rages, and the six guards come between 14 and 17 seconds.
  statsOf(honeycomb).Hp = statsOf(honeycomb).Hp_max * 2 / 5;
  runSeconds(14);
  EXPECT_TRUE(guards().empty());
  runSeconds(3);
  EXPECT_EQ(guards().size(), 6u) << "its rage halves the wait";
  EXPECT_GT(range(honeycomb), 8);

  guards().front()->get<RoleAttributes>().Hp = 0;
  runFrames(2);
  EXPECT_EQ(guards().size(), 5u);
  runSeconds(0.2f);
  EXPECT_EQ(guards().size(), 6u);

  const int gold = secure().getInt("Gold");
  // A Ref, because the guard is destroyed within two frames and the Ref then reads false, where a
  // plain pointer would dangle.
  const Ref<Object> numbed = guards().front();
  numbed->get<RoleAttributes>().State_Inaction = true;
  runFrames(2);
  EXPECT_FALSE(numbed) << "it falls";
  EXPECT_EQ(secure().getInt("Gold"), gold);

  statsOf(honeycomb).Hp = 0;
  runSeconds(1);
  EXPECT_GE(guards().size(), 5u);
}

TEST_F(EliteMachines, OnlyOutdoorsDoAGuardsShotsPassOverWalls) {
  add<Npc_FlightGuard>("Npc_FlightGuard", {0, 4});
  // The wall at y 1.4 lies across the line from the guard at y 4 to the player. It stays for both
  // halves, so InSide_on alone makes the difference.
  spawn("{tag: Scene, layer: 6, body: {kind: static}, collider: {box: [30, 0.5]}}", {0, 1.4f});
  Game::InSide_on = true;
  runSeconds(8);
  EXPECT_EQ(player().Hp, kHealth);
  Game::InSide_on = false;
  runSeconds(8);
  EXPECT_LT(player().Hp, kHealth);
}

}  // namespace
