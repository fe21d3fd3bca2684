// The first hour by input alone. Any change to the game deals other dice, but he should manage with all of them: where
// he fails, mend the land and keep the seed.
#include <algorithm>

#include "areas/newcomer.h"

namespace {

using Way = Newcomer::Way;

Way operator+(Way first, const Way& then) {
  first.insert(first.end(), then.begin(), then.end());
  return first;
}
Way back(Way way) {
  std::ranges::reverse(way);
  return way;
}

const Way kIntoTown{{0, -15}, {0, -9}};
const Way kRoundTheTown{{-11, -17}, {-16.5f, -13}, {-17, -5}, {-27, -5.6f}, {-17, -4}, {-17, 10}, {-16, 22},
                        {-21, 27},  {-16, 22},     {-4, 23},  {2, 28},      {6, 35},   {12, 33},  {22, 26},
                        {30, 18},   {37, 10},      {39, 2},   {37, -8},     {28, -16}, {16, -22}, {13, -28}};
const Way kToTheNorth{{2, -15}, {12, -15.4f}, {15.5f, -11}, {15.5f, 10}, {12, 13}, {2, 15}, {0.5f, 20}, {0, 43}};
const Way kToTheMound{{2, -15}, {12, -21}, {18, -26}, {30, -33}, {34, -33.4f}};
const Way kUpperCave{{-21, 18},   {-3, 17},     {1.5f, 12},  {1.8f, 4}, {-4, -1},
                     {-5.4f, -6}, {-4.6f, -12}, {1, -16.4f}, {21, -18}};
const Way kLowerCave{{-19, 17}, {-13, 16}, {-8, 10}, {-8.4f, 2}, {-5, -2.4f}};
const Way kPatrolRoad{{0, -31}, {1, -23},  {8, -20},  {26, -20}, {32, -16},  {38, -9},  {26, -2},
                      {10, -1}, {-11, -2}, {-26, -2}, {-34, -9}, {-26, -20}, {-2, -21}, {0, -31}};
const Way kFortRoad{{0, -31}, {-2, -22}, {-9, -17}, {-10, -6}, {-17, 4}, {-19.6f, 12}, {-19.6f, 20}, {-16, 22}};

TEST(FirstHour, ANewcomerReachesTheForestRoadInHalfAnHourAndNeverHasThreeAntsOnHim) {
  Newcomer player;
  const auto reached = [&](int stage) {
    if (player.stage() != stage) throw std::runtime_error(player.report(join("not at stage ", stage)));
  };
  player.beginNewGame(1);
  player.playThePrologue();
  player.arrive("Scene_Lado");
  reached(1);
  player.drive({{-28, -31}, {-18, -26}, {-10, -19}, {-4.8f, -15.8f}});
  player.use();  // the town's advance
  player.shop(kIntoTown);
  if (secure().getInt("Gold") < 1000) {  // an ant had followed him, and no chest opens in a fight
    player.drive({{-4.8f, -15.8f}});
    player.use();
    player.shop(kIntoTown);
  }
  reached(2);

  // The ants round the town, and the star ant at the bottom of their cave.
  player.hunt(2, kRoundTheTown);
  player.driveTo({35, -34});
  reached(3);
  player.travel({{35, -30}}, "Scene_Lado_AntB1F");
  player.travel(kUpperCave + Way{{26, -18}}, "Scene_Lado_AntB2F");
  player.drive(kLowerCave + Way{{12, -4}}, 5);
  reached(5);
  player.travel(back(kLowerCave) + Way{{-24, 17}}, "Scene_Lado_AntB1F");
  player.travel(back(kUpperCave) + Way{{-26, 18}}, "Scene_Lado");
  player.shop(back(kToTheMound) + kIntoTown);
  reached(6);

  // Gold: the four pockets of the upper floor, and the gallery of the lower.
  player.travel(kToTheMound + Way{{35, -30}}, "Scene_Lado_AntB1F");
  player.drive({{-4, 17.6f},
                {11, 17.6f},
                {6, 17},
                {3, 13},
                {4, 3},
                {12, 1.4f},
                {-2, 1},
                {-13, 0},
                {-7, -1},
                {-5.6f, -6},
                {-7, -14},
                {-12, -16.6f},
                {-4, -17}});
  player.travel({{26, -18}}, "Scene_Lado_AntB2F");
  player.hunt(6, {{-6, 16.5f}, {20, 16.5f}});
  player.driveTo({-19, 17});
  reached(7);
  player.travel({{-24, 17}}, "Scene_Lado_AntB1F");
  player.travel(back(kUpperCave) + Way{{-26, 18}}, "Scene_Lado");
  player.shop(back(kToTheMound) + kIntoTown);
  reached(7);

  // The north, twice, and Luka.
  player.travel(kToTheNorth + Way{{0, 48}}, "Scene_Lado_North1");
  player.hunt(8, kPatrolRoad);
  player.driveTo({0, -31});
  reached(9);
  player.travel({{0, -36}}, "Scene_Lado");
  player.drive(back(kToTheNorth) + Way{{5, -13.5f}});
  player.answer = "是的";
  player.use();
  reached(10);
  player.shop(kIntoTown);
  player.travel(kToTheNorth + Way{{0, 48}}, "Scene_Lado_North1");
  player.hunt(10, kFortRoad);
  player.driveTo({0, -31});
  reached(11);
  player.travel({{0, -36}}, "Scene_Lado");
  player.drive(back(kToTheNorth) + Way{{5, -13.5f}});
  player.use();
  player.shop(kIntoTown);
  reached(13);

  EXPECT_LE(player.seconds, 30 * 60);
  EXPECT_LE(player.firstEnemyAt, 20);
  EXPECT_LE(player.longestLull, 45) << player.lullEndedAt;
  EXPECT_LE(player.mostAnts, 2) << player.crowdedAt;
}

}  // namespace
