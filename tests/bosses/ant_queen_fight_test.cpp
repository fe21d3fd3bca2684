// The hunter, a full crew and the twelve tanks of the expedition against the ant queen, as in the depths of her nest.
#include "bosses/late_hunter.h"
#include "enemies/Npc_all.h"

namespace {

class QueenFight : public testing::Test, public LateHunter {
 protected:
  static constexpr int kFirstTank = 127, kTanks = 12;  // slots

  void SetUp() override {
    setOut();
    for (int i = 0; i < kTanks; ++i)
      instantiate(*Npc_all::templateOf(kFirstTank + i), kField + Vec2{float(i % 6) * 3 - 7.5f, i < 6 ? -4.f : -7.f});
  }

  // He leaves what is marked on the ground, flees from her quake, and otherwise circles her: she is slow to turn.
  static Vec2 course(const Object& queen) {
    const Vec2 me = Game::Player_Pos;
    for (const Object* mark : peekTagged("Tip")) {
      const auto& shape = mark->get<Collider>();
      if (distance(shape.nearestPoint(me), me) > 1) continue;
      return shape.box().y > 3 ? mark->right() * (mark->toLocal(me).x < 0 ? -1.f : 1.f) : me - mark->place();
    }
    const Vec2 away = me - queen.place(), outward = normalized(away);
    if (queen.at("QuakeMark").isActive()) return outward;
    const auto& stats = queen.get<RoleAttributes>();
    const float gap = stats.Hp < stats.Hp_max / 3 ? 13 : 9;
    return rotated(outward, 80) + outward * (gap - length(away)) * 0.5f;
  }
};

// Her generals have fallen on their own floors before.
TEST_F(QueenFight, IsWon) {
  for (const char* general : {"BurstBombAnt", "ShadowBulletAnt", "GiantBladeLeafCutterAnt"})
    plain().setInt(join("Boss_", general, "_Kill"), 1);
  play("seed 1\nspawn 126 0 14");
  fight("Boss_CarlaAntQueen", course);
}

}  // namespace
