#include <algorithm>

#include "combat/aim/Find_FollowTagObj.h"
#include "enemies/arena.h"
#include "party/allies/AlliedTank.h"
#include "support/testing.h"

namespace {

struct Allies : testing::Test, Arena {
  Allies() { movePlayer({0, -30}); }

  static RoleAttributes& addFoe(Vec2 place, bool flies = false, const std::string& name = "靶子") {
    auto& foe = spawn("{tag: Npc, body: {kind: kinematic}, collider: {circle: 0.6}, RoleAttributes: {}}", place)
                    .get<RoleAttributes>();
    foe.Input(UnitKind::Npc, name, "", kHealth, false, false, true, flies, 2, 0, 0, 0, 0);
    Game::Npc_all.push_back(foe.object());
    return foe;
  }

  static AlliedTank& addStanding(const std::string& unit) {
    auto& tank = add<AlliedTank>(unit, {0, 0});
    tank.Speed_temp = 0;
    return tank;
  }

  long count(float seconds, int attack) { return std::ranges::count(watch(seconds), attack, &Blow::attack); }
};

TEST_F(Allies, EachPatternTurnsAsideAtItsOwnDistances) {
  struct Case {
    const char* pattern;
    float distance, angle;
  };
  const char *bands = "{}", *circling = "{circling: [15, 8]}";
  for (const Case c : {Case{bands, 8.5f, 0},
                       {bands, 8, 60},
                       {bands, 5, 90},
                       {circling, 15.5f, 0},
                       {circling, 15, 60},
                       {circling, 8, 180}}) {
    SCOPED_TRACE(join(c.pattern, c.distance));
    Object& foe = addFoe({0, c.distance}).object();
    auto& tank = addStanding(join("{extends: allied_tank, RoleAttributes: {Hp_max: 9}, AlliedTank: ", c.pattern, "}"));
    tank.object().place({0, 0});
    runSeconds(2);
    EXPECT_NEAR(std::abs(angleBetween(0, tank.Rot_z)), c.angle, 0.1f);
    destroy(foe);
    destroy(tank.object());
    runFrames(1);
  }
}

TEST_F(Allies, AReserveGoesForTheEnemyFromAfar) {
  addFoe({0, 30});
  for (const bool isCalledIn : {false, true}) {
    auto& tank = add<AlliedTank>("Apc_autoTank_1", {0, 0});
    statsOf(tank).IsKeepFight = isCalledIn;
    runSeconds(3);
    EXPECT_EQ(tank.object().place().y > 0.5f, isCalledIn);
    destroy(tank.object());
    runFrames(1);
  }
}

TEST_F(Allies, AScatteredVolleyHasAShotForEachMuzzleAndComesAtUnevenTimes) {
  addFoe({0, 7});
  addStanding(R"({extends: allied_tank, RoleAttributes: {Hp_max: 9}, children: {A: {place: [0, 2]}, B: {place: [0, 2]}},
      Apc_autoTank: {guns: [{shots: bullet, Atk: 77, Speed: 60, interval: 1, volley: scattered, Hitdian: [./A, ./B]}]}})");
  std::set<long> volleys;
  long shots = 0;
  for (int second = 0; second < 30; ++second) {
    volleys.insert(count(1, 77));
    shots += *volleys.rbegin();
  }
  EXPECT_GT(volleys.size(), 1u);
  for (const long volley : volleys) EXPECT_EQ(volley % 2, 0);
  EXPECT_GT(shots, 60);
}

TEST_F(Allies, OneFollowsItsLeaderAndLeavesAWreckForFiveSeconds) {
  movePlayer({0, 5});
  const Ref<AlliedTank> tank = add<AlliedTank>("Apc_UfoHunter_ToSkyTank_2", {0, 0});
  EXPECT_EQ(statsOf(*tank).ApcID, 39);
  runSeconds(8);
  EXPECT_NEAR(range(*tank), 2, 0.05f);

  statsOf(*tank).Hp = 0;
  runSeconds(4.8f);
  EXPECT_EQ(tank->object().tag(), Tag::Scene);
  runSeconds(0.4f);
  EXPECT_FALSE(tank);
}

TEST_F(Allies, OneStopsBesideALargeLeaderAndSetsOutAgainInOneGo) {
  Object& leader = spawn("{body: {kind: kinematic}, collider: {circle: 1.5}}", {0, 6});
  auto& tank = add<AlliedTank>("Apc_UfoHunter_ToSkyTank_2", {0, 0});
  tank.object().get<Find_FollowTagObj>().FollowTagObj = leader;
  runSeconds(10);
  EXPECT_GT(distance(tank.object().place(), leader.place()), 2.7f) << "they would touch at 2.55";

  int changes = 0;
  for (int frame = 0; frame < 600; ++frame) {
    const std::string before = tank.Npc_an->state();
    leader.move({0, 0.005f});
    runFrames(1);
    changes += tank.Npc_an->state() != before;
  }
  EXPECT_GT(tank.object().place().y, 5);
  EXPECT_LT(changes, 10);
}

TEST_F(Allies, ALockedEnemyBehindARockKeepsNobodyFromTheOthers) {
  spawn("{tag: Scene, layer: 6, collider: {box: [6, 1]}}", {0, 5});
  const RoleAttributes &hidden = addFoe({0, 9}), &seen = addFoe({7, 0});
  Game::TagLock_NpcObj = hidden.object();
  const AlliedTank& tank = addStanding("Apc_BethTank_1");
  runSeconds(10);
  EXPECT_EQ(tank.Tag_obj, seen.object());
  EXPECT_LT(seen.Hp, kHealth);
}

TEST_F(Allies, OneOnLegsTakesItsFeetAlongWhenItFalls) {
  movePlayer({0, 9});
  auto& walker = add<AlliedTank>(R"({extends: allied_tank, AlliedTank: {removal: atOnce}, RoleAttributes: {Hp_max: 9},
      Find_FollowTagObj: {FollowPlayer: true}, Legs: {Jiao_obj: ./Foot, JiaoPos_obj: ./Anchor},
      children: {Foot: {extends: mecha_foot}, Anchor: {place: [0.6, 1.3]}}})",
                                 {0, 0});
  const auto feet = [] { return std::ranges::count(rootObjects(), "Foot", &Object::name); };
  runSeconds(8);
  EXPECT_GT(walker.object().place().y, 4) << "its own foot holds it";
  EXPECT_EQ(feet(), 1);
  statsOf(walker).Hp = 0;
  runFrames(3);
  EXPECT_EQ(feet(), 0);
}

TEST_F(Allies, BartleyHoldsHisFireUntilHeHasBeenNearAndCallsStrikesOnlyOnFlyers) {
  RoleAttributes& foe = addFoe({0, 9});
  addStanding("Apc_UfoHunter_Tank");
  EXPECT_TRUE(watch(16).empty());
  foe.object().place({0, 7});
  watch(1);
  foe.object().place({0, 12});
  EXPECT_EQ(count(15, 1200), 3);
  EXPECT_EQ(count(1, 2000), 0);

  foe.IsInSky = true;
  EXPECT_EQ(count(1, 2000), 1);
  EXPECT_EQ(count(10, 4000), 1) << "its blast";
}

TEST_F(Allies, TheRagingScoutSilencesTheStrikeForGood) {
  RoleAttributes& scout = addFoe({0, 7}, true, "巨大侦察者");
  addStanding("Apc_UfoHunter_Tank");
  scout.Hp = kHealth / 10;
  scout.IsBoss = true;
  int calls = 0;
  while (calls < 12 && count(15.5f, 2000) > 0) ++calls;
  ASSERT_LT(calls, 12);
  EXPECT_EQ(count(46, 2000), 0);
}

TEST_F(Allies, TheLauncherFiresItsRacksInTurnAndReloadsInSight) {
  const RoleAttributes& foe = addFoe({0, 9}, true);
  Object& tank = addStanding("Apc_UfoHunter_ToSkyTank_1").object();
  const auto racks = [&] {
    return join(int(tank.at("Racks/Left").ownActive()), int(tank.at("Racks/Right").ownActive()));
  };
  runSeconds(7.5f);
  EXPECT_EQ(racks(), "01");
  runSeconds(6);
  EXPECT_EQ(racks(), "00");
  runSeconds(3);
  EXPECT_EQ(racks(), "10");
  EXPECT_LT(foe.Hp, kHealth);
}

}  // namespace
