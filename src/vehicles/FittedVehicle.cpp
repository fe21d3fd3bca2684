/*
 * Makes a working vehicle out of the part IDs in its file, then aims its turrets and fires its
 * guns. assemble runs Check once and notes how the turrets rest; rebuild runs Check again and
 * hands the results to the body and the stats. aimTurrets leaves its verdict in InSeeRot_on, which
 * isServed and workGun read before a gun may fire. Slots tie the rest together: the weapon, its
 * gun, its trigger and its shells share one index.
 */
#include "vehicles/FittedVehicle.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "items/TankParts.h"
#include "party/Game_Hunter.h"
#include "weapons/WeaponSlot.h"

void FittedVehicle::fields(Fields& f) {
  Vehicle::fields(f);
  f("ID", ID);
  f("Name", Name);
  f("Tip", Tip);
  f("Use_Lv", Use_Lv);
  f("Size", Size);
  f("Rate", Rate);
  f("Miss", Miss);
  f("CritValue", CritValue);
  f("DebuffResist", DebuffResist);
  f("Immune_Debuff_Def", Immune_Debuff_Def);
  f("Immune_Debuff_Engine", Immune_Debuff_Engine);
  f("Immune_Debuff_Move", Immune_Debuff_Move);
  f("Immune_Debuff_Auto", Immune_Debuff_Auto);
  f("Immune_Debuff_Corrosion", Immune_Debuff_Corrosion);
  f("Immune_Debuff_Ice", Immune_Debuff_Ice);
  f("Immune_Debuff_Emp", Immune_Debuff_Emp);
  f("Id_Weapon", Id_Weapon);
  f("Lv_Weapon", Lv_Weapon);
  f("Id_Cpu", Id_Cpu);
  f("Lv_Cpu", Lv_Cpu);
  f("Id_Power", Id_Power);
  f("Lv_Power", Lv_Power);
  f("Id_Chassis", Id_Chassis);
  f("Lv_Chassis", Lv_Chassis);
  f("guns", guns);
  f("Fire_Range_temp", Fire_Range_temp);
  f("Paotai_obj", Paotai_obj);
  f("Paotai_obj_ClampRot", Paotai_obj_ClampRot);
  f("AuxiliaryDeviceID", AuxiliaryDeviceID);
  f("AuxiliaryDevice_cd", AuxiliaryDevice_cd);
  f("Light", Light);
  f("Effect_track", Effect_track);
}

void FittedVehicle::validate(Problems& problems) {
  problems.require(Tip_map_player && Tip_map_tank, "it needs both map markers");
  // Guns are counted against the IDs that are not empty, so one empty ID asks for kSlots - 1 guns.
  // As workGun pairs gun and slot by index, an empty slot has to stand behind the filled ones.
  problems.require(std::ssize(guns) == kSlots - std::ranges::count(Id_Weapon, ""), "each weapon needs one gun");
}

void FittedVehicle::assemble() {
  Check();
  for (const Ref<Object>& turret : Paotai_obj) {
    // The local angle is the rest on the hull, the world angle the first wanted heading. Both
    // lists are appended to, so a second call would double them.
    Paotai_obj_startRot.push_back(turret->localAngle());
    Paotai_rot_z.push_back(turret->angle());
  }
  // Fills missing limits with 0, which swing takes as no limit.
  Paotai_obj_ClampRot.resize(Paotai_obj.size());
}

void FittedVehicle::Check() {
  std::string mounts;
  for (int slot = 0; slot < kSlots; ++slot) {
    readWeapon(slot);
    const parts::Kind kind = parts::kindOf(Id_Weapon[slot]);
    // The mount is derived from the weapon, not checked against it: each slot adds the mount of
    // its own weapon's kind, and any kind but these three adds NoMount.
    mounts += kind == parts::Kind::Zhupao  ? parts::ZhupaoMount
              : kind == parts::Kind::Fupao ? parts::FupaoMount
              : kind == parts::Kind::Se    ? parts::SeMount
                                           : parts::NoMount;
  }
  labelMounts(mounts);
  readCpuModel();
  readEngineModel(Use_Lv);
  readChassisModel(Use_Lv);
  // Has to stay ahead of the sums below, or changes made here would miss Hp_max, Sp_max and Def.
  tuneParts();

  TankMass = plain().getInt(Id_Chassis + "_TankMass", 100);
  Hp_max = HpMax_Chassis;
  // Armour is what the parts' weight leaves of the engine's power: 800 less 500 gives 300.
  Sp_max = clampCount(Max_Power - partsWeight());
  Def = partsDefence();
  Crit = CritValue + (traits.trained ? Game_Hunter::Skill_TankCrit : 0);
}

void FittedVehicle::readWeapon(int slot) {
  if (Id_Weapon[slot].empty()) return;
  readWeaponModel(slot);
  RoleAttributes& own = stats();
  Fire_Weapon_atkUse[slot] = std::max(Fire_Weapon_atkValue[slot], 0);
  // Skill and buff add up, and the result stays between a tenth of the model's reload and all of
  // it. With 0.2 and 0.3, a reload of 4 s becomes 2 s; with 1.2 together it stops at 0.4 s.
  Fire_Weapon_Cd_Max[slot] = Fire_Weapon_cd[slot] * clamp(1 - reloadSkill(slot) - own.Buff_WeaponCD_Value, 0.1f, 1);
  // The vehicle can reach whatever at least one of its weapons can reach.
  if (CanToLand[slot] != 0) own.CanToLand = 1;
  if (CanToSky[slot] != 0) own.CanToSky = 1;
  if (CanToInWater[slot] != 0) own.CanToInWater = 1;
  // One such weapon is enough to hold all turrets at rest in aimTurrets.
  if (plain().getInt(Id_Weapon[slot] + "_LockRot") != 0) Lock_paotai_rot = 1;
}

float FittedVehicle::reloadSkill(int slot) const {
  if (!traits.trained) return 0;
  switch (parts::kindOf(Id_Weapon[slot])) {
    case parts::Kind::Zhupao: return Game_Hunter::Skill_TankZhupaoCD;
    case parts::Kind::Fupao: return Game_Hunter::Skill_TankFupaoSpeedUp;
    default: return Game_Hunter::Skill_TankSeCD;
  }
}

// Writes the keys that loadLiveValues reads. The shells come from BulletMax_Weapon, which has to
// be filled before.
void FittedVehicle::storeAsNew(const std::string& prefix, int health, int armour) const {
  plain().setInt(prefix + "Hp", health);
  plain().setInt(prefix + "Sp", armour);
  for (int slot = 0; slot < kSlots; ++slot) {
    plain().setInt(join(prefix, "Bullet_Weapon_", slot), BulletMax_Weapon[slot]);
    plain().setInt(join(prefix, "Naijiu_Weapon_", slot), 100);
  }
  plain().setInt(prefix + "Naijiu_Cpu", 100);
  plain().setInt(prefix + "Naijiu_Power", 100);
}

// Needs Hp_max and Sp_max worked out first: with Hp_max still 0 the health would load as 0. A
// saved 900 under an Hp_max of 700 loads as 700, and a missing key counts as full.
void FittedVehicle::loadLiveValues(const std::string& prefix) {
  stats().Hp = clamp(savedHp.load(plain(), prefix + "Hp", Hp_max), 0, Hp_max);
  stats().Sp = clampCount(savedSp.load(plain(), prefix + "Sp", Sp_max));
  for (int slot = 0; slot < kSlots; ++slot) {
    Bullet_Weapon[slot] = savedShells[slot].load(plain(), join(prefix, "Bullet_Weapon_", slot), BulletMax_Weapon[slot]);
    Naijiu_Weapon[slot] = savedDurability[slot].load(plain(), join(prefix, "Naijiu_Weapon_", slot), 100);
  }
  Naijiu_Cpu = savedCpu.load(plain(), prefix + "Naijiu_Cpu", 100);
  Naijiu_Power = savedPower.load(plain(), prefix + "Naijiu_Power", 100);
}

void FittedVehicle::saveLiveValues() {
  saveParts();
  savedHp.save(stats().Hp);
  savedSp.save(stats().Sp);
}

void FittedVehicle::rebuild() {
  // Comes first because the mass, the load and the stats below are taken from its results.
  Check();
  ReTurnView();
  RoleAttributes& own = stats();
  own.On = true;
  object().get<Body>().mass = float(TankMass);
  if (!isDriven()) {
    // Lets go of every trigger, so that a parked vehicle does not go on firing.
    Fire_Weapon_on = {};
    freezeParked();
    park();
  }
  Rot_Speed_InHit = Move_Speed_InHit = 1;
  weighLoad();

  const int health = own.Hp;  // a wreck is not to be refilled
  own.Input(UnitKind::Player, Name, "", Hp_max, /*isInvincible*/ false, /*isBoss*/ false, /*isMechanics*/ true,
            /*isInSky*/ false, Size, Def, Miss, /*flatReduction*/ 0, DebuffResist + 3, Immune_Debuff_Def,
            Immune_Debuff_Engine, Immune_Debuff_Move, Immune_Debuff_Auto, /*immuneDizzy*/ true, Immune_Debuff_Corrosion,
            /*immunePoison*/ true, /*immuneBlood*/ true, Immune_Debuff_Ice, Immune_Debuff_Emp);
  own.Hp = health;
  // Input takes no armour limit, so it is set by hand.
  own.Sp_max = Sp_max;
  object().get<Find_TagObj>().Input(Side::Npc, 40);
  GetRoleAttributes();
  refreshAttacks();
  Move_Speed = Move_SpeedValue * MoveSpeed_rate;
}

void FittedVehicle::chargeForLoss(int perLevel) const {
  // With a Rate of 0.2, level 30 and 1000 per level the fine is 6000 + 10000 = 16000. A Rate of 0
  // still costs the 10000.
  const int fine = int(std::lround(double(Rate) * Use_Lv * perLevel)) + 10'000;
  secure().setInt("RentTank_RtScore", clampCount(secure().getInt("RentTank_RtScore") - fine));
}

void FittedVehicle::ReTurnView() {
  if (Light) Light->activate(isDriven() && !Dead && (Game::InNight_on || Game::InSide_on) && !stats().IsAlpha);
  hushIdleEngine();
}

void FittedVehicle::workFittings() {
  // Refreshed before the guns work, since isInRange adds the size and shooter picks sky or ground
  // by the flag. Without a target the old size stays, but isInRange then refuses every gun that
  // has a range.
  if (const RoleAttributes* target = statsOf(Tag_obj)) {
    Tag_BodySize = float(target->BodySize);
    Tag_IsInSky = target->IsInSky;
  }
  if (!Tag_obj) Tag_IsInSky = false;
  for (int slot = 0; slot < std::ssize(guns); ++slot) workGun(slot);
  useDevice();
}

// Each need includes the one before it. A gun that needs nothing goes on working with a broken
// control system; the others stop once its durability is below 1.
bool FittedVehicle::isServed(FittedGun::Needs needs) const {
  if (needs == FittedGun::Needs::Nothing) return true;
  if (!isTargetInView() || Naijiu_Cpu < 1) return false;
  // InSeeRot_on keeps its last value while aimTurrets has nothing to aim at, so it counts only
  // together with a target or a fight.
  return needs == FittedGun::Needs::View || (InSeeRot_on && (Tag_obj || Game::IsFire));
}

bool FittedVehicle::isInRange(int slot) const {
  // A range below 1 means no limit, and then no target is asked for either.
  if (Fire_Weapon_Range[slot] < 1) return true;
  // The target's size lengthens the reach: 2 added to a range of 10, against a size of 3, gives 2
  // + 10 + 6 = 18.
  const float reach = Fire_Range_temp + float(Fire_Weapon_Range[slot]) + 2 * Tag_BodySize;
  return Tag_obj && (Sniper_Distance <= reach || (Game::IsFire && toTag_V3 <= reach));
}

void FittedVehicle::workGun(int slot) {
  FittedGun& gun = guns[slot];
  // Set before any return, so the flag is also current for a gun whose trigger is off.
  Fire_Weapon_can[slot] = isServed(gun.needs);
  // A magazine size below 1 stands for endless shells.
  const bool loaded = BulletMax_Weapon[slot] < 1 || Bullet_Weapon[slot] >= 1;
  if (!Fire_Weapon_on[slot] || !Fire_Weapon_can[slot] || !loaded || Naijiu_Weapon[slot] < 1) return;
  // hasPassed comes last on purpose of order: it is called only while the target is in the sights
  // and in range, so the reload gathers no time otherwise.
  if (gun.held && !(InSeeRot_on && isInRange(slot) && hasPassed(Fire_Weapon_cdTemp[slot], Fire_Weapon_Cd_Max[slot])))
    return;

  gun.fire(shooter(slot));
  // Counts down for endless shells too, even below zero; there the magazine size alone decides
  // whether the gun is loaded.
  --Bullet_Weapon[slot];
  if (gun.held) return;
  // One press, one shot: the trigger is released here, while a held gun has already returned with
  // its trigger still on.
  Fire_Weapon_on[slot] = false;
  Hitting = true;
  recoil(object().up(), gun.Recoil);
}

Shooter FittedVehicle::shooter(int slot) {
  Weapon_CanToSky[slot] = Tag_IsInSky && (CanToSky[slot] != 0 || WeaponSlot::isThrownUp(object()));
  // With this trait a shot at a flier has half the attack unless the weapon's CanToSky is exactly
  // 1: 90 becomes 45 for a weapon that shoots up only because the vehicle is thrown up.
  const bool halved = traits.halfAttackUpward && Weapon_CanToSky[slot] && CanToSky[slot] != 1;
  Shooter shot{.user = object(),
               .side = HitTag,
               .name = join(Name, slot),
               .attack = Fire_Weapon_atk[slot] / (halved ? 2 : 1),
               .crit = Crit,
               .superCrit = guns[slot].heavy,
               .superCritValue = Game::SuperCrit,
               .toSky = Weapon_CanToSky[slot],
               .level = Lv_Weapon[slot],
               .target = Tag_obj};
  // The shot's own range leaves out the allowance for the target's size that isInRange makes.
  if (guns[slot].held) shot.range = Fire_Range_temp + float(Fire_Weapon_Range[slot]);
  return shot;
}

void FittedVehicle::aimTurrets() {
  const bool aims = aimsAtTarget();
  if (aims) {
    const Object& sights = Paotai_obj.empty() ? object() : *Paotai_obj.back();
    // Seen from the middle of the hull, whatever lies alongside would never be ahead of the gun.
    InSeeRot_on = WeaponSlot::isAhead(sights.place(), sights.angle(), Tag_V3);
  }
  // Stands after the sight test, so that a vehicle with locked turrets still learns whether the
  // target is ahead.
  if (Lock_paotai_rot) return restTurrets();
  // Under this debuff the turrets stay as they are on the hull, without even going back to rest.
  if (stats().Debuff_Auto_on) return;

  for (std::size_t turret = 0; turret < Paotai_obj.size(); ++turret) {
    float& wanted = Paotai_rot_z[turret];
    // Without a target a turret goes back to its rest: hull at 30 and rest at 10 want 40. In a
    // fight, turretsHoldInFight skips this, and the last world heading stays wanted while the hull
    // turns.
    if (aims)
      wanted = heading(Paotai_obj[turret]->place(), Tag_V3, wanted);
    else if (!Game::IsFire || !traits.turretsHoldInFight)
      wanted = object().angle() + Paotai_obj_startRot[turret];
    swing(turret, wanted, turretStep(aims));
  }
}

void FittedVehicle::swing(std::size_t turret, float wanted, float most) {
  Object& mount = *Paotai_obj[turret];
  mount.angle(turnToward(mount.angle(), wanted, most));
  const float rest = Paotai_obj_startRot[turret], limit = Paotai_obj_ClampRot[turret];
  // The limit is applied on the hull after the turn in world angles. With a rest of 180 and a
  // limit of 60, a local angle of 250 is brought back to 240.
  if (limit != 0) mount.localAngle(rest + clamp(angleBetween(rest, mount.localAngle()), -limit, limit));
}

// Sets the angles at once, without the step limit that swing keeps.
void FittedVehicle::restTurrets() {
  for (std::size_t turret = 0; turret < Paotai_obj.size(); ++turret)
    Paotai_obj[turret]->localAngle(Paotai_obj_startRot[turret]);
}
