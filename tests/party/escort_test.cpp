#include <algorithm>

#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "party/allies/Escorts.h"
#include "support/testing.h"

namespace {

struct Escorts : testing::Test, Arena {
  static Object& addFoe(Vec2 place) {
    Object& foe = spawn("{tag: Npc, body: {kind: kinematic}, collider: {circle: 0.5}, RoleAttributes: {}}", place);
    foe.get<RoleAttributes>().Input(UnitKind::Npc, "foe", "", kHealth, false, false, true, false, 2, 0, 0, 0, 0);
    Game::Npc_all.push_back(foe);
    Game::IsFire = true;
    return foe;
  }
};

TEST_F(Escorts, MelissaFollowsAndInAFightKeepsHerDistance) {
  Escort& melissa = add<Escort>("Apc_Melissa_1", {0, 6});
  runSeconds(6);
  EXPECT_LE(range(melissa), 2);

  const Object& foe = addFoe({0, -5});
  runSeconds(12);
  EXPECT_NEAR(distance(melissa.object().place(), foe.place()), 12.7f, 0.8f);
  EXPECT_EQ(melissa.Npc_an->state(), "Wait");
}

TEST_F(Escorts, MelissasSuitTearsAndSheLiesWhereSheFalls) {
  Escort& melissa = add<Escort>("Apc_Melissa_1", {0, 2});
  RoleAttributes& stats = statsOf(melissa);
  for (const int health : {2400, 2399}) {
    stats.Hp = health;
    runFrames(2);
    EXPECT_EQ(stats.Immune_Debuff_Poison, health == 2400);
  }
  melissa.object().activate(false);
  melissa.object().activate(true);
  runFrames(2);
  EXPECT_EQ(stats.Hp, 2399);

  stats.Hp = 0;
  runSeconds(60);
  EXPECT_TRUE(melissa.Dead && stats.IsNeutral);

  auto& melica = add<Apc_Melica_1>("Apc_Melica_1", {9, 2});
  melica.Tag_obj = melissa.object();
  runSeconds(8);
  EXPECT_NEAR(distance(melica.object().place(), melissa.object().place()), 2.5f, 0.1f);
}

TEST_F(Escorts, EliasBurstQuickensAndSheBreaksOffToFollow) {
  Escort& elia = add<Escort>("Apc_Elia_1", {3, 0});
  addFoe({8, 0});
  const std::vector<Blow> shots = watch(10.5f);
  ASSERT_GT(shots.size(), 40u);
  EXPECT_GE(shots[0].time, 5);
  EXPECT_EQ(shots[0].attack, 80);
  EXPECT_NEAR(shots[1].time - shots[0].time, 0.2f, 0.03f);
  EXPECT_LT(shots.back().time - shots[shots.size() - 2].time, 0.05f);

  movePlayer({-30, 0});
  EXPECT_TRUE(watch(8).empty());
  EXPECT_LT(elia.object().place().x, 0);
}

TEST_F(Escorts, EliaIsKnockedOut) {
  const Ref<Escort> elia = add<Escort>("Apc_Elia_1", {3, 0});
  statsOf(*elia).Hp = 0;
  runFrames(3);
  EXPECT_FALSE(elia);
  EXPECT_EQ(UI_NpcSay::PasserbySay, "啊……");
  EXPECT_EQ(std::ranges::count(rootObjects(), "elia_knocked_out", &Object::name), 1);
}

}  // namespace
