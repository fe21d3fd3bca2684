#include "areas/newcomer.h"

namespace {

struct FirstFight : testing::TestWithParam<int> {};

// Half of all players get no lucky shell, and must wear the dog down with the machine gun.
TEST_P(FirstFight, ANewcomerWhoMovesAndShootsBeatsTheWarDog) {
  Newcomer player;
  player.beginNewGame(GetParam());
  player.playThePrologue();
  EXPECT_EQ(plain().getInt("Kill_WarDog"), 1);
  EXPECT_GT(player.stats().Hp, 1000);
}

INSTANTIATE_TEST_SUITE_P(Seeds, FirstFight, testing::Range(1, 7));

TEST(WarDog, CostsATankThatStandsStillItsHealth) {
  Newcomer player;
  player.beginNewGame(1);
  player.drive({{-10, 0}, {8, 0}});
  play(R"(
    key K
    stick 90 1
    until text "汪汪汪" within 10
    stick off
    press "自动"
    until health < 1500 within 60)");
}

}  // namespace
