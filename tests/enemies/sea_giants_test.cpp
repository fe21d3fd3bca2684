// The raiders' boats and the two great things that roam the seas.
#include <algorithm>

#include "bosses/story/SeaGiant.h"
#include "enemies/arena.h"
#include "enemies/creatures/Gulls.h"
#include "support/testing.h"

namespace {

const std::string kWarShip = "Npc_Boss_MarauderWarShip", kWhale = "Npc_Boss_MothershipWhale";

struct SeaGiants : testing::Test, Arena {
  SeaGiants() {
    // In both texts the 1 stands in the second place, which makes this sea the home of both
    // giants. A roamer spawned in another scene removes itself, so the tests need the two to
    // match.
    Game::TagScene_ID = "Scene_RockSea1";
    plain().setText("Show_TagSceneID_MarauderWarShip", "010000");
    plain().setText("Show_TagSceneID_MothershipWhale", "010000");
  }

  // Units are matched by the Name in their RoleAttributes, not by the object's name. The Refs turn
  // false when a unit is destroyed, so they can be kept across frames.
  static std::vector<Ref<Object>> named(const std::string& name) {
    std::vector<Ref<Object>> units;
    for (const Ref<Object>& unit : findTagged(Tag::Npc))
      if (const auto* stats = unit->find<RoleAttributes>(); stats && stats->Name == name) units.push_back(unit);
    return units;
  }

  static long countOf(const std::vector<Blow>& blows, int attack) {
    return std::ranges::count(blows, attack, &Blow::attack);
  }

  static SeaGiant& wokenWhale() {
    SeaGiant& whale = add<SeaGiant>(kWhale, {0, 15});
    statsOf(whale).BeHit_On = true;
    return whale;
  }

  // The dummy counts as a ship until the whale has gone down.
  static void lureUnder(const SeaGiant& whale) {
    for (int frame = 0; frame < 40 * 60 && !statsOf(whale).IsHide; ++frame) {
      // The flag is set anew before each frame, because a single setting is not relied on to last.
      player().IsInWater = true;
      runFrames(1);
    }
    // A failed assertion here leaves only this helper; the calling test goes on.
    ASSERT_TRUE(statsOf(whale).IsHide);
  }
};

TEST_F(SeaGiants, AQuarterOfTheAreasHoldARoamerAndAtLeastOne) {
  // The number is a quarter rounded down, but at least one: 3 areas give 0 and so 1, 8 give 2, 13
  // give 3.
  for (const auto& [areas, holding] : {std::pair{3, 1}, {8, 2}, {13, 3}}) {
    RoamingScene roaming;
    roaming.key = "Show_TagSceneID_MarauderWarShip";
    for (int i = 0; i < areas; ++i) roaming.Show_TagScene.push_back(join("Sea", i));
    // The stored text is too short for each of the cases. One mark is too many for 3 areas, two
    // are right for 8 and are padded with zeros, and 13 areas need a third.
    plain().setText(roaming.key, "11");
    const auto holds = [&](const std::string& area) { return roaming.isHeldBy(area); };
    EXPECT_EQ(std::ranges::count_if(roaming.Show_TagScene, holds), holding);
    EXPECT_EQ(int(plain().getText(roaming.key).size()), areas);
    if (holding == 2) {
      EXPECT_EQ(plain().getText(roaming.key), "11000000") << "a choice that fits is kept";
    }
  }
}

TEST_F(SeaGiants, ARoamerIsOnlyInItsSeaAndMovesOnWhenSunk) {
  Game::TagScene_ID = "Scene_FogSea1";
  const Ref<Object> elsewhere = spawn(kWarShip, {0, 20});
  runFrames(2);
  EXPECT_FALSE(elsewhere);

  Game::TagScene_ID = "Scene_RockSea1";
  const Ref<Enemy> ship = add(kWarShip, {0, 20});
  // Every place is marked on purpose, so a single 1 afterwards shows that the sinking chose anew.
  // The whale's text must stay as it was.
  plain().setText("Show_TagSceneID_MarauderWarShip", "111111");
  statsOf(*ship).Hp = 0;
  runSeconds(1);
  // The wreck is still there after one second and gone after six.
  EXPECT_TRUE(ship);
  EXPECT_EQ(std::ranges::count(plain().getText("Show_TagSceneID_MarauderWarShip"), '1'), 1);
  EXPECT_EQ(plain().getText("Show_TagSceneID_MothershipWhale"), "010000");
  runSeconds(5);
  EXPECT_FALSE(ship);
}

TEST_F(SeaGiants, TheWarShipUsesEveryWeaponAndKeepsAtMostFiveBoats) {
  add(kWarShip, {0, 20}).Speed_temp = 0;
  const std::vector<Blow> blows = watch(70);
  EXPECT_GT(countOf(blows, 1000), 10);
  // Over the 70 seconds this weapon comes to three rounds of eight blows, the next one to two
  // rounds of two.
  EXPECT_EQ(countOf(blows, 1500), 3 * 8);
  EXPECT_EQ(countOf(blows, 4000), 2 * 2);
  EXPECT_EQ(countOf(blows, 3000), 6);
  EXPECT_EQ(countOf(blows, 2000), 1);
  EXPECT_EQ(named("掠夺者动力艇").size(), 2u);
  runSeconds(180);
  // Two boats in the first 70 seconds would make about seven in 250, so five shows that the limit
  // holds.
  EXPECT_EQ(named("掠夺者动力艇").size(), 5u);
}

TEST_F(SeaGiants, TheWhaleSleepsUntilHitAndThenNursesItsFlyers) {
  const Ref<SeaGiant> whale = add<SeaGiant>(kWhale, {0, 15});
  // The whale ignores a player 15 away for 25 seconds; only the hit set below wakes it, and its
  // flyers are out within three seconds.
  EXPECT_TRUE(watch(25).empty());
  statsOf(*whale).BeHit_On = true;
  runSeconds(3);
  ASSERT_EQ(named("歼击海鸥").size(), 4u);
  EXPECT_EQ(named("海龟直升机").size(), 1u);

  const Ref<Object> gull = named("歼击海鸥").front();
  RoleAttributes& wounded = gull->get<RoleAttributes>();
  wounded.Hp = wounded.Hp_max / 3;
  destroy(named("海龟直升机").front());
  // The lost helicopter is not replaced at once: it is still missing after 55 seconds and back
  // after 100. In the same time the wounded gull is healed to its full Hp.
  runSeconds(55);
  EXPECT_TRUE(named("海龟直升机").empty());
  runSeconds(45);
  EXPECT_EQ(named("海龟直升机").size(), 1u);
  EXPECT_TRUE(wounded.IsImmune_Hit);
  EXPECT_EQ(wounded.Hp, wounded.Hp_max);

  statsOf(*whale).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(whale);
  // When the whale dies, its gull must lose both its immunity and its place to return to, yet it
  // stays in the air.
  EXPECT_FALSE(wounded.IsImmune_Hit || gull->get<Gull>().ToPos_obj);
  EXPECT_TRUE(wounded.IsInSky);
}

TEST_F(SeaGiants, TheWhaleStrikesOnceWhereItsPreyLayAndComesUpThere) {
  const SeaGiant& whale = wokenWhale();
  movePlayer({3, 2});
  lureUnder(whale);
  // The prey is moved only after the whale has gone down, so a strike at (3, 2) shows that it
  // remembered the place and did not follow.
  movePlayer({20, 2});
  const std::vector<Blow> blows = watch(19.5f);
  // Each of the three attack values may occur once, so one dive is one strike.
  for (const int attack : {350'000, 120'000, 60'000}) EXPECT_EQ(countOf(blows, attack), 1);
  EXPECT_LT(distance(whale.object().place(), {3, 2}), 0.5f);
  EXPECT_FALSE(statsOf(whale).IsHide || statsOf(whale).IsImmune_Hit || statsOf(whale).IsNeutral);
}

TEST_F(SeaGiants, AWhaleThatLosesItsPreyUnderWaterComesUp) {
  const SeaGiant& whale = wokenWhale();
  lureUnder(whale);
  runSeconds(2);
  // At 200 away the prey is out of reach two seconds into the dive. The whale must end it, give up
  // hiding and immunity, and have its collider running again.
  movePlayer({200, 0});
  runSeconds(6);
  EXPECT_FALSE(statsOf(whale).IsHide || statsOf(whale).IsImmune_Hit);
  EXPECT_TRUE(whale.object().get<Collider>().isRunning());
}

}  // namespace
