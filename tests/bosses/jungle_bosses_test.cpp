// The giant snake, in its pit and at large, and the iron turtle.
#include <algorithm>

#include "bosses/story/StoryBoss.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"

namespace {

constexpr const char* kQuest = "FeederTask_00032_Save";

struct JungleBosses : testing::Test, Arena {
  static StoryBoss& unannounced(const std::string& unit, Vec2 place) {
    auto& boss = spawn(unit, place).get<StoryBoss>();
    boss.sighting.clear();
    runFrames(2);
    return boss;
  }

  static std::vector<Object*> segmentsOf(const StoryBoss& snake) {
    std::vector<Object*> segments = peekTagged(Tag::Npc);
    std::erase_if(segments, [&](Object* unit) { return unit->get<RoleAttributes>().TagObj != snake.object(); });
    return segments;
  }

  // What a blow at its last segment costs it, as a share of what one at its head does.
  static float shareOfABlow(const StoryBoss& snake) {
    RoleAttributes& head = statsOf(snake);
    const auto cost = [&](RoleAttributes& part) {
      head.Hp = head.Hp_max;
      part.HpDown(100'000, -1, false, false, nullptr, 0);
      return float(head.Hp_max - std::exchange(head.Hp, head.Hp_max));
    };
    return cost(segmentsOf(snake).back()->get<RoleAttributes>()) / cost(head);
  }

  // To within the point that is cut off a strengthened blow.
  static bool has(const std::vector<Blow>& blows, int attack) {
    return std::ranges::any_of(blows,
                               [&](const Blow& blow) { return blow.attack == attack || blow.attack == attack - 1; });
  }
};

TEST_F(JungleBosses, TheCobraChargesEveryHalfMinuteEvenWhenAlone) {
  movePlayer({0, 500});
  const StoryBoss& snake = unannounced("Npc_Boss_KingCobra", {});
  EXPECT_NEAR(shareOfABlow(snake), 0.2f, 0.04f);
  RoleAttributes& own = statsOf(snake);
  own.Hp = 50'000;
  runSeconds(20.5f);
  EXPECT_EQ(own.Buff_AThood_Value, 0) << "the glow has not reached its neck";
  runSeconds(2);
  EXPECT_EQ(std::exchange(own.Buff_AThood_Value, 0), 9000);
  runSeconds(10);
  EXPECT_EQ(own.Buff_AThood_Value, 0) << "one shield to a phase";
  const int healed = own.Hp;
  EXPECT_NEAR(healed, 59'000, 1200);
  runSeconds(17);
  EXPECT_EQ(own.Hp, healed);
  runSeconds(4);
  EXPECT_EQ(own.Buff_AThood_Value, 9000);
}

TEST_F(JungleBosses, TheCobraHoldsTogetherThroughAFightAndItsCarcassIsHarmless) {
  StoryBoss& snake = unannounced("Npc_Boss_KingCobra", {0, 30});
  const std::vector<Blow> blows = watch(200);
  EXPECT_TRUE(has(blows, 1500) || has(blows, 2210)) << "spit";
  EXPECT_TRUE(has(blows, 2500) || has(blows, 3510)) << "lunge";
  EXPECT_TRUE(has(blows, 500) && has(blows, 910)) << "bites, dormant and powered";
  EXPECT_LT(range(snake), 7);

  const std::vector<Object*> segments = segmentsOf(snake);
  for (Object* segment : segments)
    EXPECT_TRUE(std::ranges::any_of(
        segments, [&](Object* other) { return other != segment && distance(other->place(), segment->place()) < 1; }));

  movePlayer(segments[8]->place());
  statsOf(snake).AThood(9000, 99);
  runSeconds(2);
  EXPECT_TRUE(segments[8]->at("Shield").isActive());
  statsOf(snake).Hp = 0;  // as fire leaves it, through its shield
  runSeconds(10);
  EXPECT_EQ(plain().getInt("Boss_KingCobra_Timer"), 7200);
  EXPECT_TRUE(peekTagged(Tag::Npc).empty());
  EXPECT_TRUE(peekTagged(Tag::NpcHit).empty());
  for (Object* segment : segments) {
    EXPECT_TRUE(segment->get<Collider>().trigger()) << "it would bar the way";
    EXPECT_FALSE(segment->at("Shield").isActive());
  }

  spawn("Npc_Boss_KingCobra", {});
  runFrames(3);
  EXPECT_TRUE(peekTagged(Tag::Npc).empty()) << "one that stays away leaves no coils";
}

TEST_F(JungleBosses, TheSnakeOfThePitRisesKeepsItsTailThereAndFallsBackIn) {
  plain().setInt(kQuest, 3);
  movePlayer({0, 30});
  const Ref<StoryBoss> snake = unannounced("Npc_Boss_KingCobra_1", {});
  runSeconds(4.5f);
  EXPECT_FALSE(snake->Boss_on);
  EXPECT_TRUE(has(watch(90), 1200));
  EXPECT_NEAR(length(snake->object().place()), 20, 0.5f);
  EXPECT_NEAR(shareOfABlow(*snake), 0.5f, 0.08f);

  statsOf(*snake).Hp = 0;
  runSeconds(1);
  EXPECT_EQ(secure().getInt("Gold"), 5000);
  EXPECT_EQ(plain().getInt(kQuest), 4) << "whoever leaves now would be paid again";
  ASSERT_TRUE(runUntil([&] { return !snake; }));
  EXPECT_EQ(UI_NpcSay::PasserbySay, "巨大变异蛇掉下去了！");
}

TEST_F(JungleBosses, TheFlurryOfTheSnakeOfThePitReachesWhoeverStandsStill) {
  movePlayer({0, 12});
  unannounced("Npc_Boss_KingCobra_1", {});
  int bites = 0, hits = 0;
  for (int frame = 0; frame < 240 * 60; ++frame) {
    runFrames(1);
    for (const Object* bite : rootObjects()) {
      if (bite->name != "cobra_bite" || bite->get<Hit_Obj>().Atk_Value != 300 || !seen.insert(bite).second) continue;
      ++bites;
      hits += distance(bite->place(), Game::Player_Pos) < bite->get<Collider>().radius() + 0.6f;
    }
  }
  EXPECT_GT(hits, bites / 4) << "of " << bites;
}

TEST_F(JungleBosses, TheTurtleShootsForwardRamsBackwardAndIsHardOnlyWhileShut) {
  StoryBoss& turtle = unannounced("Npc_Boss_IronArmoredCannon", {0, 8});
  RoleAttributes& own = statsOf(turtle);
  EXPECT_TRUE(watch(20).empty());
  EXPECT_TRUE(own.IsNeutral);

  own.BeHit_On = true;
  movePlayer(turtle.object().toWorld({0, 8}));
  const std::vector<Blow> shot = watch(9.5f);
  EXPECT_TRUE(has(shot, 3000) && has(shot, 2000));
  EXPECT_EQ(own.Def_value, 5000);

  ASSERT_TRUE(runUntil([&] { return turtle.Npc_an->state() == "ToHit"; }));
  movePlayer(turtle.object().toWorld({0, -3}));
  const int health = player().Hp;
  ASSERT_TRUE(runUntil([&] { return own.Def_value == 20'000; }, 4));
  runSeconds(0.5f);
  EXPECT_TRUE(own.Immune_Debuff_Dizzy);
  EXPECT_LT(player().Hp, health - 1500);
  EXPECT_TRUE(runUntil([&] { return own.Def_value == 5000 && !own.Immune_Debuff_Dizzy; }, 11));
}

}  // namespace
