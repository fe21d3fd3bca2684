// What every companion must be able to do. A new one joins the table.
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

}  // namespace
