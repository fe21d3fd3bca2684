// The heavy machines of the green east.
#include <algorithm>

#include "combat/fields/AThood_obj.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "enemies/machines/MarauderGSeries.h"
#include "enemies/machines/Npc_MarauderAerocraft.h"
#include "support/testing.h"
#include "units/Legs.h"

namespace {

// The lookups search afresh at each call and match on the component a unit carries or on its
// object name. Finding nothing gives a null Ref, so the same call can check that a unit is there
// or that it is gone.
struct LodiaMachines : testing::Test, Arena {
  static Ref<Npc_MarauderAerocraft> aerocraft() {
    for (Object* unit : peekTagged(Tag::Npc))
      if (auto* found = unit->find<Npc_MarauderAerocraft>()) return *found;
    return nullptr;
  }

  static int living(const std::string& name) {
    return int(std::ranges::count_if(peekTagged(Tag::Npc), [&](Object* unit) { return unit->name == name; }));
  }
  static Ref<AThood_obj> wall() {
    for (Object* object : rootObjects())
      if (auto* found = object->find<AThood_obj>()) return *found;
    return nullptr;
  }
  // Weapons are told apart by the attack value of their blows. Reading the map with [] inserts a 0
  // for a value that did not occur, so a silent weapon compares as zero.
  static std::map<int, int> byAttack(const std::vector<Blow>& blows) {
    std::map<int, int> counts;
    for (const Blow& blow : blows) ++counts[blow.attack];
    return counts;
  }

  // Reads every line at once.
  static void passReading(float seconds, auto until) {
    // At 60 frames a second, 45 seconds allow at most 2700 frames. Running out of them fails the
    // check at the end but does not stop the calling test.
    for (int frame = 0; frame < int(seconds * 60) && !until(); ++frame) {
      UI_NpcSay::NpcSay_on = false;
      runFrames(1);
    }
    EXPECT_TRUE(until());
  }
};

TEST_F(LodiaMachines, TheHelicopterCarriesItsLoadAwayAndShootsOnlyUntilThen) {
  const Ref<Object> load = spawn("{RoleAttributes: {Name: 伤员}}", {3, 0});
  Npc_MarauderAerocraft::sendFor(*load, 0);
  const Ref<Npc_MarauderAerocraft> machine = aerocraft();
  const Vec2 from = machine->object().place();
  // The load lies at x = 3, so the machine must start 30 away on both axes; the absolute values
  // accept any of the four corners.
  EXPECT_EQ((Vec2{std::abs(from.x - 3), std::abs(from.y)}), (Vec2{30, 30}));

  passReading(45, [&] { return !load; });
  EXPECT_EQ(UI_NpcSay::PasserbySay, "（伤员被带上了掠夺者直升机）");
  EXPECT_LT(player().Hp, kHealth);
  EXPECT_LT(Game::BulletTime, 0.1f);

  runSeconds(1);  // for what is in the air
  // Health and gold are noted only after the extra second, so that bullets fired before the pickup
  // cannot spoil the comparison.
  const int health = player().Hp, gold = secure().getInt("Gold");
  passReading(60, [&] { return !machine; });
  EXPECT_EQ(player().Hp, health);
  EXPECT_EQ(secure().getInt("Gold"), gold) << "nobody is paid for one that got away";
}

TEST_F(LodiaMachines, AHelicopterThatIsShotDownPaysAndIsReplacedWhileItsLoadWaits) {
  Object& load = spawn("{}", {3, 0});
  // The switch is turned off on the first machine, yet 15000 gold is expected when it falls: this
  // payment does not hang on Reward_on.
  statsOf(Npc_MarauderAerocraft::sendFor(load, 0)).Reward_on = false;
  for (int shotDown = 1; shotDown <= 2; ++shotDown) {
    runSeconds(2.5f);
    EXPECT_EQ(UI_NpcSay::PasserbySay, "（掠夺者直升机出现了）");
    // Without clearing the text, the second round would pass on the message left over from the
    // first.
    UI_NpcSay::PasserbySay.clear();
    UI_NpcSay::NpcSay_on = false;
    statsOf(*aerocraft()).Hp = 0;
    runFrames(2);
    EXPECT_EQ(plain().getInt("Kill_MarauderAerocraft"), shotDown);
    EXPECT_EQ(secure().getInt("Gold"), 15000 * shotDown);
    ASSERT_TRUE(aerocraft());
    // The replacement must be after the same load, not merely exist.
    EXPECT_EQ(aerocraft()->Set_ToPos_obj, load);
  }
  runSeconds(3);
  // With the load gone there is nothing left to fetch, so the next loss brings no replacement.
  destroy(load);
  runFrames(2);
  statsOf(*aerocraft()).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(aerocraft());
}

TEST_F(LodiaMachines, TheBattleTanksWeaponsEachHaveTheirRangeAndTheirRack) {
  auto& tank = add<Npc_MarauderTankG>("Npc_MarauderTankG", {0, 12});
  statsOf(tank).Debuff_Engine(1e6f, false, true);
  // One round in each store limits the first nine seconds to a single shell of 800 and a single
  // salvo of four missiles of 1200.
  tank.shells.Bullet_temp = tank.salvos.Bullet_temp = 1;
  const auto atTwelve = byAttack(watch(9));
  EXPECT_EQ(atTwelve, (std::map<int, int>{{800, 1}, {1200, 4}})) << "one shell, and a missile from each tube";

  tank.belt.Bullet_temp = 30;
  // The tank stands at y = 12, so this brings the gap down to 8, where the belt gun joins in.
  movePlayer({0, 4});
  auto atEight = byAttack(watch(6));
  EXPECT_EQ(atEight[100], 30);
  EXPECT_EQ(tank.belt.Bullet_temp, 0);
  // An empty belt stays silent for these 18 seconds and is filled during the 12 that follow.
  EXPECT_EQ(byAttack(watch(18))[100], 0);
  EXPECT_GT(byAttack(watch(12))[100], 10) << "the sixth look at the belt fills it";
  EXPECT_GT(byAttack(watch(10))[800], 0);
}

TEST_F(LodiaMachines, TheBattleTankRenewsItsWallAndItsCrewJumpsOut) {
  auto& tank = add<Npc_MarauderTankG>("Npc_MarauderTankG", {0, 25});
  ASSERT_TRUE(wall());
  EXPECT_EQ(wall()->Hp, 200);
  destroy(wall()->object());
  runFrames(2);
  ASSERT_TRUE(wall());
  EXPECT_EQ(wall()->object().place(), tank.object().place());

  statsOf(tank).Reward_on = false;
  statsOf(tank).Hp = 0;
  runFrames(2);
  EXPECT_EQ(living("Npc_PredatorScience1"), 4);
  EXPECT_EQ(secure().getInt("Gold"), 0);
  runFrames(2);
  // The wall is still found after its tank is gone, but with no Hp left.
  EXPECT_EQ(wall()->Hp, 0) << "nobody keeps it up";
}

TEST_F(LodiaMachines, ThePioneerKeepsItsFrontToTheEnemyWhileItBacksAway) {
  auto& mecha = add<Npc_MarauderArmorG>("Npc_MarauderArmorG", {0, 12});
  statsOf(mecha).Debuff_Engine(1e6f, false, true);
  runSeconds(2);
  const auto speedAt = [&](float gap) {
    // The player is put straight below the mecha, which places him at an angle of 180. Half a
    // second of movement times two gives units per second, positive while the gap closes.
    movePlayer(mecha.object().place() - Vec2{0, gap});
    runSeconds(1.1f);  // its finder looks once a second
    const float before = range(mecha);
    runSeconds(0.5f);
    return (before - range(mecha)) * 2;
  };
  EXPECT_NEAR(speedAt(12), 1, 0.05f);
  // The same gap of 7 gives two answers: coming from 12 the mecha still advances, coming from 3 it
  // still retreats. The order of these calls therefore matters.
  EXPECT_NEAR(speedAt(7), 1, 0.05f);
  EXPECT_NEAR(speedAt(3), -0.8f, 0.05f);
  EXPECT_NEAR(speedAt(7), -0.8f, 0.05f);
  EXPECT_NEAR(std::abs(angleBetween(180, mecha.object().angle())), 0, 1);

  movePlayer({0, -500});
  runSeconds(6);
  const Vec2 stalled = mecha.object().place();
  runSeconds(2);
  EXPECT_EQ(mecha.object().place(), stalled) << "a failed engine keeps it from going home";
}

TEST_F(LodiaMachines, NoBuffStrengthensThePioneersShellAndNothingOfItStays) {
  auto& mecha = add<Npc_MarauderArmorG>("Npc_MarauderArmorG", {0, 6});
  // The buff doubles the 80 of the lighter weapon to 160, while the shell must stay at 1200.
  statsOf(mecha).AtkRateUp(1, 60, "test");
  const auto blows = byAttack(watch(12.5f));
  EXPECT_TRUE(blows.contains(160) && !blows.contains(80));
  EXPECT_EQ(blows.at(1200), 1);

  const Ref<Object> foot = mecha.object().get<Legs>().Jiao_obj[0];
  ASSERT_TRUE(foot);
  // The foot has no parent, so destroying the mecha's own hierarchy would not take it along; it
  // has to be removed separately.
  EXPECT_EQ(foot->parent(), nullptr);
  statsOf(mecha).Hp = 0;
  runFrames(1);
  EXPECT_FALSE(foot);
}

}  // namespace
