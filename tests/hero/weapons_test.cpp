// Every weapon of the hunter, used through his buttons.
#include <algorithm>

#include "combat/hit/Hit_Obj.h"
#include "engine/input.h"
#include "hero/ZB_Player_1_SecondaryWeapon_1.h"
#include "hero/on_foot.h"

namespace {

constexpr int kHealth = 10'000'000;

// An enemy that does nothing and takes everything.
RoleAttributes& dummy(Vec2 place, float mass = 5000, bool flies = false) {
  auto& stats =
      spawn(join("{tag: Npc, body: {mass: ", mass, ", drag: 1}, collider: {circle: 0.6}, RoleAttributes: {}}"), place)
          .get<RoleAttributes>();
  stats.Input(UnitKind::Npc, "靶子", "", kHealth, false, false, true, flies, 2, 0, 0, 0, 0);
  runSeconds(2.5f);
  return stats;
}

struct Blow {
  int attack, crit;
  float stun;
};

// What he strikes with when the skill key is held so long, so many times.
std::vector<Blow> blowsOf(float heldSeconds, int times = 1) {
  std::vector<Blow> blows;
  std::set<Ref<Object>> seen;
  const auto watch = [&](float seconds) {
    for (int frame = 0; frame < std::max(int(seconds * 60), 1); ++frame) {
      runFrames(1);
      for (Object* shot : peekTagged(Tag::ApcHit))
        if (const auto* hit = shot->find<Hit_Obj>(); hit && seen.insert(shot).second)
          blows.push_back({hit->Atk_Value, hit->Crit, hit->Debuff_Dizzy_timer});
    }
  };
  for (int press = 0; press < times; ++press) {
    input::feed::key(Key("K"), true);
    watch(heldSeconds);
    input::feed::key(Key("K"), false);
    watch(0.32f);
  }
  watch(2.5f);
  return blows;
}

}  // namespace

class HandWeapon : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Hunter, HandWeapon, testing::Range(1, Player_1::kWeapons + 1));

TEST_P(HandWeapon, KillsAnAnt) {
  startOnFoot();
  arm(GetParam());
  const RoleAttributes& ant = spawn("Npc_ant_1", {0, 4}).get<RoleAttributes>();
  runUntil([&] { return Game::IsFire && length(ant.object().place()) < 1.5f; });
  for (int round = 0; round < 30 && ant.Hp > 0; ++round) {
    hunter().object().face(ant.object().place());
    play(Player_1::Skill_IsLoop ? "key K 1" : "key K 0.1\nwait 0.5");
  }
  runFrames(5);
  EXPECT_EQ(secure().getInt("Hunter_KillNum"), 1);
  EXPECT_GT(secure().getInt("Hunter_exp"), 0);
}

TEST(HandWeapons, TapsCombosAndChargesStrikeAsHardAsTheyShould) {
  startOnFoot();
  const struct {
    int weapon;
    float held;
    int times;
    std::vector<int> attacks;
    int lastCrit;
    float lastStun;
  } cases[] = {
      {Player_1::kSabre, 0, 4, {300, 360, 450, 300}, 0, 0},
      {Player_1::kHammer, 0.2f, 1, {750}, 0, 0},
      {Player_1::kHammer, 4, 1, {2250}, 30, 4},
      {Player_1::kSword, 4, 1, std::vector(30, 525), 0, 0},
      {Player_1::kGloves, 4, 1, {1125}, 30, 4},
      {Player_1::kRevolver, 4, 1, {2700}, 30, 0},
      {Player_1::kBow, 4, 1, {1800}, 30, 0},
      {Player_1::kMachineGun, 0.5f, 1, {150, 150}, 0, 0},
  };
  for (const auto& each : cases) {
    arm(each.weapon);
    const std::vector<Blow> blows = blowsOf(each.held, each.times);
    std::vector<int> attacks;
    for (const Blow& blow : blows) attacks.push_back(blow.attack);
    ASSERT_EQ(attacks, each.attacks) << each.weapon;
    EXPECT_EQ(blows.back().crit, each.lastCrit) << each.weapon;
    EXPECT_FLOAT_EQ(blows.back().stun, each.lastStun) << each.weapon;
  }
}

TEST(HandWeapons, TheMachineGunSpinsUpUntilHisBreathIsGone) {
  startOnFoot();
  arm(Player_1::kMachineGun);
  play("key K 4");
  EXPECT_GT(hunter().stats().Mp, 90);
  EXPECT_GT(blowsOf(8).size(), 130u);
  hunter().stats().Mp = 0;
  runFrames(2);
  EXPECT_TRUE(shows("气力"));
}

TEST(HandWeapons, TheArrowBurstsWhereItStrikes) {
  startOnFoot();
  arm(Player_1::kBow);
  dummy({4, 0});
  const std::vector<Blow> blows = blowsOf(0.1f);
  ASSERT_EQ(blows.size(), 2u);
  EXPECT_EQ(blows[1].attack, 900);
  EXPECT_EQ(blows[1].stun, 3);
}

TEST(HandWeapons, TheLensesShapeTheLaser) {
  startOnFoot();
  arm(Player_1::kLaser);
  const std::vector<Blow> beams = blowsOf(0.5f);
  ASSERT_EQ(beams.size(), 2u);
  EXPECT_EQ(beams[0].attack, 75);
  EXPECT_EQ(beams[0].crit, 9);
  EXPECT_EQ(Player_1::Skill_Mp, 1);
  EXPECT_TRUE(peekTagged(Tag::ApcHit).empty());

  plain().setInt("Skill_HumanCrit_Lv", 1);
  plain().setInt("Skill_Points", 2);
  arm(Player_1::kLaser);
  EXPECT_EQ(blowsOf(0.5f).at(0).crit, 9 + 5);
}

TEST(HandWeapons, OnlyAJumpOrTheFalconReachesTheSky) {
  startOnFoot();
  const RoleAttributes& bird = dummy({0, 5}, 5000, true);
  const auto hurts = [&](const char* script) {
    const int before = bird.Hp;
    play(join(script, "\nwait 2.5"));
    return bird.Hp < before;
  };
  EXPECT_FALSE(hurts("key J 0.5\nkey K"));
  EXPECT_TRUE(hurts("key H\nwait 0.6\nkey J 0.2"));
  arm(Player_1::kFalcon);
  EXPECT_TRUE(hurts("key K"));
}

TEST(HandWeapons, AMenuEndsWhateverWasHeld) {
  startOnFoot();
  arm(Player_1::kHammer);
  input::feed::key(Key("K"), true);
  play("wait 1\nkey Escape\nwait 0.2");
  input::feed::key(Key("K"), false);
  play("key Escape\nwait 0.1");
  EXPECT_FALSE(Player_1::Firing);
  EXPECT_EQ(hunter().stats().Mp, 100);
}

TEST(SecondaryWeapons, EachDoesItsWork) {
  const std::pair<int, bool (*)(const RoleAttributes&)> cases[] = {
      {Player_1::kHook, [](const RoleAttributes&) { return Game::Player_Pos.y > 3; }},
      {Player_1::kThruster, [](const RoleAttributes& it) { return it.object().place().y > 7; }},
      {Player_1::kFireGrenade, [](const RoleAttributes& it) { return it.Debuff_Fire_on && it.Hp < kHealth; }},
      {Player_1::kMagneticGrenade, [](const RoleAttributes& it) { return it.Debuff_Emp_on && it.Hp < kHealth; }},
  };
  startOnFoot();
  for (const auto& [weapon, hasWorked] : cases) {
    arm(Player_1::kRocketLauncher, weapon);
    hunter().object().pose({}, 0);
    const RoleAttributes& target = dummy({0, 5}, 5);
    play("key I");
    EXPECT_TRUE(runUntil([&] { return hasWorked(target); })) << weapon;
    destroy(target.object());
    runSeconds(6);
  }
}

TEST(SecondaryWeapons, TheHookComesHomeFromAMissAndFromWhatVanishes) {
  using Hook = ZB_Player_1_SecondaryWeapon_1;
  startOnFoot();
  play("key I\nwait 0.2");
  EXPECT_TRUE(Hook::WaitBack);
  runSeconds(1);
  EXPECT_FALSE(Hook::WaitBack);

  Object& target = dummy({0, 7}).object();
  play("key I");
  ASSERT_TRUE(runUntil([] { return Game::Player_Pos.y > 0.1f; }, 1));
  destroy(target);
  runSeconds(0.5f);
  EXPECT_FALSE(Hook::WaitBack);
  EXPECT_LT(Game::Player_Pos.y, 3);
}
