// The bandits' leader and his drill, as somebody meets them who has shopped in Ur and in Sun.
#include "bosses/bounty_hunter.h"
#include "party/party.h"
#include "support/testing.h"

namespace {

struct BanditFight : testing::Test, BountyHunter {
  BanditFight() {
    equip({{"Zhupao", "Zhupao3"}, {"Fupao", "Fupao3"}, {"Se", "Se4"}, {"Power", "Power4"}, {"Chassis", "Chassis16"}},
          8);
    hireByKeys({"Nina", "Kalan"});
  }
};

// He keeps to the middle of the camp and lets it come. Then he is off its line, and goes round behind it.
Vec2 sidestep(const Object& drill) {
  const Vec2 offset = Game::Player_Pos - drill.place(), home = Vec2{15, -17} - Game::Player_Pos;
  const Vec2 aside = drill.right() * (dot(offset + home * 0.15f, drill.right()) < 0 ? -1 : 1);
  if (length(offset) > 7) return length(home) > 5 ? home : Vec2{};
  return (dot(offset, drill.up()) > 0 ? aside : aside * 0.3f - drill.up()) + home * 0.05f;
}

TEST_F(BanditFight, TheLeaderFallsAndComesBackInHisDrill) {
  play("travel Scene_SunDesert1 OutDian_Scene_Kharga_To_SunDesert1\nwait 2\nat 15 -24");
  fight("BanditLeader", {15, -16}, 7);
  play(R"(expect plain FeederTask_00022_Save == 1
until text "你等着！" within 3
wait 1
key Space
travel Scene_SunDesert1 OutDian_Scene_Kharga_To_SunDesert1
wait 2
at 3 -27)");
  escortFirst = true;
  fight("Boss_BurstDrill", sidestep);
  play("expect protected TankWeaponList_Zhupao1_Id == \"Zhupao11\"");
}

}  // namespace
