// The beasts of the ice: the royal mammoths, the snow monster king and the remade queen.
#include <algorithm>
#include <functional>

#include "bosses/story/StoryBoss.h"
#include "bosses/wanted/WantedBoss.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "enemies/creatures/Creature.h"

namespace {

constexpr const char *kKing = "Npc_Boss_MammothKing", *kQueen = "Npc_Boss_MammothQueen",
                     *kRaging = "Npc_Boss_RageMammothKing", *kQuest = "FeederTask_00034_Save";

struct RoyalMammoths : testing::Test, Arena {
  RoyalMammoths() { player().IsInLand = true; }

  static void hit(const Fighter& unit) {
    unit.stats().BeHit_On = true;
    runFrames(2);
  }

  // The attacks of the blows that fall while so many seconds pass; nobody reads what is said.
  std::set<int> blowsWithin(float seconds) {
    std::set<int> attacks;
    for (int part = 0; part < int(seconds * 10); ++part) {
      UI_NpcSay::NpcSay_on = false;
      Game::Npc_all.clear();  // the world's list of them
      for (Object* unit : peekTagged(Tag::Npc)) Game::Npc_all.push_back(unit);
      for (const Blow& blow : watch(0.1f)) attacks.insert(blow.attack);
    }
    return attacks;
  }
  void pass(float seconds) { blowsWithin(seconds); }
};

TEST_F(RoyalMammoths, KeepThePeaceUntilOneIsHitAndThenRouseEachOtherAndTheHerd) {
  auto& king = add<StoryBoss>(kKing, {0, 12});
  auto& queen = add<StoryBoss>(kQueen, {8, 12});
  auto& near = add<Creature>("Npc_Mammoth", {-6, 14});
  auto& far = add<Creature>("Npc_Mammoth", {-60, 14});
  pass(12);
  EXPECT_TRUE(king.Seeing && statsOf(king).IsNeutral && statsOf(queen).IsNeutral);
  EXPECT_EQ(player().Hp, kHealth);

  hit(king);
  pass(8);
  EXPECT_TRUE(queen.on);
  EXPECT_FALSE(near.on);
  pass(4);
  EXPECT_TRUE(near.on);
  EXPECT_FALSE(far.on);
}

TEST_F(RoyalMammoths, AreRousedByAMammothThatFightsBesideThem) {
  auto& king = add<StoryBoss>(kKing, {2, 12});
  auto& mammoth = add<Creature>("Npc_Mammoth", {-2, 12});
  hit(mammoth);
  for (int second = 0; second < 11; ++second) {
    mammoth.object().place({-2, 12});
    king.object().place({2, 12});
    pass(1);
  }
  EXPECT_TRUE(king.on);
}

TEST_F(RoyalMammoths, TheKingSlamsLeapsTramplesAndGores) {
  auto& king = add<StoryBoss>(kKing, {0, 8});
  hit(king);
  std::set<int> blows;
  for (int second = 0; second < 90; ++second) {
    if (second % 12 == 0) movePlayer(king.object().toWorld({0, 7}));
    blows.merge(blowsWithin(1));
  }
  for (const int attack : {300, 3000, 8000, 12000}) EXPECT_EQ(blows.count(attack), 1u) << attack;
}

TEST_F(RoyalMammoths, SceneryHoldsTheKingsLeapButNotTheRagingOne) {
  for (const char* kind : {kKing, kRaging}) {
    auto& king = add<StoryBoss>(kind, {0, 9});
    Object& rock = spawn("{tag: Scene, collider: {circle: 1}}", {0, 4.5f});
    hit(king);
    bool leapt = false;
    for (int frame = 0; frame < 25 * 60 && !leapt; ++frame) {
      UI_NpcSay::NpcSay_on = false;
      king.object().pose({0, 9}, 180);
      runFrames(1);
      leapt = king.object().find<Buff_EarthquakeUp>() != nullptr;
    }
    EXPECT_EQ(leapt, kind == kRaging) << kind;
    destroy(king.object());
    destroy(rock);
    runFrames(2);
  }
}

TEST_F(RoyalMammoths, TheKingOutlivesABlowForHisQueenAndAvengesHer) {
  auto& king = add<StoryBoss>(kKing, {0, 12});
  auto& queen = add<StoryBoss>(kQueen, {8, 12});
  pass(3);
  statsOf(king).Hp = 15'000;
  runFrames(1);
  EXPECT_GT(statsOf(king).Hp, 40'000);
  EXPECT_TRUE(king.on);
  EXPECT_EQ(statsOf(king).Buff_AtkRateUp_Value, 0);
  statsOf(king).Hp = 0;
  runFrames(1);
  EXPECT_TRUE(king.Dead);

  plain().setInt(kQuest, 0);
  auto& widower = add<StoryBoss>(kKing, {0, 40});
  destroy(king.object());
  statsOf(queen).Reward_on = statsOf(widower).Reward_on = false;
  pass(3);
  statsOf(queen).Hp = 0;
  runFrames(3);
  EXPECT_TRUE(widower.on);
  EXPECT_FLOAT_EQ(statsOf(widower).Buff_AtkRateUp_Value, 1);
}

TEST_F(RoyalMammoths, TheQueenOnlyStrengthensHerKingAndMournsHim) {
  auto& king = add<StoryBoss>(kKing, {0, 14});
  auto& queen = add<StoryBoss>(kQueen, {12, 14});
  pass(3);
  hit(queen);
  int strengthened = 0;
  for (int second = 0; second < 300; ++second) {
    pass(1);
    const RoleAttributes& own = statsOf(king);
    strengthened += own.Buff_AtkRateUp_Value > 0 || own.Buff_DefRateUp_Value > 0 || own.Buff_MoveSpeed_rateUp > 0;
  }
  EXPECT_GT(strengthened, 60);
  EXPECT_LT(distance(king.object().place(), queen.object().place()), 12);

  statsOf(king).Hp = 0;
  pass(20);
  ASSERT_TRUE(king.Dead);
  const Vec2 vigil = queen.object().place();
  pass(5);
  EXPECT_LT(distance(vigil, queen.object().place()), 0.1f);
}

TEST_F(RoyalMammoths, TheFirstToFallBeginsTheQuestAndStaysAndNoneComesBack) {
  const Ref<StoryBoss> queen = add<StoryBoss>(kQueen, {0, 12});
  statsOf(*queen).Hp = 0;
  pass(60);
  EXPECT_EQ(plain().getInt(kQuest), 1);
  EXPECT_EQ(plain().getInt("Kill_Boss_MammothQueen"), 1);
  ASSERT_TRUE(queen);
  EXPECT_EQ(queen->object().tag(), Tag::Scene);

  const Ref<Object> king = spawn(kKing, {0, 30});
  Object& guest = spawn(kKing, {9, 30});
  guest.get<RoleAttributes>().Reward_on = false;
  const Ref<Object> unpaid = guest;
  runFrames(2);
  EXPECT_FALSE(king);
  EXPECT_TRUE(unpaid);
}

TEST_F(RoyalMammoths, TheRagingKingStaysAwayForThreeHoursAndAnswersTheHuntersSkills) {
  const Ref<StoryBoss> king = add<StoryBoss>(kRaging, {0, 9});
  hit(*king);
  int leaps = 0;
  for (int attempt = 0; attempt < 12; ++attempt) {
    Game::IsApcSkill_on = true;
    for (int frame = 0; frame < 150; ++frame) {
      UI_NpcSay::NpcSay_on = false;
      king->object().pose({0, 9}, 180);
      runFrames(1);
      if (frame == 5) leaps += king->object().find<Buff_EarthquakeUp>() != nullptr;
    }
  }
  EXPECT_GE(leaps, 2);
  EXPECT_LE(leaps, 10);

  statsOf(*king).Hp = 0;
  runFrames(2);
  EXPECT_EQ(plain().getInt("Boss_RageMammothKing_Timer"), 10'800);
  EXPECT_EQ(plain().getInt(kQuest), 0);
  const Ref<Object> next = spawn(kRaging, {0, 30});
  runFrames(2);
  EXPECT_FALSE(next);
}

// ---- the snow monster king ----

struct SnowMonsterKing : RoyalMammoths {
  Ref<WantedBoss> king = add<WantedBoss>("Npc_Boss_SnowMonsterKing", {0, 9});

  SnowMonsterKing() {
    spawn("{Npc_all: {}}");
    hit(*king);
  }

  // Step by step, with the player where he is wanted.
  void follow(float seconds, float apart, const std::function<void()>& look) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      UI_NpcSay::NpcSay_on = false;
      if (apart > 0) movePlayer(king->object().place() - Vec2{0, apart});
      runFrames(1);
      look();
    }
  }
  static int apes() {
    return int(
        std::ranges::count_if(peekTagged(Tag::Npc), [](Object* unit) { return unit->name == "Npc_SnowMonster"; }));
  }
};

TEST_F(SnowMonsterKing, PeltsItsPreyWithIceComesDownOnItAndIsOnTheGroundAgain) {
  bool flew = false;
  std::set<int> blows;
  for (int second = 0; second < 80; ++second) {
    blows.merge(blowsWithin(1));
    flew |= statsOf(*king).IsInSky;
  }
  EXPECT_TRUE(flew);
  for (const int attack : {500, 2000, 3500}) EXPECT_EQ(blows.count(attack), 1u) << attack;

  statsOf(*king).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(statsOf(*king).IsInSky);
  EXPECT_EQ(king->object().depth(), 0);
  EXPECT_EQ(plain().getInt("Boss_SnowMonsterKing_Timer"), 10'800);
}

TEST_F(SnowMonsterKing, GivesUpLeapingAtWhatItCannotReach) {
  player().IsInSky = true;
  int volleys = 0;
  bool threw = false;
  follow(100, 12, [&] {
    EXPECT_FALSE(statsOf(*king).IsInSky);
    const bool throws =
        std::ranges::any_of(rootObjects(), [](Object* thing) { return thing->name == "snow_king_throw_mark"; });
    volleys += throws && !std::exchange(threw, throws);
    threw = throws;
  });
  EXPECT_GE(volleys, 3);
}

TEST_F(SnowMonsterKing, CallsFourApesAndSendsStrayedOnesAway) {
  int most = 0;
  follow(200, 12, [&] { most = std::max(most, apes()); });
  EXPECT_EQ(most, 4);
  for (Object* unit : peekTagged(Tag::Npc)) {
    if (unit->name != "Npc_SnowMonster") continue;
    EXPECT_FALSE(unit->get<RoleAttributes>().Reward_on);
    EXPECT_GT(unit->get<RoleAttributes>().Buff_AtkRateUp_Value, 0);
    unit->move({300, 0});
  }
  int fewest = 4;
  follow(50, 25, [&] { fewest = std::min(fewest, apes()); });
  EXPECT_LT(fewest, 4);
}

// ---- the queen whom engineers have remade ----

struct RemadeQueen : RoyalMammoths {
  Ref<WantedBoss> queen = add<WantedBoss>("Npc_Boss_ReformMammothQueen", {0, 14});

  RemadeQueen() { hit(*queen); }

  // The attacks of her blows while the player stays so far in front of her.
  std::set<int> blowsAt(float apart, int seconds) {
    std::set<int> blows;
    for (int part = 0; part < seconds * 5; ++part) {
      movePlayer(queen->object().toWorld({0, apart}));
      blows.merge(blowsWithin(0.2f));
      queen->object().eachBelow<Hit_Obj>([&](const Hit_Obj& blow) { blows.insert(blow.Atk_Value); });  // her ram
    }
    return blows;
  }
};

TEST_F(RemadeQueen, ShootsAndLaunchesFromAfarAndRamsAndBurstsAtHerFeet) {
  const std::set<int> afar = blowsAt(11, 40), near = blowsAt(4, 40);
  for (const int attack : {2000, 1000, 1200}) EXPECT_EQ(afar.count(attack), 1u) << attack;
  for (const int attack : {5000, 1500}) {
    EXPECT_EQ(afar.count(attack), 0u) << attack;
    EXPECT_EQ(near.count(attack), 1u) << attack;
  }
}

TEST_F(RemadeQueen, ThrowsOverCoverButNotUnderARoof) {
  for (const bool isInside : {true, false}) {
    Game::InSide_on = isInside;
    bool threw = false;
    for (int second = 0; second < 45; ++second) {
      queen->object().pose({0, 14}, 180);
      movePlayer({0, -1});
      Object& cover = spawn("{tag: Scene, collider: {circle: 1}}", {0, 8});
      pass(1);
      destroy(cover);
      for (const Object* thing : rootObjects()) threw |= thing->name == "deer_landing_mark";
    }
    EXPECT_NE(threw, isInside);
  }
}

TEST_F(RemadeQueen, AHeavyWoundEnragesAndHardensHerForTwentySeconds) {
  pass(4);
  EXPECT_EQ(statsOf(*queen).Def_value, 1650);
  statsOf(*queen).Hp -= 20'000;
  pass(0.5f);
  EXPECT_EQ(statsOf(*queen).Def_value, 3300);
  EXPECT_TRUE(statsOf(*queen).Immune_Debuff_Ice);
  pass(21);
  EXPECT_EQ(statsOf(*queen).Def_value, 1650);
  EXPECT_FALSE(statsOf(*queen).Immune_Debuff_Ice);
}

}  // namespace
