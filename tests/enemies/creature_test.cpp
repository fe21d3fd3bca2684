/*
 * Puts ants, a neutral wanderer, the war dog and hyenas before the arena's player and checks their
 * numbers, bites, sight, deaths and headings. A test adds its units, changes their stats directly
 * and then lets time pass: watch returns the blows that fell meanwhile, while runFrames and
 * runSeconds just advance the game. Pauses and the leash are static members of Game, so they act
 * on every unit in the arena at once.
 */
#include "enemies/creatures/Creature.h"

#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

struct Creatures : testing::Test, Arena {};

TEST_F(Creatures, SizeLevelsScaleBodyAndNumbers) {
  // With 80 as the second argument, a roll of 79 stays at level 1, 80 to 94 give level 2, and 95
  // gives level 3.
  for (const auto& [roll, level] : {std::pair{79, 1}, {80, 2}, {94, 2}, {95, 3}})
    EXPECT_EQ(Creature::Size::of(roll, 80).level, level);

  // Exp, Gold, sight, health, defence, bite, the rate of the first drop
  using Numbers = std::array<int, 7>;
  // The rows are levels 1 to 3. Six numbers grow by 1.3 and 1.6 with the fraction cut off, so 5
  // gold become 6 and 8. The drop rate is divided by the same factors: 100 becomes 76 and 62.
  const std::map<std::string, std::array<Numbers, 3>> kinds{
      {"Npc_ant_1",
       {{{30, 5, 13, 1200, 200, 80, 100}, {39, 6, 16, 1560, 260, 104, 76}, {48, 8, 20, 1920, 320, 128, 62}}}},
      {"Npc_ant_3",
       {{{200, 125, 16, 200, 20000, 120, 40},
         {260, 162, 20, 260, 26000, 156, 30},
         {320, 200, 25, 320, 32000, 192, 25}}}}};
  float x = 100;
  for (const auto& [kind, levels] : kinds) {
    std::set<int> met;
    // The level is left to chance, so ants are added until all three levels have been met. The
    // limit of 300 ends the loop if one never turns up, and the check after it then fails.
    for (int tries = 0; met.size() < 3 && tries < 300; ++tries) {
      const Creature& ant = add<Creature>(kind, {x += 3, 0});
      const RoleAttributes& stats = statsOf(ant);
      met.insert(ant.Biology_Lv);
      EXPECT_EQ((Numbers{ant.Exp, ant.Gold, ant.See_Num, stats.Hp, stats.Def_value, ant.teeth.Atk, ant.drops[0].rate}),
                levels[ant.Biology_Lv - 1]);
      EXPECT_EQ(ant.object().scale().x, ant.Biology_Rate);
      // Mass is multiplied by the level itself, unlike the scale, which follows Biology_Rate.
      EXPECT_EQ(ant.object().get<Body>().mass, load(kind).get<Body>().mass * float(ant.Biology_Lv));
    }
    EXPECT_EQ(met.size(), 3u);
  }
}

TEST_F(Creatures, AnAntBitesOnceForEachCooldownAndNotInAPause) {
  Creature& ant = add<Creature>("Npc_ant_1", {0, 3});
  EXPECT_TRUE(ant.Seeing);
  // Six seconds pass unchecked so that the ant can come within reach. The next two then hold about
  // ten bites, one every 0.2 seconds.
  watch(6);
  const auto bites = watch(2);
  EXPECT_NEAR(bites.size(), 10, 1);
  EXPECT_EQ(bites.at(0).attack, ant.teeth.Atk);
  EXPECT_LT(player().Hp, kHealth);

  Game::ActionStop = true;
  EXPECT_TRUE(watch(10).empty());
  Game::ActionStop = false;

  statsOf(ant).AtkUp(10, 20, "test");
  statsOf(ant).AtkRateUp(0.5f, 20, "test");
  // The flat bonus is added before the rate is applied: a level 1 ant with 80 gives (80 + 10) * 3
  // / 2 = 135, not 80 * 1.5 + 10 = 130.
  EXPECT_EQ(watch(2).back().attack, (ant.teeth.Atk + 10) * 3 / 2);
}

TEST_F(Creatures, DeathWaitsForAPausePaysOnceAndLeavesACorpseForFifteenSeconds) {
  // A Ref turns false once its object is destroyed, which is how the end of the corpses is seen.
  // The second ant dies without a reward, so the kill count must stop at 1.
  const Ref<Enemy> ant = add("Npc_ant_1", {0, 50}), unpaid = add("Npc_ant_1", {5, 50});
  statsOf(*unpaid).Reward_on = false;
  statsOf(*ant).Hp = statsOf(*unpaid).Hp = 0;
  Game::ActionStop = true;
  runSeconds(1);
  EXPECT_FALSE(ant->Dead);

  Game::ActionStop = false;
  // The time runs from the end of the pause: 14.9 seconds and then 0.2 more enclose the fifteenth.
  runSeconds(14.9f);
  EXPECT_TRUE(ant->Dead && unpaid->Dead);
  EXPECT_EQ(ant->object().tag(), "Scene_bian");
  EXPECT_EQ(plain().getInt("Kill_ant_1"), 1);
  runSeconds(0.2f);
  EXPECT_FALSE(ant || unpaid);
}

TEST_F(Creatures, SightKeepsItsDecisionThenTheAntWalksHome) {
  Enemy& ant = add("Npc_ant_1", {0, 10});
  // This puts 40 units between them. The ant still holds on to its sight after 2.8 seconds, and
  // has given it up by 4.3.
  movePlayer({0, -30});
  runSeconds(2.8f);
  EXPECT_TRUE(ant.Seeing);
  runSeconds(1.5f);
  EXPECT_FALSE(ant.Seeing);
  runSeconds(12);
  EXPECT_LT(distance(ant.object().place(), {0, 10}), 1);

  statsOf(ant).BeHit_On = true;
  runSeconds(4);
  EXPECT_TRUE(ant.Seeing) << "a hit rouses it from any distance";
  runSeconds(5);
  EXPECT_FALSE(ant.Seeing);
}

TEST_F(Creatures, TheLeashEndsAChaseUnlessItKeepsFighting) {
  Enemy &ant = add("Npc_ant_1", {0, 12}), &keen = add("Npc_ant_1", {0, -12});
  statsOf(keen).IsKeepFight = true;
  // Both ants start twelve units from the player, so with the leash at 1 a chase soon overruns it.
  // IsKeepFight alone sets them apart.
  Game::Npc_toStartMax = 1;
  runSeconds(4.5f);
  EXPECT_FALSE(ant.Seeing);
  EXPECT_TRUE(keen.Seeing);
}

TEST_F(Creatures, ANeutralWandererStrollsUntilItIsHit) {
  // The template inherits the ant's teeth and overrides three fields, so the wanderer is able to
  // bite once it is roused.
  Creature& cow =
      add<Creature>("{extends: Npc_ant_1, Npc_ant_1: {leash: none, neutral: true, inactionFirst: true}}", {0, 8});
  EXPECT_TRUE(watch(9).empty());
  EXPECT_TRUE(statsOf(cow).IsNeutral);
  EXPECT_GT(distance(cow.object().place(), {0, 8}), 0.3f);
  EXPECT_GT(range(cow), 5);

  statsOf(cow).Debuff_Dizzy(2, false, true);
  runFrames(2);
  // The hit arrives while the two-second stun lasts, and half a second later it must still be
  // unanswered.
  statsOf(cow).BeHit_On = true;
  runSeconds(0.5f);
  EXPECT_FALSE(cow.on) << "the hit is answered when the stun ends";
  EXPECT_FALSE(watch(25).empty());
  EXPECT_FALSE(statsOf(cow).IsNeutral);
}

TEST_F(Creatures, TheWarDogIntroducesItselfOnceAndFiresWithinTenUnits) {
  Enemy& dog = add("Npc_Boss_WarDog", {0, 14});
  EXPECT_TRUE(watch(2.5f).empty());
  // Reading the line also resets it to 0, so the later check for 0 shows that the dog has not
  // spoken again.
  EXPECT_EQ(std::exchange(UI_NpcSay::NpcSay_Num, 0), 10003);
  watch(3);
  statsOf(dog).Debuff_Auto(10, false, true);
  EXPECT_NEAR(watch(3).size(), 19, 2);
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 0);

  // Unlike the unpaid ant, the dog is counted as killed even without its reward.
  statsOf(dog).Reward_on = false;
  statsOf(dog).Hp = 0;
  runFrames(1);
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 10004);
  EXPECT_TRUE(Game::BulletTime_on);
  EXPECT_EQ(plain().getInt("Kill_WarDog"), 1);
}

TEST_F(Creatures, AHyenaVeersOnlyInFrontOfItsTarget) {
  // In front of the target, the hyena aims 70 degrees off the straight line, with the sign
  // depending on its side. From behind, at {0, -3}, it runs straight at him.
  for (const auto& [place, veer] : {std::pair{Vec2{1, 3}, 70}, {{-1, 3}, -70}, {{0, -3}, 0}}) {
    Enemy& hyena = add("Npc_Hyena", place);
    while (!hyena.Tag_obj) runFrames(1);
    EXPECT_NEAR(angleBetween(heading(hyena.object().place(), {}), hyena.Rot_z), veer, 2);
    destroy(hyena.object());
  }
}

}  // namespace
