// The ant queen's generals against the parties in her nest, on the saves that the main story ends with. Run on demand:
// build/tests --gtest_also_run_disabled_tests --gtest_filter='*AntNestFight*'
#include <unistd.h>

#include <algorithm>

#include "areas/newcomer.h"
#include "core/PlayerInTown.h"
#include "story/saves.h"

namespace {

// He leads his friends to the general, and then keeps behind them and out of whatever is marked on the ground.
class Follower : public Newcomer {
 public:
  bool fell(const std::string& general) {
    const std::string kill = "Boss_" + general + "_Kill";
    const Ref<Object> foe = findFoe("Npc_Boss_" + general);
    for (givesUpAt = seconds + 600; !Game::Dead && foe && plain().getInt(kill) == 0; glance())
      isInFight(*foe) ? support(*foe) : seek(*foe);
    return plain().getInt(kill) > 0;  // and has not driven him out of the cave
  }

 private:
  static constexpr float kRange = 17;

  static Ref<Object> findFoe(const std::string& name) {
    const std::vector<Object*> all = enemies();
    const auto found = std::ranges::find(all, name, &Object::name);
    return found == all.end() ? nullptr : *found;
  }

  void glance() {
    tick();
    while (!Game::Dead && read()) {
    }
    if (Game::Dead) return;
    if (stats().Hp < stats().Hp_max * 6 / 10 && UI_fire::HPup_CD <= 0) key("1");
    if (stats().Sp < 1000 && UI_fire::SPup_CD <= 0) key("2");
  }

  // Where it has lost sight of everybody, it has to be fetched.
  bool isInFight(const Object& foe) {
    const bool isSeen = foe.get<Enemy>().Seeing && !isWalledOff(foe);
    if (isSeen) lastSeen = seconds;
    return isSeen || (lastSeen > 0 && seconds < lastSeen + 8);
  }

  void seek(const Object& foe) {
    if (fight(foe.place())) return;
    const Way way = pathfinder.wayTo(foe.place(), 4);
    if (!way.empty()) input::feed::stick(normalized(way[way.size() > 1] - Game::Player_Pos));
  }

  void support(const Object& foe) {
    if (!tank().Fire_Weapon_on[kMachineGun]) key("K");
    if (Game::TagLock_NpcObj != foe) key("Z");
    for (const auto& [slot, name] : {std::pair{kMainGun, "J"}, {kMissiles, "L"}})
      if (tank().Fire_Weapon_can[slot] && !tank().Fire_Weapon_on[slot] && tank().Bullet_Weapon[slot] > 0) key(name);

    Vec2 best;
    float most = appeal({}, foe) + 0.3f;
    for (int i = 0; i < 16; ++i)
      if (const float its = appeal(direction(float(i) * 22.5f), foe); its > most)
        most = its, best = direction(float(i) * 22.5f);
    input::feed::stick(best);
  }

  static float appeal(Vec2 way, const Object& foe) {
    const Vec2 to = Game::Player_Pos + way * 2;
    const float appeal = -std::abs(distance(to, foe.place()) - kRange);
    if (way != Vec2{} && !Pathfinder::isClear(Game::Player_Pos + way * 1.3f, 0.8f)) return appeal - 30;
    if (!kByTank.canStandOn(groundAt(to))) return appeal - 30;
    float danger = 0;
    for (const Object* unit : enemies())
      if (unit != &foe) danger += std::max(7 - distance(to, unit->place()), 0.f);
    for (const Collider* near : overlapCircle(to, 3.5f)) {
      const bool isMark = near->object().tag() == "Tip" && distance(near->nearestPoint(to), to) < 1.5f;
      danger += near->object().find<PlayerInTown>() ? 25.f : isMark ? 12.f : 0.f;
    }
    return appeal - danger;
  }

  float lastSeen = 0;
};

// With the hull that the walking fortress asks for, on the first visit to the nest.
struct AntNestFight : testing::TestWithParam<int> {
  static constexpr const char* kGenerals[] = {"BurstBombAnt", "ShadowBulletAnt", "GiantBladeLeafCutterAnt"};

  static void winOnFloor(int floor) {
    alarm(0);
    play(join("seed ", GetParam(), '\n', StorySaves(GetParam()).read("stage9999"), R"(
protected TankWeaponList_Chassis0_Lv 4
protected Items_hp3 10
protected Items_Armoredbag3 10
plain QuickKey_1_Tank "Items_hp3"
plain QuickKey_2_Tank "Items_Armoredbag3"
start world
wait 5)"));
    Follower::stats().Hp = Follower::stats().Hp_max;
    for (int before = 1; before < floor; ++before) plain().setInt(join("Boss_", kGenerals[before - 1], "_Kill"), 1);
    const std::string from = floor > 1 ? join("Carla_KingAntNestB4F", floor - 1) : "Carla";
    const std::string area = join("Carla_KingAntNestB4F", floor);
    play(join("travel Scene_", area, " OutDian_Scene_", from, "_To_", area, "\nwait 1"));
    Follower hunter;
    EXPECT_TRUE(hunter.fell(kGenerals[floor - 1])) << hunter.report("beaten");
  }
};

TEST_P(AntNestFight, DISABLED_TheMilitiaBeatsTheBombAnt) { winOnFloor(1); }
TEST_P(AntNestFight, DISABLED_TheMerchantsBeatTheShadow) { winOnFloor(2); }
TEST_P(AntNestFight, DISABLED_TheHuntersBeatTheLeafcutter) { winOnFloor(3); }

INSTANTIATE_TEST_SUITE_P(Seeds, AntNestFight, testing::Range(1, storySeeds() + 1), testing::PrintToStringParamName());

}  // namespace
