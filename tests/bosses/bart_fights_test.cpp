// A late tank, its crew and two friends against the beasts of the ice.
#include "bosses/late_hunter.h"
#include "bosses/story/StoryBoss.h"
#include "combat/aim/Find_FollowTagObj.h"

namespace {

struct IceFight : testing::Test, LateHunter {
  void SetUp() override {
    setOut();
    play("seed 1");
    for (const auto& [member, side] : {std::pair{"Apc_ElvisTank_1", -3.f}, {"Apc_BergTank_1", 3.f}}) {
      Object& ally = spawn(member, kField + Vec2{side, -2});
      ally.get<Find_FollowTagObj>().FollowPlayer = true;
    }
  }

  // He keeps his distance, and circles.
  static Vec2 course(const Object& boss) {
    if (distance(Game::Player_Pos, kField) > 60) return kField - Game::Player_Pos;
    const Vec2 away = Game::Player_Pos - boss.place(), outward = normalized(away);
    const Object* feet = boss.child("Feet");
    const Object* warning = feet ? feet->child("Warning") : nullptr;
    if (warning && warning->isActive()) return Game::Player_Pos - feet->place();
    if (statsOf(boss)->IsNeutral) return -outward;  // no gun turns to one that keeps the peace
    if (length(away) < 7) return outward;
    return rotated(outward, 80) + outward * (10 - length(away)) * 0.5f;
  }
};

TEST_F(IceFight, TheRoyalPairFalls) {
  play("spawn 94 0 12\nspawn 95 6 14");
  fight("Boss_MammothKing", course);
  fight("Boss_MammothQueen", course);
  play("expect plain FeederTask_00034_Save == 1");
}

TEST_F(IceFight, TheRagingKingFalls) {
  plain().setInt("FeederTask_00034_Save", 9999);
  play("spawn 96 0 12");
  fight("Boss_RageMammothKing", course);
}

TEST_F(IceFight, TheSnowMonsterKingFalls) {
  play("spawn 179 0 12");
  fight("Boss_SnowMonsterKing", course);
}

TEST_F(IceFight, TheRemadeQueenFalls) {
  plain().setInt("FeederTask_00034_Save", 9999);
  play("spawn 97 0 14");
  fight("Boss_ReformMammothQueen", course);
}

}  // namespace
