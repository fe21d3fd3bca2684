// A full crew and the party of its floor against each of the ant queen's generals.
#include "bosses/late_hunter.h"
#include "combat/aim/Find_FollowTagObj.h"

namespace {

struct General {
  std::string Kill;
  int slot;
  float distance;                    // at which he is safest from it
  std::array<const char*, 4> party;  // who waits on its floor
};

class GeneralFight : public testing::TestWithParam<General>, public LateHunter {
 protected:
  void SetUp() override {
    setOut();
    Vec2 place = kField + Vec2{-9, 2};
    for (const char* member : GetParam().party)
      spawn(join("Apc_", member, "Tank_1"), place += Vec2{3.6f, 0}).get<Find_FollowTagObj>().FollowPlayer = true;
  }

  // Away from the nearest bomb, and out of whatever is marked on the ground.
  static Vec2 evade() {
    const Vec2 me = Game::Player_Pos;
    for (const Object* mark : peekTagged("Tip")) {
      const auto& shape = mark->get<Collider>();
      if (distance(shape.nearestPoint(me), me) > 0.9f) continue;
      const bool isLane = shape.box().y > 3;
      return isLane ? mark->right() * (mark->toLocal(me).x < 0.5f ? -1.f : 1.f) : me - mark->place();
    }
    for (const Object* thing : peekTagged(Tag::Scene))
      if (thing->name.starts_with("lotus_bomb") && distance(thing->place(), me) < 1.6f) return me - thing->place();
    return {};
  }

  // He keeps his distance, and circles.
  static Vec2 course(const Object& boss) {
    const float apart = GetParam().distance;
    if (const Vec2 way = evade(); way != Vec2{}) return way;
    if (distance(Game::Player_Pos, kField) > 60) return kField - Game::Player_Pos;
    const Vec2 away = Game::Player_Pos - boss.place(), outward = normalized(away);
    if (length(away) < apart - 1) return outward;
    return rotated(outward, 80) + outward * (apart - length(away)) * 0.5f;
  }
};

TEST_P(GeneralFight, IsWon) {
  play(join("seed 1\nspawn ", GetParam().slot, " 0 12"));
  fight(GetParam().Kill, course);
}

INSTANTIATE_TEST_SUITE_P(
    AntGenerals, GeneralFight,
    testing::Values(General{"Boss_BurstBombAnt", 123, 12, {"Elvis", "Vodovu", "Beth", "Ampera"}},
                    General{"Boss_ShadowBulletAnt", 124, 12, {"Sark", "Bennett", "Jeff", "Rani"}},
                    General{"Boss_GiantBladeLeafCutterAnt", 125, 8, {"Malin", "Barzel", "Berg", "Bornz"}}),
    [](const auto& general) { return general.param.Kill; });

}  // namespace
