/*
 * Drives the water ghost through its behaviour ashore and afloat, its loss of sight, the quest
 * stage that depends on how a meeting ends, and one whole fight. The arena tests start from
 * meet(), which sets the stage before the ghost appears, and then tell its attacks apart by their
 * attack values in the blows that watch() returns. The last test uses no arena: it travels to the
 * sewer and plays by stick and keys until the quest stage moves on.
 */
#include <algorithm>

#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "engine/input.h"
#include "hero/on_foot.h"
#include "support/testing.h"

namespace {

constexpr const char* kQuest = "FeederTask_00043_Save";
constexpr int kSpit = 80, kGob = 600, kBite = 200, kWhirl = 40;

struct WaterGhost : testing::Test, Arena {
  // It has said its piece already.
  static Enemy& meet(int stage, Vec2 place = {0, 5}) {
    plain().setInt(kQuest, stage);
    Enemy& ghost = add("Npc_Boss_WaterGhost", place);
    runFrames(5);
    UI_NpcSay::NpcSay_on = false;
    return ghost;
  }
  static auto count(const std::vector<Blow>& blows, int attack) {
    return std::ranges::count(blows, attack, &Blow::attack);
  }
};

TEST_F(WaterGhost, OnLandItBitesAndItsWhirlWaitsForTheWater) {
  Enemy& ghost = meet(8);
  RoleAttributes& stats = statsOf(ghost);
  const std::vector<Blow> ashore = watch(45);
  EXPECT_GT(count(ashore, kBite), 0);
  EXPECT_GT(count(ashore, kSpit), 10);
  EXPECT_EQ(count(ashore, kGob) + count(ashore, kWhirl), 0);

  // The flag is set by hand, as the arena has no water. It moves the ghost to the underwater
  // layer, and the health noted below must not change until it surfaces.
  stats.IsInWater = true;
  runFrames(2);
  EXPECT_EQ(ghost.object().layer(), Layer::WaterUnit);
  const int health = stats.Hp;
  std::vector<Blow> afloat;
  // Watching in steps of one second lets the loop stop soon after the ghost surfaces, and keeps
  // the blows it dealt while under.
  for (int second = 0; second < 21 && stats.PosOnlyInWater; ++second)
    std::ranges::copy(watch(1), std::back_inserter(afloat));
  EXPECT_EQ(ghost.object().layer(), Layer::LandAndWater);
  EXPECT_EQ(stats.Hp, health);

  std::ranges::copy(watch(60), std::back_inserter(afloat));
  EXPECT_EQ(count(afloat, kWhirl), 1) << "every whirl is the first one again";
  EXPECT_GT(count(afloat, kGob), 0);
  EXPECT_EQ(count(afloat, kBite), 0);
}

TEST_F(WaterGhost, ItGivesUpOnWhoeverStepsOutOfItsSight) {
  Enemy& ghost = meet(8);
  EXPECT_TRUE(ghost.Seeing);
  // The distance grows from 5 to 17.
  movePlayer({0, -12});
  runSeconds(5);
  EXPECT_FALSE(ghost.Seeing);
}

TEST_F(WaterGhost, OnlyLeavingAFoughtOneBehindBreaksOffTheHunt) {
  // Stage 9 needs both a ghost close by and a departure: staying at 5 or leaving from 20 keeps 8.
  const struct {
    Vec2 place;
    bool leaves;
    int stage;
  } cases[] = {{{0, 5}, true, 9}, {{0, 5}, false, 8}, {{0, 20}, true, 8}};
  for (const auto& c : cases) {
    const Ref<Object> ghost = meet(8, c.place).object();
    Game::InTown = c.leaves;
    runFrames(2);
    // Reset before the ghost is destroyed, so that its removal cannot count as leaving.
    Game::InTown = false;
    destroy(ghost);
    runFrames(2);
    EXPECT_EQ(plain().getInt(kQuest), c.stage);
  }

  // A running timer keeps a new ghost from staying. The stage is still 8 from the last case, and
  // the barred ghost must not change it.
  Game_EventTimer::Boss_WaterGhost_Timer = 5;
  const Ref<Object> barred = spawn("Npc_Boss_WaterGhost");
  runFrames(2);
  EXPECT_FALSE(barred);
  EXPECT_EQ(plain().getInt(kQuest), 8);
}

// With the rocket launcher and the pistol that he began with.
TEST(WaterGhostInItsSewer, AHunterAndEliaBeatIt) {
  secure().setInt("Hunter_Lv", 7);
  plain().setInt(kQuest, 9);
  startOnFoot();
  hunter().stats().Hp = hunter().Human_HpMax;
  play(
      "travel Scene_RockSeasideVillage_Sewer1F OutDian_Scene_RockSeasideVillage_To_RockSeasideVillage_Sewer1F\n"
      "wait 3\nat 1 3");
  Ref<Object> ghost;
  for (Object* unit : rootObjects())
    if (unit->name == "Npc_Boss_WaterGhost") ghost = unit;
  ASSERT_TRUE(ghost);
  // Each round lasts about a second. The loop ends once the stage leaves 9, before the ghost is
  // looked at again.
  for (int seconds = 0; seconds < 240 && plain().getInt(kQuest) == 9 && !Game::Dead; ++seconds) {
    const Vec2 way = ghost->place() - Game::Player_Pos;
    // Walks towards the ghost and lets go of the stick within 3 of it.
    input::feed::stick(length(way) > 3 ? normalized(way) : Vec2{});
    // Speech comes first, then K if the lock is on the ghost, otherwise Z to get it there.
    play(UI_NpcSay::NpcSay_on ? "key Space" : Game::TagLock_NpcObj == ghost ? "key K" : "key Z");
    play("wait 0.5\nkey J\nwait 0.5");
  }
  EXPECT_EQ(plain().getInt(kQuest), 10);
  EXPECT_EQ(plain().getInt("Kill_Boss_WaterGhost"), 1);
  EXPECT_EQ(secure().getInt("Kill_Boss_All"), 0);
}

}  // namespace
