// How the own tank is put together from the equipped parts, and how what wears and runs out is kept in the stores.
#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "items/Game_TankWeapon.h"
#include "items/TankParts.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Weapon_SetPos.h"
#include "weapons/Player_SpecialWeapon.h"
#include "weapons/WeaponSlot.h"

namespace {

// The level belongs to the single instance, but the grade is kept under the model, so all
// instances of one model share it. Without an entry the grade is 1.
void readInstance(const std::string& instance, std::string& model, int& level, int& grade) {
  model = parts::modelOf(instance);
  level = parts::reformLevel(instance);
  grade = plain().getInt(model + "_Slv", 1);
}

bool isInCatalogue(const std::string& model) { return !model.empty() && plain().has(model + "_Name"); }

// A slot without a mount lets every model pass, so GetWeaponSet takes nothing off there.
bool fits(const std::string& model, char mount) {
  return mount == parts::NoMount || parts::fitsMount(parts::kindOf(model), mount);
}

}  // namespace

void Player::Check() {
  RoleAttributes& own = stats();
  // readWeapon only raises these flags and the turret lock, so without the reset a weapon taken
  // off would leave its own behind.
  own.CanToLand = own.CanToSky = own.CanToInWater = 0;
  Lock_paotai_rot = 0;
  for (int slot = 0; slot < kSlots; ++slot) readWeapon(slot);

  CpuList = parts::inUse(parts::Kind::Cpu);
  PowerList = parts::inUse(parts::Kind::Power);
  ChassisList = parts::inUse(parts::Kind::Chassis);
  readInstance(CpuList, Id_Cpu, Lv_Cpu, Slv_Cpu);
  readInstance(PowerList, Id_Power, Lv_Power, Slv_Power);
  readInstance(ChassisList, Id_Chassis, Lv_Chassis, Slv_Chassis);
  UseExp_Lv = parts::drivingLevel(ChassisList);
  readCpuModel();
  // The driving level on this chassis takes the place that Use_Lv has in a fitted vehicle.
  readEngineModel(UseExp_Lv);
  readChassisModel(UseExp_Lv);
  // Before Def is worked out, which uses the plates' Def_ChassisUpRate.
  readMounts();

  CpuSet_ZhupaoLink = plain().getInt("CpuSet_ZhupaoLink");
  CpuSet_FupaoLink = plain().getInt("CpuSet_FupaoLink");
  CpuSet_SeLink = plain().getInt("CpuSet_SeLink");
  CpuSet_PriorityToSky = plain().getInt("CpuSet_PriorityToSky");
  CpuSet_Intercept = plain().getInt("CpuSet_Intercept");
  CpuSet_ReactionTime = plain().getInt("CpuSet_ReactionTime");

  TankMass = plain().getInt(Id_Chassis + "_TankMass", 100);
  Hp_max = HpMax_Chassis;
  // Can fall below zero when the parts outweigh the engine's power; keepUp puts it through
  // clampCount once the tank is assembled.
  Sp_max = Max_Power - partsWeight();
  // Rates are added together, then applied to the points: one plate (0.5) and a bonus of 0.25 on
  // 200 + 40 points give 1.75 * 240 = 420. The bonuses are those of the last sumBonuses.
  Def = toInt((Def_ChassisUpRate + 1 + DefRateUp_all) * float(partsDefence() + DefUp_all));
}

void Player::readWeapon(int slot) {
  WeaponList[slot] = parts::weaponOn(slot);
  readInstance(WeaponList[slot], Id_Weapon[slot], Lv_Weapon[slot], Slv_Weapon[slot]);
  readWeaponModel(slot);
  Fire_Weapon_WaitCd[slot] = 0;
  Fire_Weapon_SpecialWeapon[slot] = plain().getInt(Id_Weapon[slot] + "_SpecialWeapon");
  Weapon_LockPaotai[slot] = plain().getInt(Id_Weapon[slot] + "_LockRot");

  RoleAttributes& own = stats();
  // Only the value 1 counts here, while a fitted vehicle accepts anything but 0.
  if (CanToLand[slot] == 1) own.CanToLand = 1;
  if (CanToSky[slot] == 1) own.CanToSky = 1;
  if (CanToInWater[slot] == 1) own.CanToInWater = 1;
  if (Weapon_LockPaotai[slot] != 0) Lock_paotai_rot = 1;
}

void Player::readMounts() {
  Chassis_CanSetWeaponPos = parts::mountCode(ChassisList);
  // Only for a known chassis, so that no entry is stored under a key without a real part.
  if (isInCatalogue(Id_Chassis)) secure().setText(ChassisList + "_CanSetWeaponPos", Chassis_CanSetWeaponPos);
  labelMounts(Chassis_CanSetWeaponPos);
  // Half the defence for each plate: two plates alone double it.
  Def_ChassisUpRate = 0.5f * float(std::ranges::count(Chassis_CanSetWeaponPos, char(parts::ArmourMount)));
}

// A fingerprint of the equipment, made from what Check has read. rebuild compares it with
// loadedParts, so a changed name counts as a change too.
std::string Player::mountedParts() const {
  std::string all = join(CpuList, Name_Cpu, PowerList, Name_Power);
  for (int slot = 0; slot < kSlots; ++slot) all += join(',', WeaponList[slot], Name_Weapon[slot]);
  return all;
}

void Player::GetWeaponSet() {
  // Has to come before loadLiveValues below puts the new parts' shells and durabilities in place
  // of the old ones.
  saveLiveValues();
  Check();
  for (int slot = 0; slot < kSlots; ++slot) {
    if (Id_Weapon[slot].empty() || fits(Id_Weapon[slot], Chassis_CanSetWeaponPos[slot])) continue;
    Game_TankWeapon::RelieveWeaponPos(slot);  // comes back here, with the slot empty
    // Reads the slots afresh, so that the loop goes on with what is equipped now.
    Check();
  }
  // Only after the loop above, when what does not fit is gone.
  for (int slot = 0; slot < kSlots; ++slot) mountWeapon(slot);
  loadLiveValues();
  Player_SpecialWeapon::Use_SpecialWeapon_ReCheck = true;
}

void Player::mountWeapon(int slot) {
  if (Weapon_obj[slot]) {
    Weapon_obj[slot]->activate(false);  // it lets go of the slot now, not at the end of the frame
    destroy(Weapon_obj[slot]);
    Weapon_obj[slot] = nullptr;
  }
  // Cleared even if no new weapon follows, so that an emptied slot keeps no pending shot.
  Fire_Weapon_on[slot] = Fire_Weapon_can[slot] = Fire_WeaponBySpecial_on[slot] = false;

  const Object* model = isInCatalogue(Id_Weapon[slot]) ? findTemplate(Id_Weapon[slot]) : nullptr;
  // The slot then stays without an object, and weaponPlace answers with the tank's own place.
  if (!model || !model->find<WeaponSlot>()) return;
  // Built inside the turret, so it turns with it.
  Object& weapon = instantiateIn(*model, *Paotai_rot);
  Weapon_obj[slot] = weapon;

  WeaponSlot& use = weapon.get<WeaponSlot>();
  use.User_Obj = object();
  use.WeaponID = Id_Weapon[slot];
  use.PosID = slot;

  Player_Weapon_SetPos& layout = weapon.get<Player_Weapon_SetPos>();
  layout.SetPos_ID = parts::layoutOn(slot);
  layout.PosID = slot;
  // Called last, when the layout has both of its numbers.
  layout.ReTurn();
}

void Player::loadLiveValues() {
  const auto read = [](Saved& saved, const std::string& model, const std::string& key, int absent) {
    // Cut loose from the former part first: a part outside the catalogue gets the default and no
    // link to a stored value.
    saved = {};
    return isInCatalogue(model) ? saved.load(secure(), key, absent) : absent;
  };
  for (int slot = 0; slot < kSlots; ++slot) {
    const std::string &model = Id_Weapon[slot], &instance = WeaponList[slot];
    Bullet_Weapon[slot] = read(savedShells[slot], model, instance + "_Bullet", BulletMax_Weapon[slot]);
    Naijiu_Weapon[slot] = read(savedDurability[slot], model, instance + "_Naijiu", 100);
  }
  Naijiu_Cpu = read(savedCpu, Id_Cpu, CpuList + "_Naijiu", 100);
  Naijiu_Power = read(savedPower, Id_Power, PowerList + "_Naijiu", 100);
  // Records whose values are loaded now; without this rebuild would call GetWeaponSet every time.
  loadedParts = mountedParts();
}

void Player::saveLiveValues() {
  saveParts();
  // Shells and durabilities are saved in any case, but health and armour wait until the tank is
  // assembled, so that a half-built one does not overwrite the stored values.
  if (!isAssembled()) return;
  savedHp.save(stats().Hp);
  savedSp.save(stats().Sp);
}

void Player::rebuild() {
  // Cleared first, so that a request made during the rebuild survives into the next frame.
  ReTurn = false;
  // Health and armour are read back from the store further down, so damage not yet written would
  // be undone.
  saveLiveValues();
  // Before Check, because Def takes the sums that are made here.
  ReTurnView();
  Check();
  if (mountedParts() != loadedParts) GetWeaponSet();

  RoleAttributes& own = stats();
  own.On = true;
  object().get<Body>().mass = float(TankMass);
  if (!isDriven()) park();

  Rot_Speed_InHit = Move_Speed_InHit = 1;
  // Needs both the attack values from Check and the sums from ReTurnView.
  for (int slot = 0; slot < kSlots; ++slot) Fire_Weapon_atkUse[slot] = attackWithBonuses(slot);
  plain().setInt("Tank_Color_ID", Tank_Color_ID);

  own.Input(UnitKind::Player, Name, "", Hp_max, /*isInvincible*/ false, /*isBoss*/ false, /*isMechanics*/ true,
            /*isInSky*/ false, /*bodySize*/ 2, Def, /*dodge*/ 0, BeHitDown_all, DebuffResist_all, Immune_Debuff_Def,
            Immune_Debuff_Engine, Immune_Debuff_Move, Immune_Debuff_Auto, /*immuneDizzy*/ true, Immune_Debuff_Corrosion,
            /*immunePoison*/ true, /*immuneBlood*/ true, Immune_Debuff_Ice, Immune_Debuff_Emp);
  object().get<Find_TagObj>().Input(Side::Npc, 40);
  // After Input, so that the stored health is what stands in the end. It is not limited here;
  // keepUp clamps it to Hp_max right after the rebuild.
  own.Hp = savedHp.load(plain(), "Hp", Hp_max);
  own.Sp = clampCount(savedSp.load(plain(), "Sp", 500));
  own.Sp_max = Sp_max;
  if (!isInCatalogue(Id_Chassis)) savedHp = {};  // without a chassis it has no health to speak of
  weighLoad();

  GetRoleAttributes();
  Rot_Speed = Rot_SpeedValue * RotSpeed_rate;
  Move_Speed = forwardSpeed(Move_SpeedValue + float(MoveUp_all));
}

int Player::attackWithBonuses(int slot) const {
  const int base = Fire_Weapon_atkValue[slot];
  // A slot without an attack stays at 0; otherwise the flat bonuses alone would give it one.
  return base < 1 ? 0 : withBonuses(Id_Weapon[slot], float(base));
}

int Player::withBonuses(const std::string& model, float attack) {
  const auto with = [&](float rate, int points) {
    // Points are added first, then the general rate and the kind's rate are applied as one sum. An
    // attack of 100 with 20 and 30 points and rates of 0.25 and 0.25 gives 1.5 * 150 = 225.
    return toInt((AtkRateUp_all + 1 + rate) * (attack + float(AtkUp_all) + float(points)));
  };
  switch (parts::kindOf(model)) {
    case parts::Kind::Zhupao: return with(AtkRateUpZhupao_all, AtkUpZhupao_all);
    case parts::Kind::Fupao: return with(AtkRateUpFupao_all, AtkUpFupao_all);
    // Every kind other than Zhupao and Fupao gets the Se bonuses.
    default: return with(AtkRateUpSe_all, AtkUpSe_all);
  }
}

// Each total is assigned afresh from its terms, so calling this repeatedly piles nothing up. A
// part that changes its term shows in the totals only after the next call.
void Player::sumBonuses() {
  AtkUp_all = Atk_cpu + Atk_chassis;
  AtkRateUp_all = AtkRate_cpu + AtkRate_chassis;
  AtkUpZhupao_all = AtkZhupao_cpu + AtkZhupao_chassis;
  AtkRateUpZhupao_all = AtkRateZhupao_cpu + AtkRateZhupao_chassis;
  AtkUpFupao_all = AtkFupao_cpu + AtkFupao_chassis;
  AtkRateUpFupao_all = AtkRateFupao_cpu + AtkRateFupao_chassis;
  AtkUpSe_all = AtkSe_cpu + AtkSe_chassis;
  AtkRateUpSe_all = AtkRateSe_cpu + AtkRateSe_chassis;
  CritUp_all = Crit_cpu + Crit_chassis;
  CritValueUp_all = CritValue_cpu + CritValue_chassis;
  SuperCritUp_all = SuperCrit_cpu + SuperCrit_chassis;
  SuperCritRateUp_all = SuperCritRate_cpu + SuperCritRate_chassis;
  SeeUp_all = See_cpu + Game_Hunter::Skill_AssistSee;
  DefUp_all = DefUp_cpu + DefUp_chassis;
  DefRateUp_all = DefRateUp_cpu + DefRateUp_chassis;
  MoveUp_all = MoveUp_power + MoveUp_chassis;
  MoveRateUp_all = MoveRateUp_power + MoveRateUp_chassis;
  // The 3 is the same fixed share that FittedVehicle::rebuild adds to its DebuffResist.
  DebuffResist_all = DebuffResist_cpu + DebuffResist_power + DebuffResist_chassis + 3;
  BeHitDown_all = BeHitDown_chassis;
}
