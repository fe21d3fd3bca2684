#include "areas/newcomer.h"
#include "areas/tunnel_locks.h"
#include "engine/draw/animator.h"
#include "party/party.h"

namespace {

constexpr const char* kLocks = "Scene_NewGrey_MonsterTunnel2";
constexpr const char* kTeeth = "Scene_NewGrey_MonsterTunnel1";
constexpr const char* kFromCanyon = "OutDian_Scene_RockCanyon_To_NewGrey_MonsterTunnel2";
constexpr const char* kFromBase = "OutDian_Scene_NewGrey_MonsterTunnel1_To_NewGrey_MonsterTunnel2";

void setOut(std::initializer_list<const char*> team = {}) {
  startWithTeam(team);
  plain().setInt(FeederTask_all::MainKey, 33);
}

Object& partOf(const char* group, int index) { return *Game::Scene_TagObj->at(group).children().at(index); }
bool isOpen(int lock, const std::string& side) {
  const auto beyond = [&](const char* leaf) {
    return std::abs(partOf("Locks", lock).at(side + leaf).place().y) > 6.9f;
  };
  EXPECT_EQ(beyond("Upper"), beyond("Lower"));
  return beyond("Upper");
}
int toughness() { return Newcomer::stats().Hp + Newcomer::stats().Sp; }

TEST(MonsterTunnels, TheMarksLeadThroughTheLocksUnhurtBothWays) {
  setOut();
  Newcomer player;
  const int before = toughness();
  play(join("travel ", kLocks, ' ', kFromCanyon));
  player.travel(wayThroughLocks(true), kTeeth);
  player.wait(3);
  player.travel({{-35, 0}}, kLocks);
  EXPECT_TRUE(isOpen(4, "East") && !isOpen(4, "West")) << "every visit begins anew";
  player.drive(wayThroughLocks(false));
  EXPECT_LT(Game::Player_Pos.x, -56);
  EXPECT_EQ(toughness(), before);
}

class WrongPlate : public testing::TestWithParam<bool> {};

TEST_P(WrongPlate, ShutsThePlayerInUnderFireForTenSeconds) {
  const bool eastward = GetParam();
  const int lock = eastward ? 0 : 4;
  const float way = eastward ? 1 : -1;
  const std::string behind = eastward ? "West" : "East", ahead = eastward ? "East" : "West";
  setOut({"Leo"});
  play(join("travel ", kLocks, ' ', eastward ? kFromCanyon : kFromBase));
  Newcomer player;
  player.drive({{-43 * way, -1}});
  ASSERT_TRUE(isOpen(lock, behind) && !isOpen(lock, ahead));
  const int before = toughness();
  player.drive({{-39.4f * way, -1}});
  EXPECT_TRUE(shows("：你会不会的啊？"));
  runSeconds(1);
  EXPECT_FALSE(isOpen(lock, behind) || isOpen(lock, ahead));
  EXPECT_TRUE(isOpen(2, behind)) << "the other locks are not concerned";

  play(join("at ", -40 * way, " 1\nwait 6"));
  EXPECT_FALSE(isOpen(lock, ahead)) << "the right plate comes too late";
  EXPECT_LT(toughness(), before);
  runSeconds(5);
  EXPECT_TRUE(isOpen(lock, behind) && isOpen(lock, ahead));
  const int after = toughness();
  runSeconds(2);
  EXPECT_GE(toughness(), after);
  EXPECT_FALSE(Game::Dead);
}

INSTANTIATE_TEST_SUITE_P(MonsterTunnels, WrongPlate, testing::Bool());

// Of the lanes of the western grid, north to south.
std::vector<int> darkLanes() {
  std::vector<int> dark;
  for (int lane = 0; lane < 3; ++lane)
    if (!partOf("Lanes", 0).children().at(lane)->at("Red").isActive()) dark.push_back(lane);
  return dark;
}

// Without its launchers and rats.
void enterTeeth(const char* arrival) {
  play(join("travel ", kTeeth, ' ', arrival, "\nwait 1"));
  for (Object* unit : peekTagged(Tag::Npc)) destroy(*unit);
}

TEST(MonsterTunnels, OneLaneStaysDarkAndOnlyTheOthersHurt) {
  setOut();
  enterTeeth("OutDian_Scene_NewGrey_MonsterTunnel2_To_NewGrey_MonsterTunnel1");
  std::set<int> drawn;
  for (int warning = 0; warning < 8; ++warning) {
    ASSERT_TRUE(runUntil([] { return darkLanes().size() < 3; }, warning == 0 ? 8 : 3.2f));
    runFrames(2);
    ASSERT_EQ(darkLanes().size(), 1u);
    const int dark = darkLanes().front();
    drawn.insert(dark);
    const bool careless = warning == 7;
    play(join("at -9 ", 3 - 3 * (careless ? (dark + 1) % 3 : dark)));
    const int before = toughness();
    runSeconds(4);
    EXPECT_EQ(toughness(), before) << "it only warns yet";
    ASSERT_TRUE(runUntil([] { return darkLanes().size() == 3; }, 1.7f));
    EXPECT_EQ(toughness() < before, careless);
  }
  EXPECT_GT(drawn.size(), 1u);
}

TEST(MonsterTunnels, WhoWaitsForTheJawsAndTheDarkGetsThroughUnhurtBothWays) {
  setOut();
  Newcomer player;
  const int before = toughness();
  for (const float way : {1.f, -1.f}) {
    enterTeeth(way > 0 ? "OutDian_Scene_NewGrey_MonsterTunnel2_To_NewGrey_MonsterTunnel1"
                       : "OutDian_Scene_NewGrey_Down_To_NewGrey_MonsterTunnel1");
    const auto jawsAt = [] { return partOf("Jaws", 0).at("Upper").place().y; };
    for (const float x : {-18, -9, 0, 9, 18}) {
      const bool isGrid = std::abs(x) == 9;
      player.drive({{(x - (isGrid ? 2.9f : 2.2f)) * way, 0}});
      if (isGrid)
        ASSERT_TRUE(runUntil([] { return darkLanes().size() < 3; }) &&
                    runUntil([] { return darkLanes().size() == 3; }));
      else
        ASSERT_TRUE(runUntil([&] { return jawsAt() < 1.7f; }));
      player.drive({{(x + 3.5f) * way, 0}});
    }
    player.travel({{35 * way, 0}}, way > 0 ? "Scene_NewGrey_Down" : kLocks);
  }
  EXPECT_EQ(toughness(), before);

  enterTeeth("OutDian_Scene_NewGrey_Down_To_NewGrey_MonsterTunnel1");
  play("at 18 0\nwait 7");
  EXPECT_LT(toughness(), before) << "the jaws bite whoever stays between them";
}

}  // namespace
