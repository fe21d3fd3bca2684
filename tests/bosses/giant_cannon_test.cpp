/*
 * Puts Npc_Boss_Artillery through its beam, its six power units, its repair and its story stages.
 * The tests of the cannon call build, which stores Task_Main_ID before the spawn, and then let
 * game time run while they read lamps, beam, missiles and health. Game and Game_EventTimer hold
 * shared static state, so whatever the cannon should find when it starts is set before build. The
 * last test has no cannon and counts the shells of a shelling object.
 */
#include <algorithm>

#include "bosses/Boss.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "engine/draw/world_text.h"
#include "support/testing.h"

namespace {

struct GiantCannon : testing::Test, Arena {
  Ref<Boss> cannon;

  // Destroying the cannon of an earlier call lets a test build again at another stage without two
  // of them firing.
  void build(int stage, Vec2 place = {0, 12}) {
    plain().setInt("Task_Main_ID", stage);
    if (cannon) destroy(cannon->object());
    cannon = spawn("Npc_Boss_Artillery", place).get<Boss>();
    cannon->sighting.clear();
    runFrames(3);
  }
  Fighter& power(int number) const { return cannon->object().at(join("Power", number)).get<Fighter>(); }
  std::string countdown() const { return cannon->object().at("Countdown").get<WorldText>().text; }
  bool isBeaming() const { return cannon->object().findBelow<Bullet_Laser>(); }
  int lamps() const {
    int lit = 0;
    for (int i = 1; i <= 4; ++i) lit += cannon->object().at(join("Turret/Rails/Barrel/Light", i, "/Lit")).isActive();
    return lit;
  }
  int missilesIn(float seconds) { return int(std::ranges::count(watch(seconds), 100, &Blow::attack)); }
};

TEST_F(GiantCannon, FourLampsGoBeforeTheBeamAndRageShortensTheWait) {
  build(25);
  const struct {
    float time;
    int lamps;
    bool beam;
  } moments[] = {{6.8f, 0, false}, {7.2f, 1, false}, {9.2f, 3, false}, {12.3f, 4, false},
                 {12.7f, 4, true}, {15.8f, 4, true}, {16.2f, 0, false}};
  float now = 0;
  for (const auto& moment : moments) {
    // Moments are counted from the start, so each step runs only the difference: 6.8 s, then 7.2 -
    // 6.8 = 0.4 s. The exchange also leaves the new moment in now for the failure messages.
    runSeconds(moment.time - std::exchange(now, moment.time));
    EXPECT_EQ(lamps(), moment.lamps) << now;
    EXPECT_EQ(isBeaming(), moment.beam) << now;
  }
  EXPECT_LT(player().Hp, kHealth - 15 * 1000);

  statsOf(*cannon).Hp = 14000;  // the next charge takes 8 s, and its beam comes after 0.75
  runSeconds(3.2f);
  EXPECT_FALSE(isBeaming());
  runSeconds(0.7f);
  EXPECT_TRUE(isBeaming());
  Game::Dead = true;
  runFrames(3);
  EXPECT_FALSE(isBeaming());
}

TEST_F(GiantCannon, ItsBeamBurnsItsOwnPowerUnit) {
  build(25, {22, 0});
  runSeconds(17);
  EXPECT_LT(statsOf(power(2)).Hp, 3000);
  EXPECT_EQ(statsOf(power(1)).Hp, 5000);
}

TEST_F(GiantCannon, SixFallenUnitsSilenceItForAnHour) {
  openBag();
  build(23, {0, 60});
  for (int number = 1; number <= 6; ++number) {
    EXPECT_FALSE(cannon->Dead);
    // Health goes back to 30000 each round, so the first five falls read 25000, a loss of 5000
    // apiece. The sixth takes all of it, which a loss of 5000 alone would not explain.
    statsOf(*cannon).Hp = 30000;
    statsOf(power(number)).Hp = 0;
    runFrames(2);
    EXPECT_EQ(statsOf(*cannon).Hp, number < 6 ? 25000 : 0);
  }
  runFrames(1);
  EXPECT_EQ(UI_NpcSay::PasserbySay_List, (std::vector<std::string>{"无法破坏巨型炮", "重启前赶紧离开吧"}));
  EXPECT_EQ(plain().getInt("Task_Main_ID"), 25);
  EXPECT_EQ(plain().getInt("Boss_Artillery_Timer"), 3600);
  EXPECT_GT(secure().getInt("Items_zhupaoNeed"), 0);

  Game::ActionStop = false;
  for (const auto& [left, shown] : {std::pair{3600, "59:00"}, {3599, "59:59"}, {61, "01:01"}}) {
    Game_EventTimer::Boss_Artillery_Timer = left;
    runFrames(1);
    EXPECT_EQ(countdown(), join("系统修复: ", shown));
  }

  Game_EventTimer::Boss_Artillery_Timer = 0;
  runSeconds(2);
  EXPECT_EQ(countdown(), "");
  EXPECT_EQ(statsOf(*cannon).Hp, 30000);
  EXPECT_EQ(cannon->object().tag(), Tag::Npc);
  EXPECT_TRUE(!power(4).Dead && statsOf(power(4)).Hp == 5000 && statsOf(power(4)).IsNeutral);
  EXPECT_EQ(power(4).object().tag(), Tag::Npc);
}

TEST_F(GiantCannon, FoundUnderRepairItIsSceneryAndPaysNothing) {
  // The timer is set before build, so the cannon wakes in the middle of its repair.
  Game_EventTimer::Boss_Artillery_Timer = 100;
  build(26);
  spawn("Npc_paotai_2", {9, 9});
  EXPECT_EQ(missilesIn(6), 0);
  EXPECT_TRUE(cannon->Dead && power(1).Dead && !statsOf(*cannon).On);
  EXPECT_EQ(cannon->object().tag(), Tag::Scene);
  EXPECT_EQ(power(1).object().tag(), Tag::Scene);
  EXPECT_FALSE(plain().has("Boss_Artillery_Kill") || Game::Boss_on);
}

TEST_F(GiantCannon, LateInTheStoryItSleepsUntilAPowerUnitIsHit) {
  build(29, {0, 60});
  spawn("Npc_paotai_2", {9, 60});
  EXPECT_EQ(missilesIn(5), 2) << "its turrets fire at what it cannot see";

  build(30);
  watch(6);  // the last of them come down
  EXPECT_EQ(missilesIn(10), 0);
  EXPECT_FALSE(Game::Boss_on);
  statsOf(power(3)).BeHit_On = true;
  EXPECT_GT(missilesIn(8), 0);
  EXPECT_TRUE(Game::Boss_on);
}

TEST_F(GiantCannon, StrayShellsFallRoundThePlayerUntilItIsSilenced) {
  spawn("{extends: shelling, Shelling: {ground: [-2, -20, 40, 40]}}");
  // Samples ten times a second. A shell stays in view for many samples, and the set lets it be
  // counted and checked only when first seen.
  const auto shellsIn = [&](float seconds) {
    std::set<Ref<Object>> shells;
    for (int tenth = 0; tenth < int(seconds * 10); ++tenth, runFrames(6))
      for (Object* object : rootObjects())
        if (object->name == "stray_shell" && shells.insert(object).second) {
          EXPECT_GE(length(object->place()), 3);
          EXPECT_GE(object->place().x, -2);
        }
    return shells.size();
  };
  EXPECT_GT(shellsIn(40), 5u);
  plain().setInt("Boss_Artillery_Kill", 1);
  // Shells already on their way get two seconds to vanish before the count that must be 0.
  runSeconds(2);
  EXPECT_EQ(shellsIn(15), 0u);
}

}  // namespace
