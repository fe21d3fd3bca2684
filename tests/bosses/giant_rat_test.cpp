/*
 * Fights Npc_Boss_Mouse first as a lone unit in the arena and then inside the real scenes.
 * rousedRat sets the quest to 1 before the spawn and marks the rat as hit, and the arena and Nina
 * tests start from it. The basin test earns that quest value by talking, drives the fight with
 * short scripts passed to play, and ends by talking again, so the quest goes from 1 to 2 and then
 * to 9999.
 */
#include <algorithm>

#include "bosses/Boss.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/visiting.h"
#include "enemies/arena.h"
#include "hero/on_foot.h"
#include "party/party.h"

namespace {

constexpr const char* kQuest = "FeederTask_00011_Save";

Boss& rousedRat(Vec2 place) {
  plain().setInt(kQuest, 1);
  Boss& rat = Arena::add<Boss>("Npc_Boss_Mouse", place);
  Arena::statsOf(rat).BeHit_On = true;
  return rat;
}

struct GiantRat : testing::Test, Arena {};

TEST_F(GiantRat, HitsHastenItsBurrowInWhichOrbsHealIt) {
  movePlayer({0, 30});
  Boss& rat = rousedRat({});
  rat.sighting.clear();
  statsOf(rat).Hp = 7000;
  // The flag is raised anew for each hit, every second frame: 50 hits take 100 frames, under two
  // seconds. The burrow then begins three to five seconds after the last.
  for (int hit = 0; hit < 50; ++hit) {
    statsOf(rat).BeHit_On = true;
    runFrames(2);
  }
  runSeconds(3);
  EXPECT_FALSE(statsOf(rat).IsInvincible);
  runSeconds(2);
  EXPECT_TRUE(statsOf(rat).IsInvincible && rat.object().tag() == Tag::Scene);
  runSeconds(12);
  EXPECT_TRUE(!statsOf(rat).IsInvincible && rat.object().tag() == Tag::Npc);
  EXPECT_GT(statsOf(rat).Hp, 7000);
}

TEST_F(GiantRat, AFloodFollowsItsRingAndStrikesEverybodyInTheChannel) {
  movePlayer({0, 35});
  Boss& rat = rousedRat({});
  rat.sighting.clear();
  const auto bystander = [](Vec2 place) -> RoleAttributes& {
    auto& stats = spawn("{tag: Npc, body: {kind: kinematic}, collider: {circle: 0.3}, RoleAttributes: {}}", place)
                      .get<RoleAttributes>();
    stats.Input(UnitKind::Npc, "bystander", "", kHealth, false, false, false, false, 1, 0, 0, 0, 0);
    return stats;
  };
  // Both stand at x -10 and differ only in y: 1 lies in the channel, 3 beyond its edge, so any
  // loss to dry would mean that the flood reaches too far.
  const RoleAttributes &wet = bystander({-10, 1}), &dry = bystander({-10, 3});

  const std::vector<Blow> blows = watch(48);
  const auto heavy = std::ranges::count(blows, 600, &Blow::attack);
  EXPECT_EQ(heavy, 9 + 15);
  EXPECT_LT(wet.Hp, kHealth - 14 * 500);
  EXPECT_EQ(dry.Hp, kHealth);
}

// As early as Dickel asks: a hunter of level 5 with the rocket launcher that he began with, and Leo at his side.
// He steps out of the channel when it boils.
TEST(GiantRatInItsBasin, IsBeatenOnFootAndThePowerIsSaved) {
  startOnFoot();
  secure().setInt("Hunter_Lv", 5);
  hireByKeys({"Leo"});
  arm(Player_1::kRocketLauncher);
  const auto callOnDickel = [] {
    closeTips();
    play("travel Scene_NewGrey_CityB1F OutDian_Scene_NewGrey_Lift_To_NewGrey_CityB1F\nwait 2");
    talkTo(16);
    closeTips();
  };
  callOnDickel();
  ASSERT_EQ(plain().getInt(kQuest), 1);
  hunter().stats().Hp = hunter().Human_HpMax;
  play("travel Scene_NewGrey_Sewer1F OutDian_Scene_NewGrey_Down_To_NewGrey_Sewer1F\nwait 3\nat 20 4\nstick 0 1");
  play("until area Scene_NewGrey_Sewer2F within 15\nwait 3\nstick 90 1\nuntil near -7 0 1.5 within 25");
  Ref<Object> rat;
  for (const Ref<Object>& unit : findTagged(Tag::Npc))
    if (unit->get<RoleAttributes>().IsBoss) rat = unit;
  ASSERT_TRUE(rat);

  // A fighting beat takes 0.4 s, so 1500 of them bound the fight at about ten minutes, apart from
  // dialogue. Each beat chooses afresh: answer a dialogue, leave the boiling channel on the side
  // where the hunter already is, or turn towards the rat and fire. K is pressed only under the Npc
  // tag, which the rat lacks while burrowed.
  for (int beat = 0; beat < 1500 && !Game::Dead && plain().getInt(kQuest) == 1; ++beat) {
    const bool boils = rat->get<Animator>().state() == "Skill" && std::abs(Game::Player_Pos.y) < 2.5f;
    const float bearing = -heading(Game::Player_Pos, rat->place(), 0);
    if (UI_NpcSay::NpcSay_on)
      play("stick off\nwait 1\nkey Space");
    else if (boils)
      play(join("stick ", Game::Player_Pos.y > 0 ? 0 : 180, " 1\nwait 0.4"));
    else
      play(join("stick ", toInt(bearing), " 1\nwait 0.15\nstick off\n", rat->tag() == Tag::Npc ? "key K\n" : "",
                "wait 0.25"));
  }
  EXPECT_EQ(plain().getInt(kQuest), 2);
  EXPECT_NEAR(plain().getInt("Boss_Mouse_Timer"), 3600, 1);  // it may have ticked within the last beat

  runSeconds(3);
  callOnDickel();
  EXPECT_EQ(plain().getInt(kQuest), 9999);
}

TEST(GiantRatAndNina, SheScreamsInPlaceOfItsIntroduction) {
  startWithTeam({"Nina"});
  rousedRat({0, 5});
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; }));
  play("until text \"老鼠！它看我了\" within 5");
  for (int click = 0; click < 6 && UI_NpcSay::NpcSay_on; ++click) play("wait 1\ntap 640 620\nwait 0.2");
  play("wait 1\nexpect no text \"前方大型生物\"");
  // She was hired by startWithTeam, so the scene itself has cost her the place.
  EXPECT_FALSE(Game_Team::isHired("Nina"));
}

}  // namespace
