#include <algorithm>

#include "combat/fields/Bullet_AThood.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Track.h"
#include "core/yard.h"
#include "items/Game_Items.h"
#include "vehicles/proving_ground.h"
#include "weapons/Drones.h"
#include "weapons/Player_SpecialWeapon.h"
#include "weapons/WeaponSlot.h"
#include "weapons/ZB_Player_Cpu7.h"

namespace {

template <class T>
int countOf() {
  return int(std::ranges::count_if(rootObjects(), [](Object* o) { return o->isActive() && o->find<T>(); }));
}

int spent(int slot) { return tank().BulletMax_Weapon[slot] - tank().Bullet_Weapon[slot]; }

void fire(int slot, float seconds) {
  tank().Fire_Weapon_on[slot] = true;
  runSeconds(seconds);
}

class Weapons : public testing::Test {
  void SetUp() override { startOnProvingGround(); }
};

TEST_F(Weapons, ASecondaryGunWaitsForATargetAndItsBarrelsTakeTurns) {
  mount("Fupao6");  // two barrels, a shot a second from each
  fire(1, 2);
  EXPECT_EQ(spent(1), 0);
  tank().Fire_Weapon_on[1] = false;

  dummy({0, 6});
  fire(1, 1.05f);
  EXPECT_EQ(spent(1), 1);
  runSeconds(0.5f);
  EXPECT_EQ(spent(1), 2);
  runSeconds(2);
  EXPECT_EQ(spent(1), 6);
}

TEST_F(Weapons, AGunOnTheHullAimsWithTheHull) {
  mount("Fupao1", 0, 7);
  dummy({5, 0});
  fire(1, 1);
  EXPECT_EQ(spent(1), 0);
  tank().object().angle(270);
  runSeconds(1);
  EXPECT_GT(spent(1), 0);
}

TEST_F(Weapons, TheSkyColumnDecidesWhatReachesAFlier) {
  dummy({0, 6}, true);
  for (const auto& [model, reaches, halved] :
       {std::tuple{"Zhupao1", false, false}, {"Zhupao9", true, false}, {"Zhupao14", true, true}}) {
    mount(model);
    fire(0, 0.02f);
    const WeaponSlot& gun = tank().Weapon_obj[0]->get<WeaponSlot>();
    EXPECT_EQ(gun.CanToSky, reaches) << model;
    EXPECT_EQ(gun.Atk, tank().Fire_Weapon_atkUse[0] / (halved ? 2 : 1)) << model;
  }
}

TEST_F(Weapons, ABeamBlocksItsGunAndBurnsLongerFromLevelTen) {
  for (const auto& [level, seconds] : {std::pair{9, 1.2f}, {10, 2.4f}}) {
    mount("Zhupao5", level);
    fire(0, seconds - 0.1f);
    EXPECT_FALSE(tank().Fire_Weapon_can[0]);
    runSeconds(0.25f);
    EXPECT_TRUE(tank().Fire_Weapon_can[0]);
  }
  EXPECT_LT(tank().object().place().y, -1);
}

TEST_F(Weapons, ABeamHitsSixTimesAndAPunchOnce) {
  RoleAttributes& target = dummy({0, 1.6f});
  for (const auto& [model, seconds, expected] :
       {std::tuple{"Zhupao5", 3, 6}, {"Zhupao13", 3, 6}, {"Se5", 3, 6}, {"Fupao20", 4, 10}}) {
    tank().object().place({});
    tank().object().get<Body>().velocity = {};
    const int slot = mount(model);
    tank().Fire_Weapon_on[slot] = true;
    int hits = 0;
    for (int frame = 0; frame < seconds * 60; ++frame) {
      target.Hp = kDummyHealth;
      runFrames(1);
      hits += damageTo(target) > tank().Fire_Weapon_atkUse[slot] * 0.8f;  // more than a burn
    }
    EXPECT_EQ(hits, expected) << model;
  }
}

TEST_F(Weapons, ASpecialShellSavesTheGunsShellButNotItsWear) {
  mount("Zhupao6");
  tank().Bullet_Weapon[0] = 0;
  tank().Fire_WeaponBySpecial_on[0] = true;
  fire(0, 0.1f);
  EXPECT_EQ(countOf<Hit_Obj>(), 0);
  EXPECT_GE(tank().Naijiu_Weapon[0], 95);
  EXPECT_LE(tank().Naijiu_Weapon[0], 97);
  EXPECT_LT(tank().object().get<Body>().velocity.y, -1);
}

TEST_F(Weapons, OnlySpecialEquipmentNeedsTheControlSystem) {
  dummy({0, 6});
  tank().Naijiu_Cpu = 0;
  runFrames(2);
  EXPECT_EQ(tank().Fire_Weapon_can, (PerSlot<bool>{true, true, false}));
}

TEST_F(Weapons, AVolleyCostsOneShell) {
  dummy({0, 15});
  for (const auto& [model, missiles] : {std::pair{"Se1", 4}, {"Se3", 12}, {"Se6", 24}, {"Se11", 11}, {"Se16", 12}}) {
    mount(model);
    std::set<Ref<Object>> seen;
    tank().Fire_Weapon_on[2] = true;
    for (int frame = 0; frame < 360; ++frame) {
      runFrames(1);
      for (Object* object : rootObjects())
        if (object->find<Bullet_Track>()) seen.insert(object);
    }
    EXPECT_EQ(std::ssize(seen), missiles) << model;
    EXPECT_EQ(spent(2), 1) << model;
    tank().object().place({});
  }
}

TEST_F(Weapons, AnEmptiedMagazineMakesItsButtonWait) {
  mount("Se18");
  dummy({0, 10});
  for (int press = 0; press < 20; ++press) play("key L\nwait 0.25");
  EXPECT_EQ(spent(2), 9);  // eight, and the one that was waiting in the loader
  EXPECT_FALSE(tank().Fire_Weapon_can[2]);
  runSeconds(3);
  EXPECT_TRUE(tank().Fire_Weapon_can[2]);
}

TEST_F(Weapons, TheWarheadLandsWhereTheTargetStoodAtThePress) {
  mount("Se20");
  RoleAttributes &runner = dummy({0, 13}), &bystander = dummy({2, 15});
  fire(2, 1);
  tank().Fire_Weapon_on[2] = false;
  runner.object().place({-15, -15});
  runSeconds(8);
  EXPECT_EQ(damageTo(runner), 0);
  EXPECT_GT(damageTo(bystander), 100'000);
}

TEST_F(Weapons, ABallIsThrownInAnArcAndFlatUnderARoof) {
  for (const bool roof : {false, true}) {
    dummy({0, 8});
    mount("Se13");
    Game::InSide_on = roof;
    fire(2, 0.5f);
    ASSERT_EQ(countOf<Bullet_Track>(), 1);
    EXPECT_EQ(countOf<Buff_EarthquakeUp>(), roof ? 0 : 1);
    runSeconds(5);
  }
}

TEST_F(Weapons, TheHarpoonDragsTheLighterOfTheTwo) {
  mount("Se14");
  for (const float mass : {10.f, 5000.f}) {
    tank().object().place({});
    Object& prey = dummy({0, 13}, false, mass).object();
    fire(2, 3);
    EXPECT_NEAR(distance(prey.place(), tank().object().place()), 8, 1.5);
    EXPECT_EQ(tank().object().place().y > 2, mass > 100);
    destroy(prey);
    runSeconds(1);
    EXPECT_FALSE(tank().Fire_Weapon_on[2]);
  }
}

TEST_F(Weapons, TheTimeAcceleratorRunsUntilItIsWornOut) {
  mount("Se12");
  const float speed = tank().Move_Speed;
  tank().Naijiu_Weapon[2] = 9;
  fire(2, 1.5f);
  EXPECT_FLOAT_EQ(tank().Move_Speed, speed * 1.5f);
  runSeconds(4);
  EXPECT_EQ(tank().Naijiu_Weapon[2], 0);
  EXPECT_FALSE(tank().Fire_Weapon_on[2]);
}

TEST_F(Weapons, DronesAreReplacedWhenLostAndGoWhenTheHunterGetsOut) {
  mount("Fupao7");
  EXPECT_EQ(countOf<GunDrone>(), 2);
  tank().object().place({60, 0});
  runSeconds(0.2f);
  EXPECT_EQ(countOf<GunDrone>(), 2);
  getOut();
  EXPECT_EQ(countOf<GunDrone>(), 0);
}

TEST_F(Weapons, PointDefenceShootsDownAMissile) {
  plain().setInt("CpuSet_Intercept", 1);
  tank().object().place({1, 0});
  for (const char* model : {"Fupao13", "Fupao15", "Cpu6"}) {
    const int slot = mount(model, 0, 4);
    tank().Fire_Weapon_on[1] = slot == 1;
    Object& missile = spawn("missile_enemy", {13, 0}, 90);
    missile.get<Hit_Obj>().Input(createObject("Launcher"), Side::Npc, nullptr, false, 300, 0, false, false, false, 0);
    missile.get<Bullet_Track>().Input(tank().object(), Side::Npc, false, false, 10, 3, 3, 0, true, false, 0, 0, false,
                                      0, 9);
    runSeconds(6);
    EXPECT_EQ(tank().stats().Sp, 500) << model;
  }
}

TEST_F(Weapons, TheWallFallsToAStrongShotAndComesBack) {
  tank().object().place({1, 0});
  mount("Cpu7");
  runSeconds(0.5f);
  EXPECT_EQ(ZB_Player_Cpu7::Hp, 100);
  for (Object* object : rootObjects())
    if (object->find<ZB_Player_Cpu7>()) object->findBelow<Bullet_AThood>()->Bullet_Hp = 150;
  play("until text \"防御力墙失效\" within 1\nwait 29\nuntil text \"防御力墙已启动\" within 2");
  EXPECT_EQ(ZB_Player_Cpu7::Hp, 100);
}

TEST_F(Weapons, TheStormCloudStrikesByItself) {
  tank().object().place({1, 0});
  mount("Cpu14");
  const RoleAttributes& target = dummy({0, 6});
  runSeconds(12);
  EXPECT_GT(damageTo(target), 0);
}

using Special = Player_SpecialWeapon;

void choose(std::string& slot, int number, int count = 5) {
  slot = join("Items_SpecialSkill_", number);
  secure().setInt(slot, count);
  runFrames(2);
}

TEST_F(Weapons, AGunFiredShellNeedsAWholeGunThatTakesIt) {
  play("key H\nwait 0.1\nexpect no text \"缺少发射装置\"");  // with no shell chosen nothing is lacking
  choose(Special::SpecialWeaponID, 1);
  EXPECT_EQ(Special::Use_SpecialWeapon_CheckCan, (std::array{true, false, false}));
  EXPECT_EQ(plain().getInt("Use_SpecialWeapon_SelectNum"), 0);
  EXPECT_TRUE(Special::Use_SpecialWeapon_Can);
  EXPECT_EQ(Special::Use_SpecialWeapon_Atk, tank().Fire_Weapon_atkUse[0] / 5 + 1200);

  tank().Naijiu_Weapon[0] = 0;
  runFrames(1);
  EXPECT_FALSE(Special::Use_SpecialWeapon_Can);
  EXPECT_EQ(plain().getInt("Use_SpecialWeapon_SelectNum"), -1);
  tank().Naijiu_Weapon[0] = 100;
  runFrames(1);
  EXPECT_TRUE(Special::Use_SpecialWeapon_Can);
}

TEST_F(Weapons, FuelIsOpenedUnitByUnitAndDoesNotCarryOverToAnotherKind) {
  secure().setInt("Items_Gasoline", 2);
  choose(Special::AuxiliaryDeviceID, 14);
  EXPECT_EQ(Special::Use_AuxiliaryDevice_Power, 100);
  Special& special = tank().object().get<Special>();
  special.Check_AuxiliaryDevice_Power(98);
  choose(Special::AuxiliaryDeviceID, 5);
  EXPECT_EQ(Special::Use_AuxiliaryDevice_Power, 2);
  special.Check_AuxiliaryDevice_Power(3);
  EXPECT_EQ(plain().getInt("Use_AuxiliaryDevice_Power"), 100);
  EXPECT_EQ(Game_Items::GetNum("Items_Gasoline"), 0);

  choose(Special::AuxiliaryDeviceID, 30);
  EXPECT_EQ(Special::Use_AuxiliaryDevice_Power, 0);
  secure().setInt("Items_NuclearBattery", 1);
  runFrames(1);
  EXPECT_EQ(Special::Use_AuxiliaryDevice_Power, 100);
}

TEST_F(Weapons, ABrokenDeviceIsReplacedFromTheBag) {
  choose(Special::AuxiliaryDeviceID, 12, 2);
  for (const bool another : {true, false}) {
    tank().object().get<Special>().Over_AuxiliaryDevice({});
    runSeconds(2.9f);
    EXPECT_EQ(Special::AuxiliaryDeviceID, "");
    runSeconds(0.2f);
    EXPECT_EQ(plain().getText("Skill_AuxiliaryDeviceID"), another ? "Items_SpecialSkill_12" : "");
  }
}

TEST_F(Weapons, EveryDeviceDoesSomethingOrIsRefused) {
  secure().setInt("Items_Gasoline", 9);
  secure().setInt("Items_NuclearBattery", 9);
  RoleAttributes& target = dummy({0, 5});
  const auto use = [&](int number, float seconds) {
    runSeconds(6);
    tank().object().pose({}, 0);
    tank().object().get<Body>().velocity = {};
    target.Hp = kDummyHealth;
    choose(Special::AuxiliaryDeviceID, number);
    Special::AuxiliaryDevice_On = true;
    runSeconds(seconds);
  };
  for (const int weapon : {5, 26, 27}) {
    use(weapon, 1.5f);
    EXPECT_GT(damageTo(target), 0) << weapon;
  }
  target.object().activate(false);
  for (const int thruster : {14, 16}) {
    use(thruster, 2);
    EXPECT_GT(tank().object().place().y, 3) << thruster;
  }
  use(29, 0.8f);
  EXPECT_TRUE(WeaponSlot::isThrownUp(tank().object()));
  use(30, 0.5f);
  EXPECT_GT(tank().stats().Buff_AThood_Value, 0);
  use(12, 0.2f);
  EXPECT_TRUE(shows("叭！叭叭！"));
  use(28, 0.1f);
  EXPECT_EQ(Special::AuxiliaryDeviceID, "");
}

}  // namespace
