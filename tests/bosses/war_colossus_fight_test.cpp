// A late tank and its crew against the machine of the great desert.
#include "bosses/late_hunter.h"

namespace {

struct ColossusFight : testing::Test, LateHunter {
  // He circles at the edge of what its light guns reach.
  static Vec2 course(const Object& boss) {
    if (distance(Game::Player_Pos, kField) > 70) return kField - Game::Player_Pos;
    const Vec2 away = Game::Player_Pos - boss.place(), outward = normalized(away);
    return rotated(outward, 80) + outward * (16 - length(away)) * 0.5f;
  }
};

TEST_F(ColossusFight, ItFalls) {
  setOut();
  play("seed 1\nspawn 151 0 20");
  fight("Boss_WarColossus", course);
}

}  // namespace
