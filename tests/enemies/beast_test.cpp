// What bears, grazers, raptors, apes and swarm insects do differently.
#include <algorithm>

#include "combat/shots/Bullet_Track.h"
#include "core/yard.h"
#include "enemies/arena.h"
#include "enemies/creatures/Band.h"
#include "enemies/creatures/Creature.h"

namespace {

struct Beasts : testing::Test, Arena {
  // One of this size level, which hunts the dummy.
  static Creature& addOfLevel(const std::string& kind, Vec2 place, int level = 1) {
    for (;;) {
      Creature& beast = add<Creature>(kind, place);
      if (beast.Biology_Lv == level) return beast;
      destroy(beast.object());
      runFrames(1);
    }
  }

  static Creature& addProvoked(const std::string& kind, Vec2 place) {
    Creature& beast = add<Creature>(kind, place);
    beast.object().face(Game::Player_Pos);
    hit(beast, 1);
    return beast;
  }

  static void hit(const Fighter& beast, int points) {
    beast.stats().Hp -= points;
    beast.stats().BeHit_On = true;
    runFrames(1);
  }

  // The next blow of this strength, wherever it rides.
  static const Hit_Obj* awaitBlow(int attack, float seconds) {
    const Hit_Obj* found = nullptr;
    runUntil(
        [&] {
          for (Object* root : rootObjects())
            root->eachBelow<Hit_Obj>([&](const Hit_Obj& blow) {
              if (blow.object().isActive() && blow.Atk_Value == attack) found = &blow;
            });
          return found != nullptr;
        },
        seconds);
    return found;
  }

  static float paceOf(const Fighter& beast) {
    const Vec2 before = beast.object().place();
    runFrames(1);
    return distance(before, beast.object().place()) * 60 / beast.Speed;
  }
};

TEST(Bands, AreWholeSharesOfTheSight) {
  const std::tuple<float, int, float> cases[] = {{10.1f, 10, 0}, {10, 10, 30},    {5, 10, 60}, {3.2f, 10, 60},
                                                 {3, 10, 100},   {2.3f, 10, 100}, {2, 10, 0},  {5.5f, 20, 100}};
  for (const auto& [range, sight, angle] : cases) EXPECT_EQ(spiralAngle(bandOf(range, sight)), angle) << range;
}

TEST_F(Beasts, ABearSwipesWithEitherPawAndItsSizeCountsInTheWound) {
  const Creature& bear = addOfLevel("Npc_WildBear", {0, 3}, 2);
  const Hit_Obj* swipe = awaitBlow(195, 10);
  ASSERT_TRUE(swipe);
  EXPECT_EQ(swipe->Debuff_Blood_value, 195);
  EXPECT_EQ(bear.Npc_an->state(), "Hit1");
  EXPECT_TRUE(runUntil([&] { return bear.Npc_an->state() == "Hit2"; }, 0.6f));
}

TEST_F(Beasts, AGiantBearGallopsUpAndSlamsWhateverItsSize) {
  for (const auto& [level, slam] : {std::pair{1, 120}, {3, 192}}) {
    const Creature& bear = addOfLevel("Npc_WhiteBear", {0, 9}, level);
    runSeconds(0.5f);
    EXPECT_NEAR(paceOf(bear), 3, 0.05);
    EXPECT_EQ(bear.See_Num, 20);
    EXPECT_EQ(bear.Npc_an->speed, 3);

    // A target that stays in its jaws is bitten without a pause; this one keeps beside it.
    const Hit_Obj* blow = nullptr;
    for (int frame = 0; frame < 6 * 60 && !blow; ++frame) {
      movePlayer(bear.object().place() + bear.object().right() * 1.9f);
      blow = awaitBlow(slam, 0.02f);
    }
    ASSERT_TRUE(blow);
    EXPECT_TRUE(blow->IsFixed);
    EXPECT_EQ(blow->Debuff_Dizzy_timer, 1);
    EXPECT_EQ(blow->object().parent(), bear.Hitdian.get());
    destroy(bear.object());
    movePlayer({0, 0});
  }
}

TEST_F(Beasts, TheBlackBearShowsItsLaneAndCharges) {
  const Creature& bear = addOfLevel("Npc_BlackBear", {0, 19});
  for (int frame = 0; frame < int(8.5f * 60); ++frame) {
    bear.object().place({0, 8});
    runFrames(1);
  }
  EXPECT_TRUE(bear.object().at("Lane").isActive());
  const Hit_Obj* charge = awaitBlow(2250, 3);
  ASSERT_TRUE(charge);
  EXPECT_EQ(charge->Debuff_Blood_value, 1500);
  EXPECT_NEAR(length(bear.object().get<Body>().velocity), 12, 0.6);
  EXPECT_TRUE(runUntil([] { return player().Hp < kHealth - 2000; }, 1));
}

TEST_F(Beasts, AChargerBacksOffAndItsDashReachesFromItsFullRange) {
  for (const auto& [kind, reach, horn] :
       {std::tuple{"Npc_WhiteRhinoceros", 10.f, 2500}, {"Npc_ArmoredCentrosaurus", 6.f, 1800}}) {
    const Creature& beast = addProvoked(kind, {0, 12.9f});
    const Object& lane = beast.object().at("Lane");
    for (int frame = 0; frame < 4 * 60; ++frame) {
      beast.object().place({0, 12});
      runFrames(1);
    }
    ASSERT_TRUE(runUntil([&] { return lane.isActive(); })) << kind;
    EXPECT_NEAR(range(beast), reach, 0.7);
    ASSERT_TRUE(awaitBlow(horn, 3.1f));
    EXPECT_GT(range(beast), reach + 1);

    const int health = player().Hp;
    runSeconds(2.1f);
    EXPECT_LT(player().Hp, health - horn / 2) << kind;
    EXPECT_FALSE(beast.teeth.shots->isActive());
    EXPECT_TRUE(beast.Firing);
    destroy(beast.object());
  }
}

TEST_F(Beasts, AMammothHealsInPeaceAndBreaksIntoARun) {
  Creature& mammoth = add<Creature>("Npc_Mammoth", {0, 12.5f});
  statsOf(mammoth).Hp = 40'000;
  runSeconds(2.1f);
  EXPECT_NEAR(statsOf(mammoth).Hp, 40'450, 60);

  mammoth.object().place({0, 12.5f});
  hit(mammoth, 1);
  runSeconds(1);
  EXPECT_NEAR(paceOf(mammoth), 1, 0.05);
  runSeconds(3.1f);
  EXPECT_NEAR(paceOf(mammoth), 3, 0.05);
  EXPECT_TRUE(runUntil([] { return player().Debuff_Engine_on; }));
}

TEST_F(Beasts, ARaptorVanishesAndIsFoundByManyHitsOrAHeavyOne) {
  const Enemy& raptor = add("Npc_ArmoredRaptors", {0, 10});
  const auto isHidden = [&] { return raptor.object().tag() == Tag::Scene && !statsOf(raptor).CanLock; };
  EXPECT_TRUE(awaitBlow(300, 5));
  ASSERT_TRUE(runUntil(isHidden, 21));
  for (int count = 0; count < 40; ++count) hit(raptor, 1);
  const Hit_Obj* missile = awaitBlow(800, 9.1f);
  ASSERT_TRUE(missile);
  EXPECT_EQ(missile->object().get<Bullet_Track>().Tag_obj, Game::Player_obj);
  const int health = player().Hp;
  EXPECT_TRUE(runUntil([&] { return player().Hp < health - 700; }, 3));
  for (int count = 0; count < 29; ++count) hit(raptor, 1);
  EXPECT_TRUE(isHidden());
  hit(raptor, 1);
  EXPECT_EQ(raptor.object().tag(), Tag::Npc);

  ASSERT_TRUE(runUntil(isHidden, 21));
  runSeconds(3.1f);
  hit(raptor, 500);
  EXPECT_TRUE(isHidden());
  hit(raptor, 1);
  EXPECT_FALSE(isHidden());
}

TEST_F(Beasts, AnApeThrowsAtThePlaceWhereItsTargetStood) {
  const std::tuple<const char*, int, int> cases[] = {
      {"Npc_BlackMokey", 1, 1440}, {"Npc_BlackMokey", 2, 1512}, {"Npc_SnowMonster", 3, 1320}};
  for (const auto& [kind, level, impact] : cases) {
    movePlayer({1, 1});
    const Creature& ape = addOfLevel(kind, {1, -8}, level);
    ASSERT_TRUE(awaitBlow(300, 20)) << kind;
    movePlayer({30, 0});
    const Hit_Obj* landing = awaitBlow(impact, 3);
    ASSERT_TRUE(landing) << impact;
    EXPECT_LT(distance(landing->object().place(), {1, 1}), 0.5f);
    if (level == 3)
      EXPECT_NEAR(landing->Debuff_Ice_value, 39, 7);
    else
      EXPECT_EQ(landing->Debuff_Dizzy_timer, 3);
    destroy(ape.object());
    runSeconds(1);
  }
}

TEST_F(Beasts, AnArmedApeFiresOnlyAfterItWasAimedAt) {
  const Creature& ape = addOfLevel("Npc_ArmedBlackMokey", {0, 9});
  const auto aimPast = [&](float degrees, float seconds) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      Game::Player_obj->angle(heading(Game::Player_Pos, ape.object().place()) + degrees);
      if (awaitBlow(200, 0.02f)) return true;
    }
    return false;
  };
  EXPECT_FALSE(aimPast(23, 12));
  EXPECT_FALSE(ape.Firing);
  EXPECT_TRUE(aimPast(18, 5));
}

TEST_F(Beasts, ABeetleClingsShocksAndBurnsOutUnlessItIsStunned) {
  const Ref<Creature> beetle = addProvoked("Npc_ElectricInsect", {0, 3});
  player().IsInLand = true;
  ASSERT_TRUE(awaitBlow(120, 10));
  const Vec2 hold = beetle->object().place();
  movePlayer({5, 0});
  runSeconds(4.8f);
  EXPECT_LT(distance(beetle->object().place(), hold + Vec2{5, 0}), 0.1f);
  EXPECT_TRUE(player().Debuff_Engine_on);
  runSeconds(0.3f);
  EXPECT_FALSE(beetle);
  EXPECT_EQ(plain().getInt("Kill_ElectricInsect"), 1);

  const Ref<Creature> other = addProvoked("Npc_ElectricInsect", {5, 3});
  ASSERT_TRUE(awaitBlow(120, 10));
  other->stats().Debuff_Dizzy(8, false, true);
  runSeconds(6);
  ASSERT_TRUE(other);
  EXPECT_FALSE(other->teeth.shots->isActive());
}

TEST_F(Beasts, ABeeRousesOnlyItsOwnKinNearbyAndDropsWhenFrozen) {
  const Ref<Creature> bee = addProvoked("Npc_ScoutBee", {0, 6});
  const Creature &near = add<Creature>("Npc_ScoutBee", {4, 0}), &far = add<Creature>("Npc_ScoutBee", {90, 0}),
                 &beetle = add<Creature>("Npc_ElectricInsect", {-4, 0});
  Game::Npc_all = findTagged(Tag::Npc);
  runSeconds(9);
  EXPECT_FALSE(near.on);
  runSeconds(2);
  EXPECT_TRUE(near.on);
  EXPECT_FALSE(far.on || beetle.on);

  bee->stats().Debuff_Freeze_timer = 3;
  EXPECT_TRUE(runUntil([&] { return !bee; }, 1.1f));
}

}  // namespace
