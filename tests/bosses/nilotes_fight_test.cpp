// The lord of the raiders' yard, with the parts that the bounties of the train line gave.
#include "bosses/bounty_hunter.h"
#include "support/testing.h"

namespace {

struct NilotesFight : testing::Test, BountyHunter {};

TEST_F(NilotesFight, HeIsDrivenOffHisYard) {
  equip({{"Zhupao", "Zhupao4"}, {"Fupao", "Fupao3"}, {"Se", "Se4"}, {"Power", "Power4"}, {"Chassis", "Chassis3"}}, 6);
  play("travel Scene_UrPredator OutDian_Scene_UR_To_UrPredator\nwait 2\nat 30 -38\nspawn 80 0 10\nwait 0.5\nshot /tmp/ur/q0.png");
  std::cerr << seconds << " sp " << stats().Sp << "/" << stats().Sp_max << "\n";
  fight("Boss_Nilotes", {30, -28}, 6);
  std::cerr << seconds << " sp " << stats().Sp << " hp " << stats().Hp << "\n";
  play("shot /tmp/ur/q1.png");
}

}  // namespace
