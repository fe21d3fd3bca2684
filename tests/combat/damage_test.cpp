/*
 * Checks what a blow or a healing does to the numbers of a body, without any shot in flight. Each
 * test puts dummies on the range, calls HpDown, HpDownIsReal or HpUp on their attributes directly,
 * and reads back health, armour, shield or the floating texts. Blows are random within a spread,
 * so the tests compare extremes over many blows, frequencies, or values with a tolerance. Time is
 * run between steps where texts must fade or a state must settle.
 */
#include <algorithm>
#include <climits>

#include "combat/range.h"
#include "support/testing.h"

namespace {

struct Damage : testing::Test, Range {};

// Never is -1 and not 0, because a chance of 0 still gives about one critical hit in a hundred, as
// the test of chances shows.
constexpr int kNever = -1, kAlways = 100;  // critical chances

TEST_F(Damage, EachKindHasItsFormula) {
  // A blow of 1000 spreads to 950..1049 and brings a flat 85..94; a defence of 100 halves the rest.
  const struct {
    // The least Npc blow is 950 / 2 + 85 = 560. A critical one doubles the main part and adds half
    // to the flat part: 950 + 127 = 1077. A super-critical one skips the defence and the flat
    // part: 2 * 950 = 1900. For Apc and Player only the flat part grows, 475 + 127 = 602, even
    // with superCrit set.
    std::string kind;
    int crit;
    bool superCrit;
    int least, most;
    const char* text;
  } cases[] = {
      {"Npc", kNever, false, 560, 618, "-"},           {"Npc", kAlways, false, 1077, 1190, "暴击 -"},
      {"Npc", kNever, true, 1900, 2098, "间不容发 -"}, {"Apc", kAlways, true, 602, 665, "暴击 -"},
      {"Player", kAlways, true, 602, 665, "暴击 -"},   {"Scene", kNever, false, 560, 618, "-"},
  };
  for (const auto& c : cases) {
    RoleAttributes& target = unit(c.kind, {}, {.health = 10'000'000, .defence = 100});
    int least = INT_MAX, most = 0;
    for (int i = 0; i < 600; ++i) {
      target.HpDown(1000, c.crit, c.superCrit, false, nullptr, 100);
      least = std::min(least, target.BeHit_Atk), most = std::max(most, target.BeHit_Atk);
    }
    EXPECT_EQ(least, c.least) << c.kind << c.text;
    EXPECT_EQ(most, c.most) << c.kind << c.text;
    EXPECT_EQ(texts(c.text), 600) << c.kind << c.text;
    destroy(target.object());
    // Lets the 600 texts vanish, since the next case may count texts with the same beginning.
    runSeconds(2.1f);
  }
}

TEST_F(Damage, ChancesAreAsPromised) {
  RoleAttributes& target = unit("Npc", {}, {.health = 10'000'000, .dodge = 30});
  // Without this template the 10,000 blows leave no floating texts behind.
  UI_fire::Tip_obj = nullptr;
  Game::User_Num = kHunter;  // no super-critical hits on foot
  std::array<int, 6> kinds{};
  for (int i = 0; i < 10'000; ++i) {
    target.HpDown(10, 0, true, false, nullptr, 100);
    ++kinds[target.BeHit_TipType];
  }
  EXPECT_NEAR(kinds[RoleAttributes::DodgedHit], 3000, 150);
  // Dodging comes first and leaves about 7000 blows, of which one in a hundred is critical.
  EXPECT_NEAR(kinds[RoleAttributes::CriticalHit], 70, 30);
  EXPECT_EQ(kinds[RoleAttributes::SuperCriticalHit], 0);
}

TEST_F(Damage, WhatBreaksThroughArmourHurtsHalfAsMuchAgain) {
  RoleAttributes& tank = unit("Player", {}, {.machine = true});
  // A blow of 100 lands between 95 and 104, so the first one leaves 6 to 15 armour and the second
  // must break through.
  tank.Sp = tank.Sp_max = 110;
  runSeconds(1);
  tank.HpDown(100, kNever, false, false, nullptr, 0);
  EXPECT_EQ(lost(tank), 0);
  const int armour = tank.Sp;

  tank.HpDown(100, kNever, false, false, nullptr, 0);
  EXPECT_EQ(tank.Sp, 0);
  // With 10 armour left, a blow of 100 costs 1.5 * 90 = 135 health.
  EXPECT_NEAR(lost(tank), 1.5 * (tank.BeHit_Atk - armour), 2);
  EXPECT_EQ(texts("-"), 3);

  runSeconds(1);
  tank.HpDown(100, kNever, false, false, nullptr, 0);
  EXPECT_NEAR(tank.BeHit_Atk, 150, 8);
  EXPECT_GT(Game::Dps_behit[0], 300);
}

TEST_F(Damage, AShieldComesFirstAlsoForAPart) {
  RoleAttributes &boss = unit("Npc"), &claw = unit("Npc", {3, 0});
  claw.TagObj = boss.object();
  // The claw passes on half of each blow, so 100 on it takes 50 from the boss's shield of 120 and
  // leaves 70.
  claw.HitValueToTag_Rate = 0.5f;
  boss.AThood(120, 30);
  ASSERT_TRUE(boss.Buff_AThood_obj);

  claw.HpDown(100, kNever, false, false, nullptr, 0);
  EXPECT_EQ(boss.Buff_AThood_Value, 70);
  boss.HpDown(100, kNever, false, true, nullptr, 0);
  // The blow of 100 exceeds the 70 left, yet the excess is not passed on to health.
  EXPECT_EQ(lost(boss), 0);
  claw.HpDown(100, kNever, false, false, nullptr, 0);
  EXPECT_NEAR(lost(boss), 50, 3);

  runSeconds(2);
  EXPECT_FALSE(boss.Buff_AThood_obj->isActive());
  // A part stays at 1 health however hard it is hit, and dies with the body it belongs to.
  EXPECT_EQ(claw.Hp, 1);
  boss.Hp = 0;
  runFrames(1);
  EXPECT_EQ(claw.Hp, 0);
}

TEST_F(Damage, PetsAndTheInvincibleLoseNothing) {
  RoleAttributes &dog = unit("Pet"), &statue = unit("Npc", {3, 0});
  statue.IsInvincible = true;
  for (RoleAttributes* target : {&dog, &statue}) {
    target->HpDown(500, kAlways, false, false, nullptr, 0);
    target->HpDownIsReal(500, "Purple", "");
    EXPECT_EQ(lost(*target), 0);
  }
  // Four blows on two targets leave a single "no effect" text.
  EXPECT_EQ(texts("攻击无效"), 1);
}

TEST_F(Damage, HealingDependsOnTheBody) {
  RoleAttributes &beast = unit("Npc"), &tank = unit("Player", {3, 0}, {.machine = true});
  beast.Hp = tank.Hp = 1000;
  tank.Sp_max = 150;
  beast.HpUp(100);
  EXPECT_NEAR(beast.Hp, 2000, 50);
  // A machine is healed in its armour: 200 is offered, the cap of 150 holds, and health stays
  // untouched.
  tank.HpUp(100), tank.HpUp(100);
  EXPECT_EQ(tank.Sp, 150);
  EXPECT_EQ(tank.Hp, 1000);

  // Bleeding halves the healing, from 1000 to 500.
  beast.Debuff_Blood(1, 5, false, true, "bite");
  beast.Hp = 1000;
  beast.HpUp(100);
  EXPECT_NEAR(beast.Hp, 1500, 25);
  beast.Hp = 0;
  beast.HpUp(100);
  EXPECT_EQ(beast.Hp, 0);
}

TEST_F(Damage, RageHardensTheWounded) {
  RoleAttributes& beast = unit("Npc", {}, {.health = 900, .defence = 100, .resistance = 30});
  EXPECT_EQ(beast.Def_view, 100);
  // The limits are strict: 450 of 900 is exactly half and does not count as wounded, while 299 is
  // just under a third.
  for (const auto& [health, night, rage] :
       {std::tuple(450, true, 1), {449, true, 2}, {299, false, 3}, {299, true, 4}}) {
    beast.Hp = health;
    Game::InNight_on = night;
    beast.RoleAttributes_ReTurn();
    EXPECT_EQ(beast.Def_all_temp, 100 * rage);
    // At rage 4 the resistance would be 120 and is capped at 100.
    EXPECT_EQ(beast.Debuff_resist, std::min(30 * rage, 100));
  }
  beast.Hp_max = 1000;
  // 1000 / 3 in whole numbers is 333, and 333 would not be below that. The third must be compared
  // without rounding.
  beast.Hp = 333;
  beast.RoleAttributes_ReTurn();
  EXPECT_EQ(beast.Rage_power, 4) << "a hair below a third";
}

TEST_F(Damage, AbsurdFiguresSaturate) {
  RoleAttributes& wall = unit("Npc", {}, {.health = INT_MAX, .defence = INT_MAX});
  EXPECT_GT(wall.Def_view, 999'999'999);
  for (int i = 0; i < 100; ++i) wall.HpDown(INT_MAX, kAlways, true, false, nullptr, INT_MAX);
  for (int i = 0; i < 5; ++i) wall.HpDownIsReal(INT_MAX, "Purple", "");
  // A sum that wrapped round could come out positive again.
  EXPECT_LT(wall.Hp, 0);

  wall.Hp = 10;
  wall.HpUp(INT_MAX);
  EXPECT_EQ(wall.Hp, INT_MAX);
  wall.MoveSpeedUp(NAN, NAN, "broken");
  wall.Debuff_Move(NAN, NAN, false, true, "broken", 0);
  runSeconds(2);
  // NaN equals nothing, so this would fail if either call had let it into the rate.
  EXPECT_EQ(wall.MoveSpeed_rate, 1);
}

}  // namespace
