#include "combat/aim/Find_TagObj.h"
#include "combat/range.h"
#include "support/testing.h"

namespace {

struct Status : testing::Test, Range {};

TEST_F(Status, PoisonTicksOnceASecondAndWearsOff) {
  RoleAttributes& beast = unit("Npc");
  beast.Debuff_Poison(100, 3, false, false, "fang");
  EXPECT_EQ(texts("中毒"), 1);
  EXPECT_EQ(lost(beast), 0);
  EXPECT_TRUE(beast.object().child("sign_poisoned"));
  EXPECT_EQ(beast.object().get<Sprite>().colour, beast.Sprite_Color_purple);

  for (int tick = 1; tick <= 3; ++tick) {
    const int before = beast.Hp;
    runSeconds(1);
    EXPECT_NEAR(before - beast.Hp, 100, 10);
    EXPECT_EQ(texts("中毒 -"), 1);
  }
  const int after = beast.Hp;
  runSeconds(3);
  EXPECT_EQ(beast.Hp, after);
  EXPECT_FALSE(beast.object().child("sign_poisoned"));
  EXPECT_EQ(beast.object().get<Sprite>().colour, beast.Sprite_Color_default);
}

TEST_F(Status, SourcesAddUpAndEachKeepsItsBest) {
  RoleAttributes& hunter = unit("Apc");
  hunter.AtkUp(1, 1, "short");
  hunter.AtkUp(10, 20, "drum");
  hunter.AtkUp(5, 2, "drum");
  EXPECT_EQ(hunter.Buff_AtkUp_Value, 11);
  EXPECT_EQ(texts("攻击提升"), 2);

  // The slot that has come free is found before the drum's own.
  runSeconds(3);
  hunter.AtkUp(10, 20, "drum");
  EXPECT_EQ(hunter.Buff_AtkUp_Value, 20);

  hunter.WeaponCD(0.5f, 9, "oil");
  hunter.WeaponCD(0.2f, 9, "oil");
  hunter.WeaponCD(-0.1f, 9, "rust");
  EXPECT_FLOAT_EQ(hunter.Buff_WeaponCD_Value, 0.1f);
  EXPECT_EQ(texts("武器冷却降低50.0%") + texts("武器冷却延长10.0%"), 2);

  hunter.object().activate(false);
  hunter.object().activate(true);
  runSeconds(1);
  EXPECT_EQ(hunter.Buff_AtkUp_Value, 0);
}

TEST_F(Status, OneLineTellsOfAllThatSlowAUnitAlike) {
  RoleAttributes &tank = unit("Apc"), &friendsTank = unit("Apc");
  for (const char* bomb : {"a", "b", "c"}) {
    tank.Debuff_Move(0.2f, 9, false, true, bomb, 0);
    friendsTank.Debuff_Move(0.2f, 9, false, true, bomb, 0);
  }
  EXPECT_EQ(texts("减速20.0%"), 2);
  runSeconds(2.1f);
  tank.Debuff_Move(0.2f, 9, false, true, "d", 0);
  EXPECT_EQ(texts("减速20.0%"), 1);
}

TEST_F(Status, NothingIsTakenBeforeTheFirstTickOrCountedWhileTheWorldStands) {
  RoleAttributes& fresh = spawn("{RoleAttributes: {Hp: 10, Hp_max: 10}}").get<RoleAttributes>();
  fresh.DefUp(5, 2, "early");
  runFrames(1);
  EXPECT_EQ(fresh.Buff_DefUp_Value, 0);

  fresh.DefUp(5, 2, "in time");
  Game::ActionStop = true;
  runSeconds(5);
  Game::ActionStop = false;
  runSeconds(1);
  EXPECT_EQ(fresh.Buff_DefUp_Value, 5);
}

TEST_F(Status, AilmentsChooseTheirBodies) {
  using Unit = RoleAttributes;
  const struct {
    void (Unit::*afflict)(float, bool, bool);
    bool Unit::*on;
    bool living, machine, flyingMachine;
  } cases[] = {
      {&Unit::Debuff_Engine, &Unit::Debuff_Engine_on, false, true, true},
      {&Unit::Debuff_Auto, &Unit::Debuff_Auto_on, false, true, true},
      {&Unit::Debuff_Emp, &Unit::Debuff_Emp_on, false, true, false},
      {&Unit::Debuff_Confusion, &Unit::Debuff_Confusion_on, false, true, true},
      {&Unit::Debuff_Dizzy, &Unit::Debuff_Dizzy_on, true, false, false},
      {&Unit::Debuff_Sleep, &Unit::Debuff_Sleep_on, true, false, false},
  };
  for (const auto& c : cases) {
    const auto lands = [&](const Dummy& body) {
      Unit& target = unit("Npc", {}, body);
      (target.*c.afflict)(5, false, false);
      return target.*c.on;
    };
    EXPECT_EQ(lands({}), c.living) << &c - cases;
    EXPECT_EQ(lands({.machine = true}), c.machine) << &c - cases;
    EXPECT_EQ(lands({.machine = true, .flies = true}), c.flyingMachine) << &c - cases;
  }
}

TEST_F(Status, ResistanceIsBothChanceAndScale) {
  RoleAttributes& beast = unit("Npc", {}, {.resistance = 10});
  int landed = 0;
  for (int i = 0; i < 2000; ++i) {
    beast.Debuff_Sleep(10, false, false);
    landed += std::exchange(beast.Debuff_Sleep_timer, 0) > 0;
  }
  EXPECT_NEAR(landed, 200, 45);

  RoleAttributes& tough = unit("Npc", {3, 0}, {.health = 1000, .resistance = 100});
  tough.Debuff_SuperPoison(20, 10, false, true, "sting");
  EXPECT_EQ(tough.Debuff_SuperPoison_timer, 5);
  EXPECT_EQ(tough.Debuff_SuperPoison_value, 10 + 10);

  tough.Immune_Debuff_Poison = true;
  tough.Debuff_Poison(20, 10, true, true, "sting");
  EXPECT_EQ(texts("免疫中毒"), 1);
  runSeconds(1);
  EXPECT_EQ(lost(tough), 0);
}

TEST_F(Status, SlowsStackUpToTheirLimitAndChillBuildsToAFreeze) {
  RoleAttributes& tank = unit("Npc", {}, {.machine = true});
  for (const float expected : {0.85f, 0.7f, 0.6f, 0.6f}) {
    tank.Debuff_Move(0.3f, 5, false, false, "glue", 0.4f);
    EXPECT_FLOAT_EQ(tank.MoveSpeed_rate, expected);
  }

  RoleAttributes& beast = unit("Npc", {3, 0});
  beast.Debuff_Ice(5, 60, false, false, "frost");
  EXPECT_FLOAT_EQ(beast.MoveSpeed_rate, 0.8f);
  EXPECT_FALSE(beast.State_Inaction);
  beast.Debuff_Ice(5, 40, false, false, "frost");
  EXPECT_TRUE(beast.State_Inaction && beast.Debuff_Freeze_obj);

  // Fire halves the ten seconds.
  beast.Debuff_Fire(1, 30, false, true, "torch");
  runSeconds(6);
  EXPECT_FALSE(beast.State_Inaction || beast.Debuff_Freeze_obj);
}

TEST_F(Status, AConfusedMachineTurnsOnItsOwnSide) {
  RoleAttributes &player = unit("Player", {-3, 0}), &comrade = unit("Npc", {5, 0});
  RoleAttributes& robot = unit("Npc", {}, {.machine = true});
  auto& finder = robot.object().add<Find_TagObj>();
  finder.Input(Side::Apc, 40);
  robot.Debuff_Confusion(2, false, false);
  runFrames(2);
  EXPECT_EQ(finder.Tag_obj, comrade.object());
  EXPECT_EQ(robot.HitTag, "Apc");
  runSeconds(3.1f);
  EXPECT_EQ(finder.Tag_obj, player.object());
  EXPECT_EQ(robot.HitTag, "Npc");
}

TEST_F(Status, InstantDamageSparesBosses) {
  RoleAttributes &beast = unit("Npc"), &boss = unit("Npc", {3, 0}, {.boss = true});
  RoleAttributes& robot = unit("Npc", {6, 0}, {.machine = true});
  for (RoleAttributes* target : {&beast, &boss, &robot}) {
    target->Debuff_Deadly(0.1f);
    target->Debuff_Destroy(0.2f, 500);
  }
  EXPECT_NEAR(lost(beast), 10'000, 1000);
  EXPECT_EQ(lost(boss), 0);
  EXPECT_NEAR(lost(robot), 20'500, 2050);
}

TEST_F(Status, IceAndTintsFitTheHullWhateverGunsComeAndGo) {
  Object& tank = spawn(
      "{RoleAttributes: {Hp: 100, Hp_max: 100, Sprite_all: [./Gun, ./Hull], Sprite_Shadow: ./Hull},"
      " children: {Gun: {sprite: {art: disc, size: 0.3}}, Hull: {sprite: {art: disc, size: 2.56}}}}");
  RoleAttributes& stats = tank.get<RoleAttributes>();
  runFrames(1);
  stats.Debuff_Freeze(1);
  EXPECT_NEAR(stats.Debuff_Freeze_obj->scale().x, 1, 0.01f);

  destroy(tank.at("Gun"));
  runSeconds(3);
  EXPECT_EQ(tank.at("Hull").get<Sprite>().colour, stats.Sprite_Color_default);
}

}  // namespace
