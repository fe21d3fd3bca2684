#include "combat/fields/AThood_obj.h"
#include "combat/fields/Bullet_Imprisonment.h"
#include "combat/fields/Bullet_Reflex.h"
#include "combat/fields/Bullet_ToTip.h"
#include "combat/range.h"
#include "combat/shots/Bullet_Arrow.h"
#include "combat/shots/Bullet_Attach.h"
#include "combat/shots/Bullet_Box.h"
#include "combat/shots/Bullet_ElectricCurrent.h"
#include "combat/shots/Bullet_Laser.h"
#include "combat/shots/Bullet_Throw.h"
#include "combat/shots/Bullet_ThrowHit.h"
#include "combat/shots/Bullet_Thunder.h"
#include "support/testing.h"

namespace {

struct SpecialShot : testing::Test, Range {
  static Bullet_Laser& laser(int weight, Vec2 place = {}) {
    auto& beam = armed("laser", Side::Apc, place).get<Bullet_Laser>();
    beam.Input(nullptr, weight, false);
    return beam;
  }
  static Object& zone(const std::string& component, Vec2 place) {
    return spawn("{collider: {circle: 1, trigger: true}, " + component + "}", place);
  }
};

TEST_F(SpecialShot, ABeamsWeightDecidesWhatStopsIt) {
  RoleAttributes &small = unit("Npc", {2, 0}, {.size = 1}), &big = unit("Npc", {5, 0}, {.size = 3});
  wall({8, 0});
  for (const auto& [weight, length] : {std::pair(1, 1.5f), {3, 4.5f}, {4, 7.75f}, {5, 12}}) {
    small.Hp = big.Hp = small.Hp_max;
    Bullet_Laser& beam = laser(weight);
    runSeconds(0.5f);
    EXPECT_NEAR(beam.Distance, length, 0.02f) << weight;
    EXPECT_NEAR(lost(small), 200, 10) << weight;
    EXPECT_EQ(lost(big) > 0, weight > 1) << weight;
    EXPECT_EQ(count("Effect_LaserHit_Red_Fire"), weight == 3 || weight == 4) << weight;
    destroy(beam.object());
    runFrames(1);
  }
}

TEST_F(SpecialShot, AMirrorBendsABeamAgainstEverybody) {
  RoleAttributes& companion = unit("Apc", {4, 4});
  Object& mirror = spawn("{collider: {box: [3, 0.02], trigger: true}, Bullet_Reflex: {Tag_UserType: Npc}}", {4, 0}, 45);
  Bullet_Laser& beam = laser(2);
  runSeconds(0.5f);
  EXPECT_NEAR(beam.Child_obj_Tag->get<Bullet_Laser>().Range, 8, 0.1f);
  EXPECT_GT(lost(companion), 0);
  destroy(mirror);
  runFrames(2);
  EXPECT_FALSE(beam.Child_obj_Tag);
}

TEST_F(SpecialShot, ABeamWearsDownShotsWithinItsRange) {
  laser(2);
  const Ref<Bullet_Fly> near = shell(Side::Npc, {5, 0}, kWest, {}, 9), far = shell(Side::Npc, {20, 0}, kWest, {}, 9);
  near->Speed = far->Speed = 0;
  runSeconds(1);
  EXPECT_EQ(near->Bullet_Hp, 3);
  EXPECT_EQ(far->Bullet_Hp, 9);
}

TEST_F(SpecialShot, AReflectedShellChangesSideAndAMissileDoesNot) {
  RoleAttributes &tank = unit("Player"), &boss = unit("Npc", {3, 0});
  spawn("reflector", {3, 0}).get<Bullet_Reflex>().Tag_UserType = Side::Npc;
  shell(Side::Apc, {}, kEast, tank.object());
  runSeconds(1);
  EXPECT_NEAR(lost(tank), 100, 5);

  Bullet_Track& flight = missile(Side::Apc, {}, boss.object(), tank.object());
  ASSERT_TRUE(within(1, [&] { return !flight.Tag_obj; }));
  EXPECT_EQ(flight.object().tag(), "Apc_Hit");
  EXPECT_EQ(lost(boss), 0);
}

TEST_F(SpecialShot, ADefenceWallCollapsesAndComesBack) {
  RoleAttributes& boss = unit("Npc", {5, 0});
  auto& defence = spawn("AThood_obj1", {5, 0}).get<AThood_obj>();
  defence.User_obj = boss.object();
  defence.UserName = Side::Npc;
  defence.HpMax = 30, defence.Rate = 100, defence.ReTurn_CD = 2;
  for (const int left : {10, 0}) {
    shell(Side::Apc, {}, kEast, {}, 20);
    runSeconds(0.5f);
    EXPECT_EQ(defence.Hp, left);
  }
  EXPECT_EQ(texts("防御力墙失效"), 1);
  EXPECT_EQ(lost(boss), 0);

  shell(Side::Apc, {});
  runSeconds(2);
  EXPECT_GT(lost(boss), 0);
  EXPECT_EQ(defence.Hp, 30);
}

TEST_F(SpecialShot, ZonesAlterPassingShots) {
  zone("Bullet_SpeedDown: {}", {3, 0});
  zone("Bullet_ToAll: {}", {3, 5});
  const auto& sense = zone("Bullet_ToTip: {Tag_UserType: Npc}", {3, 10}).get<Bullet_ToTip>();
  zone("Bullet_SpaceWarp: {}", {0, 18});
  RoleAttributes &companion = unit("Apc", {7, 5}), &quarry = unit("Npc", {0, 30});
  const Ref<Bullet_Fly> hanging = shell(Side::Apc, {});
  shell(Side::Apc, {0, 5});
  shell(Side::Apc, {0, 10}, kEast, {}, 9);
  const Ref<Bullet_Fly> heavy = shell(Side::Apc, {-1, 10}, kEast, {}, 10);
  const Ref<Bullet_Track> lostMissile = missile(Side::Apc, {0, 15}, quarry.object(), companion.object());
  runSeconds(0.6f);
  EXPECT_LT(hanging->object().place().x, 3);
  EXPECT_GT(lost(companion), 0);
  EXPECT_EQ(sense.Tip_obj, heavy->object());
  EXPECT_FALSE(lostMissile->Tag_obj);
}

TEST_F(SpecialShot, FieldsPushAndPull) {
  // A mass of 50 halves the strength of a field.
  const auto speedIn = [](const std::string& field, Vec2 offset, int superArmour = 0) {
    RoleAttributes& target = unit("Npc", offset);
    target.SuperArmor_value = superArmour;
    Object& area = zone(field, {});
    runFrames(2);
    const Vec2 velocity = target.object().get<Body>().velocity;
    destroy(target.object()), destroy(area);
    runFrames(1);
    return velocity;
  };
  EXPECT_NEAR(speedIn("Bullet_Repel: {Speed: 10}", {0.4f, 0}).x, 2, 0.1f);
  EXPECT_NEAR(speedIn("Bullet_Repel: {Speed: 10}", {0.8f, 0}).x, 4, 0.1f);
  EXPECT_EQ(speedIn("Bullet_Repel: {Speed: 10}", {0.8f, 0}, 5).x, 0);
  EXPECT_EQ(speedIn("Bullet_Repel: {Name: Npc}", {0.8f, 0}).x, 0);
  EXPECT_NEAR(speedIn("Bullet_DirectionalRepel: {Speed: 10}", {0.8f, 0}).y, 5, 0.1f);
  EXPECT_NEAR(speedIn("Bullet_Gravity: {Speed: 100}", {0.5f, 0}, 5).x, -0.5f, 0.01f);
}

TEST_F(SpecialShot, ANetHoldsWhatFitsForAThirdOfItsLife) {
  RoleAttributes& tank = unit("Player", {0.5f, 0}, {.machine = true});
  const Ref<Bullet_Imprisonment> net = spawn("net_trap").get<Bullet_Imprisonment>();
  net->Name = Side::Npc;
  tank.object().get<Body>().velocity = {3, 0};
  runSeconds(9);
  EXPECT_EQ(tank.object().place(), Vec2{});
  EXPECT_TRUE(tank.IsCaught && tank.Debuff_TankNoDown_on);
  runSeconds(2.2f);
  EXPECT_FALSE(net || tank.IsCaught);
}

TEST_F(SpecialShot, ArrowsStickSlowAndExplodeTogether) {
  RoleAttributes& beast = unit("Npc", {4, 0});
  const auto loose = [] {
    armed("arrow", Side::Apc, {}).get<Bullet_Arrow>().TagValue_Max = 3;
    runSeconds(0.4f);
  };
  loose(), loose();
  runSeconds(1);
  EXPECT_FLOAT_EQ(beast.MoveSpeed_rate, 0.8f);
  EXPECT_TRUE(beast.CanHit_Other_obj[1]);
  loose();
  EXPECT_EQ(count("explosion_small"), 3);
  EXPECT_NEAR(lost(beast), 300, 15);
  loose();
  EXPECT_TRUE(beast.object().child("arrow")) << "the count has started again";
}

TEST_F(SpecialShot, ChargesGrenadesAndMinesGoOffInTheirOwnWays) {
  load("blast_medium").get<Hit_Obj>().Input(nullptr, Side::Apc, nullptr, false, 100, -1, false, false, true, 0);
  RoleAttributes &carrier = unit("Npc", {3, 0}), &bystander = unit("Npc", {5.5f, 11});
  RoleAttributes &walker = unit("Npc", {0, 20}), &flyer = unit("Npc", {0, 30}, {.flies = true});
  spawn("sticky_charge", {}, kEast).get<Bullet_Attach>().Input(nullptr, Side::Apc, false);
  spawn("grenade", {0, 10}, kEast);
  spawn("pressure_mine", walker.object().place());
  spawn("pressure_mine", flyer.object().place());
  runSeconds(0.5f);
  carrier.object().place({3, -10});
  EXPECT_EQ(lost(walker), 0) << "the fuse is burning";
  runSeconds(3);
  for (const RoleAttributes* victim : {&carrier, &bystander, &walker})
    EXPECT_NEAR(lost(*victim), 100, 5) << victim->object().place().y;
  EXPECT_EQ(count("pressure_mine"), 1);
}

TEST_F(SpecialShot, AThrownUnitHurtsWhomItHitsAndItself) {
  RoleAttributes &thrown = unit("Npc"), &struck = unit("Npc", {3, 0});
  thrown.object().add<Bullet_ThrowHit>().AtkValue = 100;
  thrown.object().get<Body>().velocity = {10, 0};
  runSeconds(0.5f);
  EXPECT_GE(lost(struck), 95);
  EXPECT_GE(lost(thrown), 95);
  EXPECT_EQ(thrown.object().tag(), "Npc");
  EXPECT_FALSE(thrown.object().find<Hit_Obj>());
}

TEST_F(SpecialShot, BoxesSpawnAndEndByTheirMode) {
  unit("Npc");
  const Ref<Object> mark = templateFromYaml("{}", "mark");
  // Marks after a second with a life of half a second, and whether the box is still there.
  for (const auto& [mode, marks, stays] :
       {std::tuple(0, 1, false), {1, 4, true}, {2, 3, false}, {3, 0, false}, {4, 5, true}, {5, 0, true}}) {
    const int before = count("mark");
    const Ref<Bullet_Box> box =
        zone(join("Bullet_Box: {Name: Apc, Dead_timer: 0.5, BoxOrHit: ", mode, "}"), {}).get<Bullet_Box>();
    box->Effect_baozha = box->Effect_2_HitBox = mark;
    runSeconds(1);
    EXPECT_EQ(count("mark") - before, marks) << mode;
    EXPECT_EQ(bool(box), stays) << mode;
    if (box) destroy(box->object());
    runFrames(1);
  }

  spawn("{Bullet_Dispersal: {Dispersal_obj: scorch_mark, cd: 0.4, DestroyTimer: 1.5, Csys_distance: 1.2}}");
  runSeconds(2);
  EXPECT_EQ(count("scorch_mark"), 1 + 4 * 8);
}

TEST_F(SpecialShot, LightningLeapsAlongTheNearAndNeverBack) {
  RoleAttributes* row[] = {&unit("Npc", {2, 0}), &unit("Npc", {4, 0}), &unit("Npc", {8, 0})};
  spawn("chain_lightning").get<Bullet_ElectricCurrent>().Input(Tag::Npc, 3, 6, 100, false);
  runSeconds(1.1f);
  EXPECT_NEAR(lost(*row[0]), 150, 60);
  EXPECT_NEAR(lost(*row[1]), 150, 60);
  EXPECT_EQ(lost(*row[2]), 0);
  EXPECT_EQ(count("chain_lightning"), 0);

  auto& bolt = spawn("lightning", {3.5f, 0}).get<Bullet_Thunder>();
  bolt.Hit_obj = row[2]->object();
  runFrames(1);
  EXPECT_EQ(bolt.Effect_obj->points.size(), 11u);
  EXPECT_EQ(bolt.Effect_obj->points.back(), row[2]->object().place());
}

}  // namespace
