// What sea creatures, crabs, amoebas, gulls and the gemini sharks do differently.
#include <algorithm>

#include "bosses/wanted/WantedBoss.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/Game_EventTimer.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "enemies/creatures/Brood.h"
#include "enemies/creatures/Gulls.h"

namespace {

// Each test gets a fresh Shore and runs Arena's helpers as its own. Only some tests call `flood`;
// the octopus test first runs without it, to show that the beast does nothing on land.
struct Shore : testing::Test, Arena {
  static void flood() { spawn("{extends: zone_water, collider: {box: [200, 200]}}"); }

  // The beast is turned once, to where the player stands at the moment of the call, so a later
  // movePlayer leaves its heading to its own code. Setting BeHit_On stands in for a first blow,
  // without taking any health.
  static Creature& addProvoked(const std::string& kind, Vec2 place) {
    Creature& beast = add<Creature>(kind, place);
    beast.object().face(Game::Player_Pos);
    beast.stats().BeHit_On = true;
    return beast;
  }

  // No blow is dealt: Hp is emptied, and the unit's own update has three frames to handle the
  // death. Callers read kill counters and gold straight afterwards, so rewards have to be booked
  // within those frames.
  static void slay(const Fighter& unit) {
    unit.stats().Hp = 0;
    runFrames(3);
  }

  // Only root objects are searched, so a creature parented to another object would not be counted.
  // The pointers are raw: take a new list after running frames in which a creature may die.
  static std::vector<Creature*> creatures() {
    std::vector<Creature*> all;
    for (Object* unit : rootObjects())
      if (auto* creature = unit->find<Creature>()) all.push_back(creature);
    return all;
  }

  // This compares with the full starting health, so once it is true it stays true until the player
  // is healed. It works only for the first injury in a test; later ones need a saved health to
  // compare with.
  static bool isHurt() { return player().Hp < kHealth; }
};

TEST_F(Shore, ABubbleOfPoisonFloatsUntilItIsTouched) {
  flood();
  const Ref<Object> bubble = spawn("Npc_BubbleBomb", {0, 6});
  runSeconds(2);
  ASSERT_TRUE(bubble);
  movePlayer({0, 6});
  runSeconds(1);
  EXPECT_FALSE(bubble);
}

TEST_F(Shore, ADiverIsAShadowThatOnlyTorpedoesReach) {
  flood();
  for (const char* kind : {"Npc_WarKillerWhale", "Npc_MissileShark", "Npc_JellyFish"}) {
    const Creature& diver = add<Creature>(kind, {0, 40});
    const Sprite& body = diver.object().at("Body").get<Sprite>();
    ASSERT_TRUE(runUntil([&] { return diver.stats().IsHide; }, 10.1f)) << kind;
    EXPECT_EQ(body.colour, (Color{0, 0, 0, 1}));
    EXPECT_FALSE(diver.object().at("Above").ownActive());
    // The ordinary blow has to come first. Health is compared with its maximum, so after a torpedo
    // has struck, the check that an ordinary blow does nothing could no longer hold.
    for (const bool isTorpedo : {false, true}) {
      Hit_Obj& blow = spawn("hit_area", diver.object().place()).get<Hit_Obj>();
      blow.Input(Game::Player_obj, Side::Apc, nullptr, false, 500, 0, false, false, false, 0);
      blow.IsInWater = isTorpedo;
      runSeconds(0.2f);
      EXPECT_EQ(diver.stats().Hp < diver.stats().Hp_max, isTorpedo) << kind;
    }
    // Together the two waits bracket the dive. With the two 0.2 second blows before them, the
    // diver must stay down for more than 5.8 seconds after it was seen to dive, and be up again by
    // about 10.3.
    EXPECT_FALSE(runUntil([&] { return !diver.stats().IsHide; }, 5.4f));
    EXPECT_TRUE(runUntil([&] { return !diver.stats().IsHide; }, 4.5f));
    EXPECT_EQ(body.colour, Color{});
    destroy(diver.object());
  }
}

TEST_F(Shore, TheWhaleShowsItsLaneForASecondAndThenRams) {
  const Creature& whale = add<Creature>("Npc_WarKillerWhale", {0, 5});
  const Object &lane = whale.object().at("Lane"), &ram = whale.object().at("Ram");
  EXPECT_FALSE(runUntil([&] { return lane.ownActive() || isHurt(); }, 8)) << "nobody has hit it";
  // The whale may have swum off during the eight quiet seconds, so it is put back at its starting
  // distance before it is provoked.
  whale.object().place({0, 5});
  whale.stats().BeHit_On = true;
  ASSERT_TRUE(runUntil([&] { return lane.ownActive(); }, 8));
  // The ram must stay off for 0.9 seconds after the lane appears, and the player must be hurt
  // within one more second, so the blow falls between 0.9 and 1.9 seconds after the warning.
  EXPECT_FALSE(runUntil([&] { return ram.ownActive(); }, 0.9f));
  ASSERT_TRUE(runUntil(isHurt, 1));
  EXPECT_EQ(ram.get<Hit_Obj>().Atk_Value, 2200);
  EXPECT_EQ(ram.get<Hit_Obj>().Debuff_Dizzy_timer, 5);
  runSeconds(2);
  EXPECT_FALSE(ram.ownActive() || lane.ownActive());
}

TEST_F(Shore, ADivedSharkHoldsItsGunsButNotItsMissiles) {
  const Creature& shark = add<Creature>("Npc_MissileShark", {0, 9});
  std::set<std::pair<int, bool>> fired;  // attack, and from under the water
  for (int frame = 0; frame < 60 * 200; ++frame) {
    // The state is read before the slice and compared again after it. Shots from a slice in which
    // the shark dives or surfaces are dropped, since they cannot be assigned to either state.
    const bool wasDived = shark.stats().IsHide;
    shark.stats().Hp = shark.stats().Hp_max / 4;  // in a rage its salvoes come sooner
    for (const Blow& shot : watch(0.02f))
      if (wasDived == shark.stats().IsHide) fired.emplace(shot.attack, wasDived);
  }
  // The sets must be equal, so what is absent counts too: a 120 shot from under the water, or any
  // other attack value, fails the test.
  EXPECT_EQ(fired, (std::set<std::pair<int, bool>>{{120, false}, {800, false}, {800, true}}));
}

TEST_F(Shore, AJellyfishKeepsStingingAfterTheChase) {
  const Creature& jelly = addProvoked("Npc_JellyFish", {0, 3});
  ASSERT_TRUE(runUntil(isHurt, 4));
  // Moving the player far away ends the chase, yet the Sting stays active: losing sight of the
  // target does not switch it off, while death does.
  movePlayer({0, -60});
  ASSERT_TRUE(runUntil([&] { return !jelly.Seeing; }));
  EXPECT_TRUE(jelly.object().at("Sting").ownActive());
  slay(jelly);
  EXPECT_FALSE(jelly.object().at("Sting").ownActive());
}

TEST_F(Shore, AnOctopusSwimsHindEndFirstAndSwingsRoundToFire) {
  const Creature& octopus = add<Creature>("Npc_OctopusCannon", {0, 17});
  // This is the animated part, which turns relative to the creature. Its local angle is 0 at the
  // shot and 180 again within 1.5 seconds, independently of where the octopus itself is heading.
  const Object& body = octopus.Npc_an->object();
  EXPECT_FALSE(runUntil([&] { return octopus.Seeing || octopus.stats().IsHide; }, 11)) << "it is on land";
  flood();
  ASSERT_TRUE(runUntil([&] { return octopus.Seeing; }, 5));
  // Counted from the moment it sees the player, the first shot must fall between 6.4 and 6.8
  // seconds, and there must be exactly one.
  EXPECT_TRUE(watch(6.4f).empty());
  const std::vector<Blow> shots = watch(0.4f);
  ASSERT_EQ(shots.size(), 1u);
  EXPECT_EQ(shots[0].attack, 700);
  EXPECT_EQ(body.localAngle(), 0);
  EXPECT_TRUE(runUntil([&] { return body.localAngle() == 180; }, 1.5f));
}

TEST_F(Shore, ASwampCrabRunsAtTheSpotWhereItsTargetStood) {
  const Creature& crab = addProvoked("Npc_SwampCrab", {0, 9});
  runSeconds(0.2f);
  // The crab has already chosen its goal when the player steps aside. Its x therefore stays near 0
  // while its y drops, and only the later check, past 0.4, shows that it has turned to the new
  // place.
  movePlayer({6, 6});
  runSeconds(2);
  EXPECT_NEAR(crab.object().place().x, 0, 0.1f);
  EXPECT_LT(crab.object().place().y, 8.2f);
  runSeconds(2.5f);
  EXPECT_GT(crab.object().place().x, 0.4f);
}

TEST_F(Shore, ACalmSwampCrabPinchesWhoeverStandsInItsWay) {
  Creature& crab = add<Creature>("Npc_SwampCrab", {0, 9});
  // The gap grows with the creature's own Biology_Rate: at a rate of 1 the crab stands at y =
  // 1.25. Angle 180 points it down the y axis at the player, although it is not provoked.
  crab.object().pose({0, 0.6f + 0.65f * crab.Biology_Rate}, 180);
  ASSERT_TRUE(runUntil(isHurt, 1));
  EXPECT_FALSE(crab.on);
  EXPECT_EQ(crab.teeth.payload.debuffs.at(0).points, toInt(200 * crab.Biology_Rate));
}

TEST_F(Shore, ALittleCrabReportsItsDeathToItsOwnerAndIsWorthNothing) {
  Brood& brood = spawn("{Brood: {}}", {0, 3}).get<Brood>();
  const Creature& first = brood.call(load("little_crab"), brood.object()).get<Creature>();
  ASSERT_TRUE(runUntil(isHurt));
  const Creature& second = brood.call(load("little_crab"), brood.object()).get<Creature>();
  runFrames(2);
  EXPECT_EQ(brood.LittleCrab_max, 2);
  // The first crab dies with its reward switched off and the second with it on. Both add to the
  // kill count and neither pays gold, so the missing gold does not depend on this flag.
  first.stats().Reward_on = false;
  slay(first);
  EXPECT_EQ(brood.LittleCrab_max, 1);

  // The owner goes first, so the second crab has nobody to report to when it dies; its kill must
  // still be counted.
  destroy(brood.object());
  slay(second);
  EXPECT_EQ(plain().getInt("Kill_LittleCrab"), 2);
  EXPECT_EQ(secure().getInt("Gold"), 0);
}

TEST_F(Shore, AnAmoebaDividesDownToTheFirstGenerationAndCountsOnce) {
  // Each entry gives the kind, its number of generations and its health per generation. An
  // Amoeba_1 starts at generation 4, so at a Biology_Rate of 1 it has 4 * 2000 = 8000 health, a
  // bite of 120 + 30 * 4 = 240 and a drop rate of 160 / 4 = 40.
  const std::tuple<std::string, int, int> kinds[] = {{"Amoeba_1", 4, 2000}, {"Amoeba_2", 5, 1500}};
  for (const auto& [kind, generations, health] : kinds) {
    add("Npc_" + kind, {0, 20});
    for (int generation = generations; generation >= 1; --generation) {
      const std::vector<Creature*> family = creatures();
      // The family doubles at each step: 1, 2, 4 and 8 for Amoeba_1. All fifteen die, but the kill
      // counter checked after the loop rises by one.
      ASSERT_EQ(family.size(), 1u << (generations - generation));
      for (const Creature* amoeba : family) {
        EXPECT_EQ(amoeba->stats().Hp_max, toInt(float(health * generation) * amoeba->Biology_Rate));
        EXPECT_EQ(amoeba->teeth.Atk, toInt(float(120 + 30 * generation) * amoeba->Biology_Rate));
        EXPECT_EQ(amoeba->drops.at(0).rate, 160 / generation);
        amoeba->stats().Hp = 0;
        // Generation 2 dies with its reward off, so gold must stand still in that round and rise
        // in the others.
        amoeba->stats().Reward_on = generation != 2;
      }
      const int gold = secure().getInt("Gold");
      runFrames(4);
      EXPECT_EQ(secure().getInt("Gold") > gold, generation != 2);
    }
    EXPECT_TRUE(creatures().empty());
    EXPECT_EQ(plain().getInt("Kill_" + kind), 1);
  }
}

TEST_F(Shore, AnAmoebaThatDividesAtTheWatersEdgeLosesNoHalf) {
  movePlayer({0, 300});
  spawn("{extends: zone_land, collider: {box: [40, 40]}}", {});
  // The water is 10 wide round x = 5, so its edge lies at x = 0. The amoeba is moved to x = -0.3
  // before it dies, where a half that comes off to the right would land in the water.
  spawn("{extends: zone_water, collider: {box: [10, 40]}}", {5, 0});
  const Creature& amoeba = add<Creature>("Npc_Amoeba_1", {-2, 0});
  runSeconds(1.5f);
  amoeba.object().place({-0.3f, 0});
  runFrames(2);
  amoeba.stats().Hp = 0;
  runSeconds(2);
  EXPECT_EQ(creatures().size(), 2u);
}

TEST_F(Shore, AGullFollowsItsPerchAndDropsDeadWhenHelpless) {
  const Ref<Gull> gull = add<Gull>("Npc_BirdAttack", {0, 8});
  Object& perch = createObject("Perch");
  perch.place({5, 8});
  gull->ToPos_obj = perch;
  EXPECT_TRUE(watch(6).empty());
  perch.pose({7, 9}, 40);
  runFrames(2);
  // The places must be equal, not merely close: a sitting gull is carried along with its perch,
  // even when the perch jumps.
  EXPECT_EQ(gull->object().place(), perch.place());
  EXPECT_EQ(gull->Npc_an->state(), "Sit");

  gull->ToPos_obj = nullptr;
  EXPECT_TRUE(runUntil(isHurt));
  gull->stats().State_Inaction = true;
  EXPECT_TRUE(runUntil([&] { return !gull; }, 1.1f));
  EXPECT_EQ(plain().getInt("Kill_BirdAttack"), 1);
}

TEST_F(Shore, TheBomberWaitsSixSecondsForEachBomb) {
  add("Npc_BridBomb", {0, 8});
  float last = 0;
  std::set<int> attacks;
  for (const Blow& blow : watch(40)) {
    attacks.insert(blow.attack);
    if (blow.attack != 500) continue;
    // `std::exchange` hands back the previous bomb's time while storing this one. As `last` starts
    // at 0, the first bomb is held to the same 5.9 second wait.
    EXPECT_GE(blow.time - std::exchange(last, blow.time), 5.9f);
  }
  EXPECT_EQ(attacks, (std::set{500, 2400}));
}

struct GeminiSharks : Shore {
  static WantedBoss& brown(Vec2 place) { return add<WantedBoss>("Npc_Boss_GeminiShark_1", place); }
  static WantedBoss& blue(Vec2 place) { return add<WantedBoss>("Npc_Boss_GeminiShark_2", place); }

  // A shark that may not be there removes itself within its first frames. The Ref is read before
  // `destroy`, which would otherwise make the answer false in both cases.
  static bool appears(const std::string& shark) {
    const Ref<Object> unit = spawn(shark, {50, 50});
    runFrames(3);
    const bool stays = bool(unit);
    destroy(unit);
    return stays;
  }
};

TEST_F(GeminiSharks, OnlyTheSecondKillCompletesTheBounty) {
  plain().setInt("GeminiShark_Max", 1);  // a stale count makes no second kill of the first
  slay(blue({0, 40}));
  EXPECT_EQ(plain().getInt("Kill_Boss_GeminiShark"), 1);
  EXPECT_EQ(plain().getInt("Boss_GeminiShark_Kill"), 0);
  EXPECT_EQ(plain().getInt("GeminiShark_Max"), 1);
  EXPECT_FALSE(UI_fire::Say_Defeat_on);
  EXPECT_FALSE(appears("Npc_Boss_GeminiShark_2"));

  slay(brown({0, -40}));
  EXPECT_EQ(plain().getInt("Boss_GeminiShark_Kill"), 1);
  EXPECT_EQ(Game_EventTimer::Boss_GeminiShark_Timer, 3600);
  EXPECT_TRUE(UI_fire::Say_Defeat_on);
  EXPECT_FALSE(appears("Npc_Boss_GeminiShark_1"));

  // Clearing the timer lets both sharks appear again and takes the pair's count back to 0, ready
  // for a new hunt.
  Game_EventTimer::Boss_GeminiShark_Timer = 0;
  EXPECT_TRUE(appears("Npc_Boss_GeminiShark_1") && appears("Npc_Boss_GeminiShark_2"));
  EXPECT_EQ(plain().getInt("GeminiShark_Max"), 0);
}

TEST_F(GeminiSharks, AHitOnOneBringsBoth) {
  const WantedBoss &near = brown({0, 30}), &far = blue({0, -35});
  runSeconds(4);
  EXPECT_FALSE(near.Seeing || far.Seeing);
  near.stats().BeHit_On = true;
  EXPECT_TRUE(runUntil([&] { return near.Seeing && far.Seeing; }, 4.1f));
}

TEST_F(GeminiSharks, ItBitesFromBelowLeapsAndSweepsItsBeam) {
  const WantedBoss& shark = brown({0, 12});
  const RoleAttributes& stats = shark.stats();
  ASSERT_TRUE(runUntil(isHurt, 3.8f));
  EXPECT_TRUE(stats.IsImmune_Hit && !stats.CanLock && shark.object().tag() == Tag::SceneEdge);
  ASSERT_TRUE(runUntil([&] { return !stats.IsHide; }, 6));
  EXPECT_TRUE(!stats.IsImmune_Hit && stats.CanLock && shark.object().tag() == Tag::Npc);
  EXPECT_TRUE(runUntil([&] { return stats.IsHide; }, 6));

  // The laser is looked up afresh at each call, because it exists only while the beam lasts: more
  // than 7.3 and less than 7.7 seconds after it is first found.
  const auto beam = [&] { return shark.object().findBelow<Bullet_Laser>(); };
  ASSERT_TRUE(runUntil(beam, 60));
  EXPECT_EQ(beam()->object().get<Hit_Obj>().Atk_Value, 400);
  const int health = player().Hp;
  runSeconds(7.3f);
  EXPECT_TRUE(beam());
  EXPECT_LT(player().Hp, health);
  runSeconds(0.4f);
  EXPECT_FALSE(beam());
}

}  // namespace
