// The knight ant and the comet ant.
#include <algorithm>

#include "bosses/nest/EliteAnts.h"
#include "core/yard.h"
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

struct EliteAnts : testing::Test, Arena {
  // A hit every so often, as the player's machine gun gives them.
  static void pester(Enemy& ant, float seconds, int hitsASecond) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      if (frame % (60 / hitsASecond) == 0) statsOf(ant).BeHit_On = true;
      runFrames(1);
    }
  }
};

TEST_F(EliteAnts, OnlyFarFromHomeAndFromItsPreyDoOneGiveUpAndItCountsAsABoss) {
  auto& ant = add<Npc_KnightAnt>("Npc_KnightAnt", {0, 15});
  EXPECT_TRUE(Game::EliteFight_on);
  EXPECT_FALSE(Game::Boss_on);
  movePlayer({0, -8});
  runSeconds(8);
  EXPECT_TRUE(ant.Seeing);
  ant.object().place({0, -20});
  runSeconds(5);
  EXPECT_TRUE(ant.Seeing) << "he is near";
  ant.object().place({0, -20});
  movePlayer({0, -60});
  runSeconds(5);
  EXPECT_FALSE(ant.Seeing);

  statsOf(ant).Hp = 0;
  runFrames(2);
  EXPECT_EQ(secure().getInt("Kill_Boss_All"), 1);
}

TEST_F(EliteAnts, TheKnightChargesOnlyAlongAClearLine) {
  Object& wall = spawn("{tag: Scene, layer: 6, body: {kind: static}, collider: {box: [4, 0.4]}}", {0, 1.6f});
  auto& ant = add<Npc_KnightAnt>("Npc_KnightAnt", {0, 3.3f});
  EXPECT_TRUE(watch(7).empty());
  destroy(wall);
  ASSERT_TRUE(runUntil([&] { return ant.Skill_on; }, 1));
  const auto blows = watch(2);
  ASSERT_FALSE(blows.empty());
  EXPECT_EQ(blows.front().attack, 2000) << "its rage adds 500";
}

TEST_F(EliteAnts, TheKnightGathersStrengthBehindItsShieldUnlessItIsKeptFromIt) {
  auto& ant = add<Npc_KnightAnt>("Npc_KnightAnt", {0, 8});
  const auto hurt = [&](int percent) { statsOf(ant).Hp -= statsOf(ant).Hp_max * percent / 100; };
  runSeconds(1);
  hurt(40);
  runSeconds(1);
  EXPECT_FALSE(ant.FY_on) << "it has more than half of its health";
  hurt(15);
  runFrames(3);
  ASSERT_TRUE(ant.FY_on);

  pester(ant, 2.7f, 20);
  EXPECT_FALSE(ant.FY_on) << "fifty hits break it";
  EXPECT_EQ(statsOf(ant).Buff_AtkRateUp_Value, 0);

  hurt(10);
  runFrames(3);
  ASSERT_TRUE(ant.FY_on);
  const int health = statsOf(ant).Hp;
  runSeconds(5.2f);
  EXPECT_FALSE(ant.FY_on);
  EXPECT_GT(statsOf(ant).Hp, health);
  EXPECT_EQ(statsOf(ant).Buff_AtkRateUp_Value, 0.5f);
}

TEST_F(EliteAnts, TheCometComesDownWhereItsPreyStood) {
  auto& ant = add<Npc_CometAnt>("Npc_CometAnt", {0, 9});
  ant.dash.overRage = 1000;
  ant.Speed_temp = 0;
  player().IsInSky = true;
  ant.comet.timer = 20;
  runSeconds(2);
  EXPECT_FALSE(statsOf(ant).IsInSky) << "nobody up there is worth a leap";

  player().IsInSky = false;
  const Vec2 spot = Game::Player_Pos;
  runFrames(3);
  EXPECT_TRUE(statsOf(ant).IsInSky);
  movePlayer(spot + Vec2{6, 0});
  std::vector<int> attacks;
  for (const Blow& blow : watch(5)) attacks.push_back(blow.attack);
  ASSERT_FALSE(attacks.empty());
  EXPECT_EQ(attacks.front(), 5000);
  const auto fires = std::ranges::count(attacks, 80);
  EXPECT_TRUE(fires >= 3 && fires <= 5) << fires;
  EXPECT_EQ(player().Hp, kHealth) << "he has left the mark in time";
}

TEST_F(EliteAnts, TheFirstCometToHearAnAlarmKeepsItToItself) {
  auto &first = add<Npc_CometAnt>("Npc_CometAnt", {0, 12}), &second = add<Npc_CometAnt>("Npc_CometAnt", {8, 12});
  for (int alarm = 0; alarm < 12; ++alarm) {
    Game::IsApcSkill_on = true;
    runFrames(1);
    EXPECT_FALSE(Game::IsApcSkill_on);
  }
  EXPECT_GT(first.comet.timer, 20);
  EXPECT_LT(second.comet.timer, 20);
}

}  // namespace
