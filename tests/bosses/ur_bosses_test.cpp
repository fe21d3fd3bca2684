// Nilotes, the stranger in the crater, and the examiner in its machine.
#include <algorithm>

#include "bosses/bounty_hunter.h"
#include "bosses/story/StoryBoss.h"
#include "combat/fields/Bullet_Imprisonment.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "party/Game_Hunter.h"
#include "support/testing.h"

namespace {

struct UrBosses : testing::Test, Arena {
  static StoryBoss& unannounced(const std::string& unit, Vec2 place) {
    auto& boss = spawn(unit, place).get<StoryBoss>();
    // Cleared before the first frames run, because the boss may already make use of it in them.
    boss.sighting.clear();
    runFrames(2);
    return boss;
  }
  static long countOf(const std::vector<Blow>& blows, int attack) {
    return std::ranges::count(blows, attack, &Blow::attack);
  }
  static Object* hook() {
    const auto objects = rootObjects();
    const auto found = std::ranges::find(objects, "nilotes_hook", &Object::name);
    // Null when no hook is out, so callers have to test the result before they use it.
    return found == objects.end() ? nullptr : *found;
  }
};

// ---- Nilotes ----

TEST_F(UrBosses, NilotesNailsHisPreyDownAndReelsInAnEmptyHook) {
  StoryBoss& nilotes = unannounced("Npc_Boss_Nilotes", {0, 8});
  nilotes.Speed_temp = 0;
  nilotes.object().angle(180);
  Body& body = Game::Player_obj->get<Body>();
  // A dynamic body moves by its velocity, which the test uses to pull against the hook.
  body.kind = Body::Kind::Dynamic;
  for (int frame = 0; frame < 10 * 60 && !player().IsCaught; ++frame) runFrames(1);
  ASSERT_TRUE(player().IsCaught);
  const Ref<Object> claw = hook();
  ASSERT_TRUE(claw);
  runFrames(2);
  const Vec2 caught = claw->place();

  int held = 0;
  // The velocity is set anew before each frame, so he pulls all the time. Four free seconds at
  // speed 3 would take him twelve units away, but the hook has to keep him within half a unit. The
  // claw is tested before it is searched because it may vanish during the loop.
  for (; held < 10 * 60 && claw && claw->find<Bullet_Imprisonment>(); ++held) {
    body.velocity = {3, 0};
    runFrames(1);
  }
  EXPECT_NEAR(held, 4 * 60, 20);
  EXPECT_LT(distance(Game::Player_obj->place(), caught), 0.5f);
  // Without this he could drift off by himself once the hook lets go, and the distance below would
  // say nothing about the hook.
  body.velocity = {};
  runSeconds(0.5f);
  EXPECT_FALSE(claw) << "it is back on the car";
  EXPECT_LT(distance(Game::Player_obj->place(), caught), 0.5f) << "without its catch";
}

TEST_F(UrBosses, NilotesFiresOnlyAtWhatIsBeforeHimAndNear) {
  StoryBoss& nilotes = unannounced("Npc_Boss_Nilotes", {0, 9});
  // With neither speed nor turning he keeps the angle set here, so the test alone decides what
  // lies before him.
  nilotes.Speed_temp = nilotes.turnRate = 0;
  nilotes.object().angle(180);
  const std::vector<Blow> blows = watch(15);
  EXPECT_NEAR(countOf(blows, 120), 100, 8);
  EXPECT_GE(countOf(blows, 1200), 2 * 4 + 2) << "two volleys, and both hooks";

  nilotes.object().angle(100);
  // The result is dropped on purpose: blows already on their way when he was turned may still land
  // in these six seconds.
  watch(6);
  EXPECT_TRUE(watch(10).empty()) << "he has his back to the target";
}

TEST_F(UrBosses, NilotesFleesAndStaysAwayWhateverHisRewardsSay) {
  for (const int goodness : {0, -50}) {
    Game_Hunter::Hunter_GaE = goodness;
    // The fall in the first round leaves 7200 behind, and a running timer makes the next Nilotes
    // vanish, as the end of the test shows. So both the stored and the live value go back to zero
    // before each spawn.
    plain().setInt("Boss_Nilotes_Timer", 0);
    Game_EventTimer::Boss_Nilotes_Timer = 0;
    const Ref<StoryBoss> nilotes = unannounced("Npc_Boss_Nilotes", {0, 15});
    ASSERT_TRUE(nilotes);
    statsOf(*nilotes).Reward_on = false;
    statsOf(*nilotes).Hp = 0;
    runFrames(2);
    EXPECT_FALSE(nilotes);
    EXPECT_EQ(Game_EventTimer::Boss_Nilotes_Timer, 7200);
    EXPECT_EQ(plain().getInt("Boss_Nilotes_Kill"), 1);
  }
  // This key adds up over both rounds, while Boss_Nilotes_Kill above stays at 1.
  EXPECT_EQ(plain().getInt("Kill_Boss_Nilotes"), 2);
  const Ref<Object> again = spawn("Npc_Boss_Nilotes", {0, 15});
  runFrames(2);
  EXPECT_FALSE(again);
}

struct NilotesFight : testing::Test, BountyHunter {};

TEST_F(NilotesFight, HeIsDrivenOffHisYardWithThePartsOfTheTrainLine) {
  equip({{"Zhupao", "Zhupao4"}, {"Fupao", "Fupao3"}, {"Se", "Se4"}, {"Power", "Power4"}, {"Chassis", "Chassis3"}}, 6);
  play("travel Scene_UrPredator OutDian_Scene_UR_To_UrPredator\nwait 2\nat 30 -38\nuntil text \"出现了）\" within 8");
  fight("Boss_Nilotes", {30, -28}, 6);
  play("until text \"大意了\" within 3\nexpect plain Boss_Nilotes_Timer > 7100");
}

// ---- the alien ----

TEST_F(UrBosses, TheStrangerNeverFightsAndItsDeathBeginsAQuestOnce) {
  const Ref<StoryBoss> alien = unannounced("Npc_Boss_ET", {0, 3});
  statsOf(*alien).BeHit_On = true;
  EXPECT_TRUE(watch(20).empty());
  EXPECT_EQ(player().Hp, kHealth);
  EXPECT_EQ(alien->object().place(), (Vec2{0, 3}));

  const int gold = secure().getInt("Gold");
  statsOf(*alien).Hp = 0;
  runSeconds(30);
  EXPECT_TRUE(alien) << "it stays where it fell";
  EXPECT_EQ(plain().getInt("FeederTask_00021_Save"), 1);
  EXPECT_EQ(secure().getInt("Gold"), gold);

  const Ref<Object> again = spawn("Npc_Boss_ET", {0, 8});
  runFrames(2);
  EXPECT_FALSE(again);
}

// ---- the aerocraft ----

struct Aerocraft : UrBosses {
  static constexpr const char* kCraft = "Npc_ApostleAerocraft_1";

  // As the world does it now and then.
  static void listUnits() { Game::Npc_all = findTagged(Tag::Npc); }

  static RoleAttributes& addPartner(Vec2 place) {
    return spawn(
               "{extends: Npc_tank_1, RoleAttributes: {Name: 狂暴坦克, Hp_max: 20000}, Npc_tank_1: {Speed_temp: 0, "
               "See_Num: 0}}",
               place)
        .get<RoleAttributes>();
  }
  // Waits for On to go off and stops early when it does. True means that this happened within the
  // given seconds.
  static bool joins(const Ref<Enemy>& craft, float seconds) {
    for (int frame = 0; frame < int(seconds * 60) && statsOf(*craft).On; ++frame) runFrames(1);
    return !statsOf(*craft).On;
  }
};

TEST_F(Aerocraft, ItJoinsAGreatMachineFightsForItAndFallsWithIt) {
  RoleAttributes& partner = addPartner({6, 12});
  const Ref<Enemy> craft = add(kCraft, {0, 14});
  // Comes after both spawns, since the list holds only what exists at the moment it is made.
  listUnits();
  ASSERT_TRUE(joins(craft, 30));
  EXPECT_EQ(partner.Hp_max, 32000);
  EXPECT_EQ(partner.Hp, 32000);
  runSeconds(1.1f);
  EXPECT_EQ(partner.Buff_AtkUp_Value, 300);
  EXPECT_EQ(craft->object().place(), partner.object().place());
  EXPECT_NE(craft->object().tag(), Tag::Npc) << "nobody aims at the sky above it";
  movePlayer({6, 4});
  // Each watch runs its own ten seconds, so the two attacks are counted over different stretches
  // of the fight, twenty seconds in all.
  EXPECT_GT(countOf(watch(10), 400) + countOf(watch(10), 80), 4);

  partner.Hp = 0;
  runFrames(4);
  EXPECT_FALSE(craft);
  EXPECT_EQ(plain().getInt("Kill_ApostleAerocraft_1"), 1);
}

TEST_F(Aerocraft, EachHasAPartnerOfItsOwnAndOneThatVanishesCountsAsFallen) {
  RoleAttributes& partner = addPartner({6, 12});
  const Ref<Enemy> first = add(kCraft, {4, 13}), second = add(kCraft, {-16, 10});
  listUnits();
  ASSERT_TRUE(joins(first, 20));
  runSeconds(1);
  EXPECT_TRUE(second);
  // Removed outright, without its Hp reaching zero, and the craft must still take this as a fall.
  destroy(partner.object());
  runFrames(4);
  EXPECT_FALSE(first);
  EXPECT_TRUE(second);
}

TEST_F(Aerocraft, ItStrengthensOthersAndLeavesWhenThereAreNone) {
  const Ref<Enemy> craft = add(kCraft, {0, 14});
  RoleAttributes& tank =
      spawn("{extends: Npc_tank_1, Npc_tank_1: {Speed_temp: 0, See_Num: 0}}", {5, 0}).get<RoleAttributes>();
  listUnits();
  runSeconds(36);
  EXPECT_EQ(tank.Buff_AtkUp_Value, 50);
  EXPECT_FALSE(craft->Dead);
  destroy(tank.object());
  runSeconds(40);
  // Measured 40 seconds after the tank went. Another ten must add more than 30 units, so it leaves
  // at over 3 units per second on average.
  const float away = range(*craft);
  runSeconds(10);
  EXPECT_GT(range(*craft), away + 30);
  runSeconds(25);
  EXPECT_FALSE(craft);
}

}  // namespace
