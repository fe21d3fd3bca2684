// The first hour by input alone.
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

const Way kTrench{{-10, 0}, {4, 0}, {14, 0}};
const Way kIntoTown{{0, -15}, {0, -9}};
const Way kRoundTheTown{{-11, -17}, {-16.5f, -13}, {-17, -5}, {-27, -5.6f}, {-17, -4}, {-17, 10}, {-16, 22}, {-16, 27}, {-16, 22}, {-4, 23}, {2, 28}, {6, 35}, {12, 33}, {18, 25}, {18, 12}, {17.5f, -13}, {14, -19}, {13, -25}};
const Way kToTheNorth{{2, -15}, {12, -15.4f}, {15.5f, -11}, {15.5f, 10}, {12, 13}, {2, 15}, {0.5f, 20}, {0, 43}};
const Way kToTheMound{{2, -15}, {12, -21}, {18, -27}, {28, -33}, {35, -33.4f}};
const Way kUpperCave{{-21, 18}, {-3, 17}, {1.5f, 12}, {1.8f, 4}, {-2, 1}, {-9, -1}, {-10.6f, -5}, {-10, -11}, {-4, -16}, {21, -18}};
const Way kLowerCave{{-19, 17}, {-13, 16}, {-8, 10}, {-8.4f, 2}, {-5, -2.4f}};
const Way kPatrolRoad{{0, -31},  {1, -23}, {8, -20}, {26, -20},  {32, -16}, {32, -8}, {26, -2},  {10, -1},
                      {-22, -2}, {-29, -7}, {-28, -18}, {-18, -20}, {-2, -21}, {0, -31}};
const Way kFortRoad{{0, -31}, {-2, -22}, {-22, -19}, {-26.5f, -14}, {-27, 4}, {-27.5f, 17}, {-24, 22}, {-8, 22}, {14, 22}};

void beginNewGame(int seed, Newcomer& player) {
  play(join("seed ", seed, "\nprotected Name \"阿铁\"\nstart world"));
  player.arrive("Scene_Start");
}

void beatTheWarDog(Newcomer& player) {
  player.drive(kTrench + Way{{25, 0}, {-25, 0}}, 1);
}

struct FirstHour : testing::TestWithParam<int> {};

TEST_P(FirstHour, ANewcomerReachesTheForestRoadInHalfAnHour) {
  Newcomer player;
  const auto reached = [&](int stage) {
    std::cout << player.report("on") << " ants " << player.mostAnts << " lull " << player.longestLull << " " << player.lullEndedAt.x << "," << player.lullEndedAt.y << std::endl;
    if (player.stage() != stage) throw std::runtime_error(player.report(join("not at stage ", stage)));
  };
  beginNewGame(GetParam(), player);
  beatTheWarDog(player);
  player.arrive("Scene_Lado");
  reached(1);
  player.drive({{-28, -31}, {-18, -26}, {-10, -19}, {-4.8f, -15.8f}});
  player.use();  // the town's advance
  player.shop(kIntoTown);
  reached(2);

  player.drive(kRoundTheTown + Way{{18, -28}, {28, -33}, {35, -33.4f}});
  reached(3);
  player.travel({{35, -30}}, "Scene_Lado_AntB1F");
  player.travel(kUpperCave + Way{{26, -18}}, "Scene_Lado_AntB2F");
  player.drive(kLowerCave + Way{{12, -4}}, 5);
  reached(5);
  player.travel(back(kLowerCave) + Way{{-24, 17}}, "Scene_Lado_AntB1F");
  player.travel(back(kUpperCave) + Way{{-26, 18}}, "Scene_Lado");
  player.shop(back(kToTheMound) + kIntoTown);
  reached(6);

  player.travel(kToTheMound + Way{{35, -30}}, "Scene_Lado_AntB1F");
  player.drive({{-4, 17.6f}, {15, 17.6f}, {6, 17}, {3, 13}, {4, 3}, {15, 1.4f}, {-2, 1}, {-16, 0}, {-11, -2}, {-11, -13}, {-16, -16}, {-4, -17}});
  player.travel({{26, -18}}, "Scene_Lado_AntB2F");
  player.drive({{-6, 16.5f}, {20, 16.5f}}, 7);
  reached(7);
  player.travel({{-24, 17}}, "Scene_Lado_AntB1F");
  player.travel(back(kUpperCave) + Way{{-26, 18}}, "Scene_Lado");
  player.shop(back(kToTheMound) + kIntoTown);
  reached(7);

  player.travel(kToTheNorth + Way{{0, 48}}, "Scene_Lado_North1");
  player.drive(kPatrolRoad);
  reached(9);
  player.travel({{0, -36}}, "Scene_Lado");
  player.drive(back(kToTheNorth) + Way{{5, -13.5f}});
  player.answer = "是的";
  player.use();
  reached(10);
  player.shop(kIntoTown);
  player.travel(kToTheNorth + Way{{0, 48}}, "Scene_Lado_North1");
  player.drive(kFortRoad, 11);
  reached(11);
  player.travel(Way{{-8, 22}} + back(Way(kFortRoad.begin(), kFortRoad.end() - 2)) + Way{{0, -36}}, "Scene_Lado");
  player.drive(back(kToTheNorth) + Way{{5, -13.5f}});
  player.use();
  player.shop(kIntoTown);
  reached(13);

  EXPECT_LE(player.seconds, 30 * 60);
  EXPECT_LE(player.firstEnemyAt, 20);
  EXPECT_LE(player.longestLull, 45) << "until " << player.lullEndedAt.x << " " << player.lullEndedAt.y;
  EXPECT_LE(player.mostAnts, 2);
  FAIL() << player.firstEnemyAt;
}

INSTANTIATE_TEST_SUITE_P(Seeds, FirstHour, testing::Range(1, 5));

}  // namespace
