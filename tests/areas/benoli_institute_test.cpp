// The poisoned institute: its gas, its locks, and the two ways in which Melissa leaves it.
#include "combat/hit/RoleAttributes.h"
#include "core/Game_EventTimer.h"
#include "core/PlayerInTown.h"
#include "dialogue/visiting.h"
#include "hero/on_foot.h"

namespace {

constexpr int kMelissa = 11, kMelica = 12;
int& purifier = Game_EventTimer::Save_BenoliResearch_timer;

void enter(int floor) {
  const std::string area = join("BenoliResearch", floor, 'F');
  const std::string below = floor == 1 ? "Benoli" : join("BenoliResearch", floor - 1, 'F');
  play(join("travel Scene_", area, " OutDian_Scene_", below, "_To_", area, "\nwait 1.2"));
}

Object& part(const char* path) {
  return present<PlayerInTown>([](const PlayerInTown&) { return true; }).at(0)->root().at(path);
}

// Whatever lives on the floor: chests stay shut in a fight.
void clearTheFloor() {
  for (const auto& unit : present<RoleAttributes>([](const RoleAttributes& one) { return one.UserType == "Npc"; }))
    destroy(*unit);
  if (purifier > 0) runUntil([] { return !Game::IsFire; }, 12);
}

Ref<Object> escort(int row) {
  const auto found = present<RoleAttributes>([&](const RoleAttributes& one) { return one.ApcID == row; });
  return found.empty() ? nullptr : found.front();
}

void beginTheFight() {
  startOnFoot();
  purifier = 600;
  enter(5);
  ASSERT_TRUE(figure(76) && part("Shutter").isActive());
  setQuest(32, 3);
  runFrames(3);
  ASSERT_TRUE(!figure(76) && escort(kMelissa) && !part("Shutter").isActive());

  // The fight itself is not at issue here.
  const auto snakes = present<RoleAttributes>([](const RoleAttributes& one) { return one.Hp_max == 60000; });
  ASSERT_FALSE(snakes.empty());
  Object* whole = snakes.front().get();
  while (whole->parent() && whole->parent() != part("Shutter").parent()) whole = whole->parent();
  destroy(*whole);
  readOn();
}

TEST(BenoliInstitute, TheGasPoisonsUntilThePurifierIsStarted) {
  startOnFoot();
  enter(1);
  clearTheFloor();
  const RoleAttributes& stats = Game::Player_obj->get<RoleAttributes>();
  runSeconds(60);
  EXPECT_LT(stats.Hp, stats.Hp_max - 1000);
  ASSERT_FALSE(Game::Dead) << "there must be time to get down the stairs";

  ASSERT_TRUE(
      stepUpTo(present<Apc_NpcSay>([](const Apc_NpcSay& one) { return one.thisSay_Num == 100110; }).at(0), 1.8f));
  play("key E\nwait 0.2");
  readOn("是的");
  EXPECT_GT(purifier, 590);
  runSeconds(2);
  const int health = stats.Hp;
  runSeconds(3);
  EXPECT_GE(stats.Hp, health);
}

TEST(BenoliInstitute, TheGasFlickersEverFasterAndComesBackForGood) {
  startOnFoot();
  purifier = 600;
  enter(5);
  const Object& gas = part("Gas");
  const auto secondsUntilItTurns = [&](int left) {
    const bool before = gas.isActive();
    int frames = 0;
    for (; gas.isActive() == before && frames < 12 * 60; ++frames) {
      purifier = left;
      Game::Player_obj->get<RoleAttributes>().Hp = 3000;
      runFrames(1);
    }
    return float(frames) / 60;
  };
  EXPECT_EQ(secondsUntilItTurns(302), 12);
  for (const auto& [left, period] : {std::pair{299, 9}, {135, 4}, {59, 2}, {20, 2}})
    EXPECT_NEAR(secondsUntilItTurns(left), period, 0.1) << left;

  ASSERT_FALSE(gas.isActive());
  purifier = 0;
  play("until text \"空气净化装置停止了……\" within 2");
  EXPECT_TRUE(gas.isActive());
}

TEST(BenoliInstitute, EachNoteLiesBeforeTheLockThatItOpensForGood) {
  startOnFoot();
  purifier = 600;
  struct Floor {
    int number;
    std::string code, remembered;
    float passage;
  };
  for (const auto& [number, code, remembered, passage] :
       {Floor{1, "417093", "10000", 10.5f}, {2, "862514", "11000", -12.5f}}) {
    const std::string walkNorth = join("at ", passage, " 0.5\nstick 0 1\nwait 3\nstick off");
    enter(number);
    clearTheFloor();
    play("at -13.8 -7.4\nstick 180 0.5\nwait 0.3\nstick off\nkey E\nwait 1");
    EXPECT_EQ(secure().getInt(join("Items_BenoliResearchNote", number)), 1);
    closeTips();
    play(walkNorth);
    EXPECT_LT(Game::Player_Pos.y, 2.5f);

    ASSERT_TRUE(stepUpTo(part("StairLock/Panel")));
    play("key E\nwait 0.2");
    readOn("是的");
    for (const char digit : code) play(join("press \"", digit, '"'));
    play("press \"确认\"\nwait 0.5");
    EXPECT_EQ(plain().getText("BenoliResearchDoor_state"), remembered);
    closeTips();
    play("key Escape");

    enter(number);
    clearTheFloor();
    play(walkNorth);
    EXPECT_GT(Game::Player_Pos.y, 3.5f);
  }
}

TEST(BenoliInstitute, MelissaLeavesAndTheShutterWaitsForWhoeverIsBehindIt) {
  beginTheFight();
  play("at 3 6");
  setQuest(32, 4);
  runSeconds(1.8f);
  EXPECT_TRUE(escort(kMelissa));
  runSeconds(0.4f);
  readOn();
  EXPECT_FALSE(escort(kMelissa) || escort(kMelica) || figure(76));
  EXPECT_FALSE(part("Shutter").isActive());
  play("at 3 0\nwait 0.1");
  EXPECT_TRUE(part("Shutter").isActive());
}

TEST(BenoliInstitute, TheSnakeIsBeatenForGoodAsSoonAsItPays) {
  startOnFoot();
  purifier = 600;
  setQuest(32, 3);
  enter(5);
  readOn();
  const auto snake = present<RoleAttributes>([](const RoleAttributes& one) { return one.Hp_max == 60000; });
  snake.at(0)->get<RoleAttributes>().Hp = 0;
  runSeconds(1);
  EXPECT_TRUE(snake[0]) << "it still sinks";
  EXPECT_EQ(quest(32), 4);
  enter(5);
  EXPECT_TRUE(part("Shutter").isActive());
}

TEST(BenoliInstitute, MelicaFetchesHerFallenSister) {
  beginTheFight();
  escort(kMelissa)->place({-8, 0});
  escort(kMelissa)->get<RoleAttributes>().Hp = 0;
  play("at 6 -6");
  setQuest(32, 4);
  runSeconds(2.2f);
  readOn();
  ASSERT_TRUE(escort(kMelica));
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on || !escort(kMelica); }, 20));
  readOn();
  EXPECT_FALSE(escort(kMelissa) || escort(kMelica));
}

}  // namespace
