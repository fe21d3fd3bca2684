// The commanders of the parties in the ant queen's nest.
#include <algorithm>

#include "combat/shots/Bullet_Laser.h"
#include "enemies/arena.h"
#include "party/allies/AlliedTank.h"

namespace {

// Puts allied tanks into the arena against foes that do not fight back, with the player 40 units
// below the origin.
struct NestLeaders : testing::Test, Arena {
  NestLeaders() { movePlayer({0, -40}); }

  static RoleAttributes& addFoe(Vec2 place) {
    auto& foe = spawn("{tag: Npc, body: {kind: kinematic}, collider: {circle: 0.6}, RoleAttributes: {}}", place)
                    .get<RoleAttributes>();
    foe.Input(UnitKind::Npc, "靶子", "", kHealth, false, false, true, false, 2, 0, 0, 0, 0);
    // A foe spawned from a template has to be entered here by hand to stand in the list of
    // enemies.
    Game::Npc_all.push_back(foe.object());
    return foe;
  }

  AlliedTank& addStanding(const std::string& unit) {
    auto& tank = add<AlliedTank>(unit, {0, 0});
    // Keeps the tank at the origin, so the distances to its foes stay as they were set.
    tank.Speed_temp = 0;
    return tank;
  }

  // When the shots of this strength were fired.
  std::vector<float> times(float seconds, int attack) {
    std::vector<float> found;
    for (const Blow& blow : watch(seconds))
      if (blow.attack == attack) found.push_back(blow.time);
    return found;
  }
};

TEST_F(NestLeaders, SarkFiresHisBeamsInPairsAndNeverBeforeBothAreOut) {
  addFoe({0, 9});
  addStanding("Apc_SarkTank_1");
  const std::vector<float> beams = times(40, 1200);
  ASSERT_GE(beams.size(), 6u);
  // Neighbours 0 and 1, 2 and 3 and so on have to share a frame. A last beam without a partner is
  // left out.
  for (std::size_t i = 0; i + 1 < beams.size(); i += 2) EXPECT_EQ(beams[i], beams[i + 1]);
  for (std::size_t i = 2; i < beams.size(); i += 2) {
    // Compares the first beams of two pairs: pairs at 10 and 19 seconds, for example, are 9 apart
    // and pass.
    EXPECT_GE(beams[i] - beams[i - 2], 8.4f);
    EXPECT_LE(beams[i] - beams[i - 2], 11.7f);
  }
}

TEST_F(NestLeaders, ABeamOutlivesItsTank) {
  addFoe({0, 12});
  AlliedTank& tank = addStanding("Apc_ElvisTank_1");
  const auto beams = [] {
    return std::ranges::count_if(rootObjects(), [](const Object* one) { return one->find<Bullet_Laser>() != nullptr; });
  };
  for (int frame = 0; frame < 900 && beams() == 0; ++frame) runFrames(1);
  ASSERT_EQ(beams(), 1);
  // The tank dies right after the beam appears. The beam is still there a second later and gone
  // after 2.2, so its life does not hang on the tank.
  statsOf(tank).Hp = 0;
  runSeconds(1);
  EXPECT_EQ(beams(), 1);
  runSeconds(1.2f);
  EXPECT_EQ(beams(), 0);
}

TEST_F(NestLeaders, MalinHopsBackFromAWallAndStaysBetweenTwo) {
  struct Case {
    bool ahead, behind;
    // 1 is a hop towards positive y, -1 one towards negative y, and 0 means staying.
    int way;
  };
  for (const Case c : {Case{false, false, 1}, {true, false, -1}, {true, true, 0}}) {
    SCOPED_TRACE(c.way);
    AlliedTank& tank = add<AlliedTank>("Apc_MalinTank_1", {0, 0});
    tank.Speed_temp = 0;
    // It neither drives nor turns, so what changes y is the hop.
    tank.turnRate = 0;
    RoleAttributes& foe = addFoe({4, 0});
    std::vector<Ref<Object>> walls;
    for (const float y : {2.4f, -2.4f})
      if (y > 0 ? c.ahead : c.behind)
        walls.push_back(spawn("{tag: Scene, layer: 6, collider: {box: [6, 0.6]}}", {0, y}));
    float farthest = 0;
    for (int frame = 0; frame < 360; ++frame) {
      runFrames(1);
      const float y = tank.object().place().y;
      // Keeps the widest swing with its sign, in case the tank comes back. A farthest of -1.3
      // gives -1, and anything up to 0.5 counts as staying.
      if (std::abs(y) > std::abs(farthest)) farthest = y;
    }
    EXPECT_EQ(std::abs(farthest) > 0.5f ? (farthest > 0 ? 1 : -1) : 0, c.way) << farthest;
    destroy(tank.object());
    destroy(foe.object());
    for (const Ref<Object>& wall : walls) destroy(wall);
    // One frame lets the removed tank, foe and walls go before the next case begins.
    runFrames(1);
  }
}

}  // namespace
