// What every companion must be able to do. A new one joins the table.
#include <algorithm>

#include "party/companions/Companion.h"
#include "party/party.h"

namespace {

struct Row {
  const char* id;
  bool killsInVehicle;   // Luka's only repairs
  bool (*skillShows)();  // soon after the team skill, against `target`
};

Ref<RoleAttributes> target;

const Row kCompanions[] = {
    {"Leo", true, [] { return statsOf(Game::Player_obj)->Buff_AThood_Value > 0; }},
    {"Louis", true, [] { return watchBlows(1).contains(900); }},
    {"Kaluo", true, [] { return watchBlows(1).contains(500); }},
    {"Luka", false, [] { return shows("启动辅助修理机"); }},
    {"Lina", true, [] { return statsOf(Game::Player_obj)->Buff_AtkUp_Value == 100; }},
    {"Kalan", true, [] { return shows("借过一下！"); }},
    {"Nina", true, [] { return member().object().get<Companion>().Speed > 4; }},
    {"Palu", true, [] { return shows("导弹填装") && member().object().get<Companion>().Firing; }},
};

class EveryCompanion : public testing::TestWithParam<Row> {
 protected:
  static void expectKill() {
    target = addTarget({5, 3}, 3000);
    EXPECT_TRUE(runUntil([] { return !target || target->Hp < 1; }, 60)) << target->Hp;
  }
};

TEST_P(EveryCompanion, FollowsThroughAGate) {
  startWithTeam({GetParam().id});
  play("stick 0 1\nuntil near 0 30 6 within 60");
  EXPECT_TRUE(member().IsMechanics);
  EXPECT_LT(lagOf(), 7);
  play("until area Scene_TestCellar within 30\nstick off\nwait 4");
  EXPECT_EQ(member().ID, GetParam().id);
  EXPECT_LT(lagOf(), 4);
}

TEST_P(EveryCompanion, KillsOnFoot) {
  startWithTeam({GetParam().id}, true);
  EXPECT_FALSE(member().IsMechanics);
  expectKill();
}

TEST_P(EveryCompanion, KillsInTheVehicle) {
  startWithTeam({GetParam().id});
  if (GetParam().killsInVehicle) expectKill();
}

TEST_P(EveryCompanion, StandsStillWhileParked) {
  startWithTeam({GetParam().id});
  member().On = false;
  const Vec2 berth = member().object().place();
  play("at 8 0\nwait 2");
  EXPECT_LT(distance(member().object().place(), berth), 0.1f);
}

TEST_P(EveryCompanion, IsSentRoundThePlayersTank) {
  startWithTeam({GetParam().id}, true);
  member().object().pose({0, -2}, 0);
  member().MovePos = {0, 3};
  EXPECT_TRUE(runUntil([] { return distance(member().object().place(), {0, 3}) < 0.2f; }, 8));
}

// The team calls on him by itself after half a minute of fighting.
TEST_P(EveryCompanion, UsesTheTeamSkill) {
  startWithTeam({GetParam().id});
  target = addTarget({5, 3}, 100'000'000);
  ASSERT_TRUE(runUntil([] { return member().Skill_Ready; }, 5));
  EXPECT_FALSE(GetParam().skillShows());
  ASSERT_TRUE(runUntil([] { return member().object().get<Companion>().TeamSkill_cd > 0; }, 95));
  EXPECT_TRUE(runUntil(GetParam().skillShows, 10));
  runSeconds(1);
  EXPECT_FALSE(member().Skill_Ready);
}

INSTANTIATE_TEST_SUITE_P(Party, EveryCompanion, testing::ValuesIn(kCompanions),
                         [](const auto& row) { return row.param.id; });

TEST(Companions, WhoFightHandToHandGetRoundThePlayersTank) {
  startWithTeam({"Kaluo", "Nina", "Kalan"}, true);
  Game_Team::TankOffApcInFire("Kalan", {0, -5});
  runSeconds(1);
  for (int slot = 1; slot <= 3; ++slot) member(slot).object().pose({0, -1.2f * float(slot)}, 0);
  addTarget({0, 4}, kTough);
  std::set<int> arrived;
  EXPECT_TRUE(runUntil(
      [&] {
        for (int slot = 1; slot <= 3; ++slot)
          if (member(slot).object().place().y > 1.5f) arrived.insert(slot);
        return arrived.size() == 3;
      },
      12));
}

TEST(Leo, SteersHisCarRoundThePlayersTank) {
  startWithTeam({"Leo"}, true);
  play("until units 遥控车 == 1 within 11");
  const RoleAttributes& foe = addTarget({0, 5}, kTough);
  ASSERT_TRUE(runUntil([] { return Game::IsFire && companion().Tag_obj; }));
  for (const Ref<Object>& thing : findTagged(Tag::Scene))
    if (const auto* car = statsOf(thing); car && car->Name == "遥控车") thing->pose({0, -1}, 0);
  EXPECT_TRUE(runUntil([&] { return foe.BeHit_Atk > 1500; }, 7));
}

TEST(Leo, HisDroneRamsItsWayToThePlayerAndTurnsToShells) {
  startWithTeam({"Leo"});
  member().object().pose({0, -11}, 0);
  member().Debuff_Engine(100, false, true);
  addTarget({0, -5}, kTough);
  runSeconds(2);
  callSkill();
  EXPECT_TRUE(watchBlows(2).contains(1000));
  EXPECT_EQ(statsOf(Game::Player_obj)->Buff_AThood_Value, 10000);

  const auto roots = rootObjects();
  const Object& drone = **std::ranges::find(roots, "leo_drone", &Object::name);
  spawn(join("{extends: shell, tag: ", Tag::NpcHit, ", Bullet_Fly: {Bullet_Hp: 20, Speed: 0.1}}"), {-4, 0});
  EXPECT_TRUE(runUntil([&] { return distance(drone.place(), {-2, 0}) < 0.5f; }, 2));
}

}  // namespace
