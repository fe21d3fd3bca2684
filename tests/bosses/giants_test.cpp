// The tyrannosaurus, the brontosaurus and the saucer.
#include <algorithm>

#include "bosses/wanted/Npc_Boss_BatteryTyrannosaurus.h"
#include "bosses/wanted/Npc_Boss_UFO_Aola.h"
#include "bosses/wanted/Npc_Boss_WarshipBrontosaurus.h"
#include "combat/fields/Bullet_Imprisonment.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "support/testing.h"
#include "units/Npc_autoFire.h"

namespace {

struct Giants : testing::Test, Arena {
  Giants() {
    Game::Boss_toStartMax = 10000;
    movePlayer({1, 0});  // (0, 0) is no place to aim at
  }

  // Steps one frame at a time and returns the time taken, 90 frames being 1.5 s. When the limit
  // runs out it fails the test but still returns, so callers go on to compare. The condition is
  // evaluated once more after the loop, so it must bear repeating.
  static float secondsUntil(auto holds, float most = 60) {
    int frames = 0;
    for (; !holds() && frames < int(most * 60); ++frames) runFrames(1);
    EXPECT_TRUE(holds()) << "it never came to pass";
    return float(frames) / 60;
  }
  // With no damage given this is a hit that costs no health, which lets a test count hits apart
  // from wounds. The frame lets the unit take notice before the next one.
  static void hit(const Enemy& unit, int damage = 0) {
    statsOf(unit).Hp -= damage;
    statsOf(unit).BeHit_On = true;
    runFrames(1);
  }
  static int count(const std::string& name) {
    return int(std::ranges::count_if(rootObjects(), [&](const Object* object) { return object->name == name; }));
  }
  static const std::vector<std::string>& lines() { return UI_NpcSay::PasserbySay_List; }

  // A multiset keeps repeats, so a test may ask how often an attack landed as well as whether it
  // did.
  std::multiset<int> attacksIn(float seconds) {
    std::multiset<int> attacks;
    for (const Blow& blow : watch(seconds)) attacks.insert(blow.attack);
    return attacks;
  }
};

struct Tyrannosaurus : Giants {
  // As a member it is spawned after the Giants constructor has moved the player, so it meets the
  // player at {1, 0}.
  Npc_Boss_BatteryTyrannosaurus& rex = add<Npc_Boss_BatteryTyrannosaurus>("Npc_Boss_BatteryTyrannosaurus", {1, 15});

  void waitForCamouflage() {
    secondsUntil([&] {
      // Danger is signalled again before every frame, as one signal might lapse before the
      // camouflage is ready.
      statsOf(rex).IsFindDanger = true;
      return rex.Camouflage_on;
    });
  }
};

TEST_F(Tyrannosaurus, UsesEveryWeaponInALongFight) {
  player().IsImmuneCaught_timer = 1000;
  player().IsImmuneCaught = true;
  const auto attacks = attacksIn(150);
  for (const int attack : {180, 420, 300, 500, 1800, 2000}) EXPECT_TRUE(attacks.contains(attack)) << attack;
}

TEST_F(Tyrannosaurus, CarriesItsPreyOffHurlsItAndLeapsAfterIt) {
  // This player has a body with mass and drag, so that it can be carried and hurled. It stands 2.9
  // in front of the rex, in the rex's own coordinates.
  Game::Player_obj = spawn("{tag: Player, body: {mass: 100, drag: 3}, collider: {circle: 0.6}, RoleAttributes: {}}",
                           rex.object().toWorld({0, 2.9f}));
  player().Input(UnitKind::Player, "prey", "", kHealth, false, false, true, false, 2, 0, 0, 0, 0);
  rex.stomp.seconds = rex.pounce.seconds = 1000;
  // The prey is moved by the rex, so Player_Pos is copied from the object before each look at the
  // condition. Each call counts from zero: 3.1 s is the carrying after the catch, and 1.9 s runs
  // from the throw to the leap.
  const auto follow = [](auto holds) {
    return secondsUntil([&] {
      Game::Player_Pos = Game::Player_obj->place();
      return holds();
    });
  };
  follow([&] { return rex.Skill_5_TagObj == Game::Player_obj; });
  EXPECT_NEAR(follow([&] { return range(rex) > 3.5f; }), 3.1f, 0.2f);
  const int health = player().Hp;
  EXPECT_NEAR(follow([&] { return rex.Skill_4_on; }), 1.9f, 0.2f);
  EXPECT_LT(player().Hp, health - 9000);
  EXPECT_FALSE(rex.Skill_5_TagObj);
}

TEST_F(Tyrannosaurus, NeverPutsItsPreyBehindAWall) {
  rex.object().pose({1, 1.8f}, 180);
  spawn("{tag: Scene, layer: 6, collider: {box: [40, 0.4]}}", {0, -0.8f});
  rex.Speed_temp = 0;
  // Facing down from y 1.8, a point 3.5 ahead lies at y -1.7, beyond the wall, which fills -1.0 to
  // -0.6. The prey must stay above -0.6, on the near side.
  rex.Hitdian_0->localPlace({0, 3.5f});
  secondsUntil([&] { return rex.Skill_5_TagObj == Game::Player_obj; });
  runFrames(2);
  EXPECT_GT(Game::Player_obj->place().y, -0.6f);
}

TEST_F(Tyrannosaurus, HidesUntilAHundredHitsOrADeepWoundButNeverUnderThreeSeconds) {
  waitForCamouflage();
  // These 150 hits take 150 frames, or 2.5 s, so they fall within the three protected seconds and
  // must not count. Past that limit, 99 more leave it hidden and the hundredth reveals it.
  for (int i = 0; i < 150; ++i) hit(rex);
  runSeconds(1);
  for (int i = 0; i < 99; ++i) hit(rex);
  EXPECT_TRUE(rex.Camouflage_on && rex.object().tag() == Tag::Scene && !statsOf(rex).CanLock);
  hit(rex);
  EXPECT_TRUE(!rex.Camouflage_on && rex.object().tag() == Tag::Npc && statsOf(rex).CanLock);

  waitForCamouflage();
  runSeconds(3.1f);
  // A loss of exactly 1000 is not deep enough; one point more is.
  hit(rex, 1000);
  EXPECT_TRUE(rex.Camouflage_on);
  hit(rex, 1);
  EXPECT_FALSE(rex.Camouflage_on);
}

TEST_F(Tyrannosaurus, LandsShortOfAPointThatItCannotReachAndLeavesNoBodyInTheAir) {
  // The block fills y 6 to 10, so the target at y 9 is inside it, and the leap must still come to
  // an end.
  spawn("{tag: Scene_bian, layer: 7, collider: {box: [60, 4]}}", {0, 8});
  rex.Skill_4({1, 9});
  EXPECT_LT(secondsUntil([&] { return !statsOf(rex).IsInSky; }), 5.1f);

  const Ref<Object> body = rex.object();
  rex.Skill_4({1, 30});
  hit(rex, 86000);
  runFrames(1);
  EXPECT_FALSE(body);
  EXPECT_EQ(plain().getInt("Boss_BatteryTyrannosaurus_Kill"), 1);
  EXPECT_EQ(count("trex_landing_mark"), 0);
}

struct Brontosaurus : Giants {
  using Move = Npc_Boss_WarshipBrontosaurus::Move;
  Npc_Boss_WarshipBrontosaurus& giant = add<Npc_Boss_WarshipBrontosaurus>(
      "{extends: Npc_Boss_WarshipBrontosaurus, Npc_Boss_WarshipBrontosaurus: {Move_Tag_obj: [[0, 5]]}}", {1, 10});
};

TEST_F(Brontosaurus, PlodsPastWithoutNoticingUntilItIsHurt) {
  // The route point [0, 5] is counted from where the giant was placed, {1, 10}, which puts it at
  // {1, 15} from the outset.
  EXPECT_LT(distance(giant.object().place(), {1, 15}), 0.1f);
  EXPECT_EQ(attacksIn(6.5f), (std::multiset{960, 960, 960, 960})) << "its feet, and nothing else";
  EXPECT_EQ(lines().back(), "（战舰雷龙并没注意到你）");
  EXPECT_TRUE(statsOf(giant).IsNeutral && !Game::Boss_on && giant.Boss_KillTimer == 0);

  UI_NpcSay::NpcSay_on = false;
  hit(giant, 60000);
  const auto attacks = attacksIn(9);
  EXPECT_EQ(lines().front(), "（战舰雷龙发现你了）");
  EXPECT_TRUE(!statsOf(giant).IsNeutral && Game::Boss_on);
  EXPECT_TRUE(attacks.contains(250) || attacks.contains(600)) << "its turrets fire";
  EXPECT_TRUE(Game::IsApcSkill_on) << "the alarm is left for the world to hear";
}

TEST_F(Brontosaurus, StandsForEachOfItsThreeBarrages) {
  for (const Ref<Npc_autoFire>& turret : giant.Paitai_obj) turret->See_Num = 0;
  hit(giant, 60000);
  secondsUntil([&] { return giant.move == Move::StoneRain; }, 120);
  const Vec2 place = giant.object().place();
  secondsUntil([&] { return giant.move == Move::Plod; });
  EXPECT_LT(distance(place, giant.object().place()), 0.02f);

  // Stone rain is put off for good so that the other two barrages get their turn.
  giant.stoneRain.seconds = 10000;
  secondsUntil([&] { return giant.move == Move::Bombardment; }, 200);
  EXPECT_NEAR(float(attacksIn(3.5f).count(12000)), 6.5f, 0.5f);

  secondsUntil([&] { return giant.move == Move::Barrage; }, 400);
  watch(2);
  const int health = player().Hp;
  EXPECT_GE(attacksIn(9).count(960), 20u);
  EXPECT_LT(player().Hp, health);
}

TEST_F(Brontosaurus, ItsWreckStaysAndIsSilent) {
  statsOf(giant).Reward_on = false;
  // Unlike the body of the tyrannosaurus, this one must outlast the kill, and the Ref would tell
  // if it did not.
  const Ref<Object> wreck = giant.object();
  hit(giant, 200000);
  EXPECT_TRUE(watch(30).empty());
  ASSERT_TRUE(wreck);
  EXPECT_EQ(wreck->tag(), Tag::Scene);
  EXPECT_EQ(Game_EventTimer::Boss_WarshipBrontosaurus_Timer, 3600);
}

struct Saucer : Giants {
  static constexpr const char* kQuest = "FeederTask_00019_Save";

  // Past its first jump, and fighting.
  static Npc_Boss_UFO_Aola& saucer(int health = 82000) {
    auto& ufo = spawn("Npc_Boss_UFO_Aola", {1, 8}).get<Npc_Boss_UFO_Aola>();
    ufo.Leave_on = false;
    runFrames(2);
    statsOf(ufo).Hp = health;
    runSeconds(1);
    return ufo;
  }
};

TEST_F(Saucer, JumpsWhenItFirstComesDownAndIsOutOfReachWhileHigh) {
  auto& ufo = add<Npc_Boss_UFO_Aola>("Npc_Boss_UFO_Aola", {1, 8});
  ufo.Task_v3 = {500, 0};
  statsOf(ufo).Hp = 81999;
  secondsUntil([&] { return !ufo.Leave_on; });
  EXPECT_EQ(lines().at(2), "（缺少对空武器！无法攻击）");
  runFrames(1);
  EXPECT_TRUE(ufo.object().tag() == Tag::Scene && !statsOf(ufo).CanLock && !ufo.object().get<Collider>().isEnabled());
  EXPECT_NEAR(secondsUntil([&] { return !ufo.Sky_on; }), 10, 0.2f);
  EXPECT_EQ(player().Hp, kHealth);
  EXPECT_NEAR(secondsUntil([&] { return ufo.Sky_on; }), 30, 0.2f);
}

TEST_F(Saucer, FightsHarderAsItIsWounded) {
  player().CanToSky = 1;
  auto& ufo = saucer();
  EXPECT_EQ(lines().size(), 3u);
  const auto kinds = [&](float seconds) {
    const auto all = attacksIn(seconds);
    return std::set(all.begin(), all.end());
  };
  EXPECT_EQ(kinds(75), (std::set{200, 300, 600}));
  EXPECT_EQ(count("Npc_GroundMecha"), 0);

  statsOf(ufo).Hp = 20000;
  statsOf(ufo).Def_value = 0;
  ufo.Leave_on = false;
  const auto fierce = kinds(60);
  for (const int attack : {400, 800, 1200, 1400, 2000}) EXPECT_TRUE(fierce.contains(attack)) << attack;
  EXPECT_FALSE(ufo.Sky_on);
  // It mends about 22 a second: 60 s bring 1320, so about 21320 is expected.
  EXPECT_NEAR(statsOf(ufo).Hp, 20000 + 60 * 22, 300);
}

TEST_F(Saucer, ItsRingsOfFireLeaveRoomBetweenThem) {
  auto& ufo = saucer(60000);
  // The other three attacks are put off, so any loss of health comes from the fire. The player is
  // placed only once the fire is on, measured from where the saucer then is: 9.75 falls in a gap,
  // 7.5 in a ring.
  ufo.skyStrike.overRage = ufo.volley.overRage = ufo.bursts.overRage = 10000;
  ufo.groundFire.overRage = 4;
  for (const auto& [radius, burns] : {std::pair{9.75f, false}, {7.5f, true}}) {
    secondsUntil([&] { return ufo.groundFire.on; });
    movePlayer(ufo.object().place() + Vec2{radius, 0});
    const int health = player().Hp;
    runSeconds(6.5f);
    EXPECT_EQ(player().Hp < health, burns);
    EXPECT_EQ(player().Debuff_Fire_on, burns);
  }
}

TEST_F(Saucer, BelowHalfItFillsSixEscortPlacesAndCagesThePlayerOnce) {
  auto& ufo = saucer(20000);
  ufo.skyStrike.overRage = ufo.groundFire.overRage = ufo.volley.overRage = ufo.bursts.overRage = 10000;
  secondsUntil([] { return count("ufo_cage") > 0; });
  EXPECT_EQ(count("ufo_cage"), 1);
  runFrames(2);
  EXPECT_TRUE(player().IsCaught);
  runSeconds(100);
  for (const char* kind : {"Npc_GroundMecha", "Npc_Ufo_1", "Npc_Ufo_2"}) EXPECT_EQ(count(kind), 2) << kind;
}

TEST_F(Saucer, SpotsWhoeverWaitsAtTheWatchPoint) {
  plain().setInt(kQuest, 1);
  auto& ufo = saucer();
  runSeconds(2);
  EXPECT_EQ(plain().getInt(kQuest), 1);
  UI_NpcSay::NpcSay_on = false;
  ufo.Task_v3 = Game::Player_Pos;
  runSeconds(1.1f);
  EXPECT_EQ(plain().getInt(kQuest), 2);
  EXPECT_EQ(UI_NpcSay::PasserbySay, "被发现了！！快跑！");
}

TEST_F(Saucer, ItsFallEndsTheHuntWhereverThatStood) {
  // Each pair is the quest before and after the fall: 0 and 1 go to 6, 2 and 3 go to 7, 5 and 9999
  // stay, and 4 goes to 5 and alone brings up dialogue 100083.
  for (const auto& [before, after] : {std::pair{0, 6}, {1, 6}, {2, 7}, {3, 7}, {9999, 9999}, {5, 5}, {4, 5}}) {
    SCOPED_TRACE(before);
    plain().setInt(kQuest, before);
    // Put back to 0, or the value left by the previous case would pass for this one's.
    Game_EventTimer::Boss_Ufo_Timer = 0;
    auto& ufo = add<Npc_Boss_UFO_Aola>("Npc_Boss_UFO_Aola", {0, 200});
    statsOf(ufo).Reward_on = false;
    hit(ufo, 82000);
    EXPECT_EQ(plain().getInt(kQuest), after);
    EXPECT_EQ(UI_NpcSay::NpcSay_Num == 100083, before == 4);
    EXPECT_EQ(Game_EventTimer::Boss_Ufo_Timer, 10800);
    EXPECT_EQ(attacksIn(2.1f).count(12000), 10u);
  }
}

}  // namespace
