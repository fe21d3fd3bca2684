/*
 * Runs the same checks of drops, stun and slowing on an ant, a tank and a boss, each named by the
 * test parameter. The movement tests get a unit already under way from hunter and compare the
 * ground it covers with travel before and after a debuff.
 */
#include "enemies/arena.h"
#include "items/Game_Items.h"
#include "support/testing.h"

namespace {

// What must hold for a creature, a machine and a boss alike.
struct AnyEnemy : testing::TestWithParam<const char*>, Arena {
  static Enemy& hunter() {
    Object& unit = spawn(GetParam(), {0, 12}, 180);
    unit.get<RoleAttributes>().Reward_on = false;  // or a boss would stop the world to introduce itself
    runSeconds(1.5f);
    return unit.get<Enemy>();
  }
  static float travel(const Enemy& enemy, float seconds) {
    const Vec2 from = enemy.object().place();
    runSeconds(seconds);
    return distance(from, enemy.object().place());
  }
};

TEST_P(AnyEnemy, LeavesItsDrops) {
  openBag();
  Enemy& enemy = add(GetParam(), {0, 60});
  enemy.drops = {{.item = "Items_Scrap", .count = 2, .most = 4}};
  statsOf(enemy).Hp = 0;
  runFrames(1);
  // The count may be anything from 2 to 4, hence 3 with a margin of 1.
  EXPECT_NEAR(Game_Items::GetNum("Items_Scrap"), 3, 1);
}

TEST_P(AnyEnemy, StandsStillWhileItIsStunned) {
  Enemy& enemy = hunter();
  EXPECT_GT(travel(enemy, 0.5f), 0.2f);
  statsOf(enemy).Debuff_Freeze(5);
  // Two frames let the debuff take hold, so that the measured stretch is wholly under it.
  runFrames(2);
  EXPECT_LT(travel(enemy, 0.5f), 0.01f);
}

TEST_P(AnyEnemy, IsSlowed) {
  Enemy& enemy = hunter();
  const float usual = travel(enemy, 0.2f);
  statsOf(enemy).Debuff_Move(0.6f, 5, false, true, "test", 0);
  runFrames(2);
  // A slowdown of 0.6 leaves 0.4 of the usual way.
  EXPECT_NEAR(travel(enemy, 0.2f) / usual, 0.4f, 0.1f);
}

INSTANTIATE_TEST_SUITE_P(Kinds, AnyEnemy, testing::Values("Npc_ant_1", "Npc_tank_4", "Npc_Boss_StarAnt"));

}  // namespace
