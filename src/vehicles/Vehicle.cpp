#include "vehicles/Vehicle.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "hud/UI_fire.h"
#include "items/TankParts.h"
#include "party/Game_Hunter.h"

namespace {

// A row of the part catalogue, read for a part of some reform level.
struct ModelRow {
  const std::string& id;
  int level;

  int whole(const char* column, int absent = 0) const { return plain().getInt(id + column, absent); }
  float number(const char* column) const { return plain().getFloat(id + column); }
  std::string text(const char* column, const char* absent = "") const { return plain().getText(id + column, absent); }
  int scaled(const char* column) const { return scaleByLevel(whole(column), level); }
};

constexpr int kCpuPart = 4, kEnginePart = 5;  // 0 to 2 are the weapons, and 3 is a blow that breaks nothing

int partNamed(const std::string& name) {
  if (name == "Weapon_1") return 1;
  if (name == "Weapon_2") return 2;
  if (name == "Cpu") return kCpuPart;
  if (name == "Power") return kEnginePart;
  return 0;
}

}  // namespace

int Vehicle::Saved::load(Store& from, std::string key, int absent) {
  store_ = &from;
  key_ = std::move(key);
  value_ = from.getInt(key_, absent);
  stored_ = from.has(key_);
  return value_;
}

void Vehicle::Saved::save(int value) {
  if (!store_ || (stored_ && value == value_)) return;
  store_->setInt(key_, value_ = value);
  stored_ = true;
}

void Vehicle::fields(Fields& f) {
  f("Effect_dead", Effect_dead);
  f("Effect_dead_fire", Effect_dead_fire);
  f("Tip_map_player", Tip_map_player);
  f("Tip_map_tank", Tip_map_tank);
}

RoleAttributes& Vehicle::stats() const { return object().get<RoleAttributes>(); }

bool Vehicle::isDriven() const { return Game::Player_obj == object(); }

bool Vehicle::isDriving() const { return Game::Running_OnClick || Running_Joystick; }

int Vehicle::partsWeight() const {
  return Weight_Weapon[0] + Weight_Weapon[1] + Weight_Weapon[2] + Weight_Cpu + Weight_Power + Weight_Chassis;
}

int Vehicle::partsDefence() const {
  return Def_Weapon[0] + Def_Weapon[1] + Def_Weapon[2] + Def_Cpu + Def_Power + Def_Chassis;
}

void Vehicle::readWeaponModel(int slot) {
  const ModelRow row{Id_Weapon[slot], Lv_Weapon[slot]};
  Name_Weapon[slot] = row.text("_Name");
  Fire_Weapon_Range[slot] = row.whole("_Range");
  BulletMax_Weapon[slot] = row.scaled("_BulletMax_Value");
  Def_Weapon[slot] = row.scaled("_Def_Value");
  Weight_Weapon[slot] = row.scaled("_Weight_Value");
  Fire_Weapon_atkValue[slot] = row.scaled("_Atk_Value");
  RepairkitLv_Weapon[slot] = row.whole("_RepairkitLv");
  Repair_Weapon[slot] = row.whole("_Repair");
  Fire_Weapon_cd[slot] = row.number("_HitCD");
  Supply_Weapon[slot] = clamp(row.number("_Supply_Weapon") * (row.level + 5) * row.whole("_Slv", 1), 0, 1e9f);
  SupplyValue_Weapon[slot] = row.whole("_SupplyValue_Weapon", 1);
  NeedTag[slot] = row.whole("_NeedTag") == 1;
  CanToLand[slot] = row.whole("_CanToLand");
  CanToSky[slot] = row.whole("_CanToSky");
  CanToInWater[slot] = row.whole("_InWater");
}

void Vehicle::readCpuModel() {
  const ModelRow row{Id_Cpu, Lv_Cpu};
  Name_Cpu = row.text("_Name");
  Rot_SpeedValue = float((traits.trained ? Game_Hunter::Skill_TankRotSpeed : 0) + row.scaled("_RotSpeed_Value"));
  Def_Cpu = row.scaled("_Def_Value");
  Weight_Cpu = row.scaled("_Weight_Value");
  RepairkitLv_Cpu = row.whole("_RepairkitLv");
  Repair_Cpu = row.whole("_Repair");
}

void Vehicle::readEngineModel(int useLevel) {
  const ModelRow row{Id_Power, Lv_Power};
  Name_Power = row.text("_Name");
  Move_SpeedValue =
      (traits.trained ? Game_Hunter::Skill_TankMoveSpeed : 0) + row.number("_MoveSpeed_Value") * levelFactor(Lv_Power);
  Def_Power = row.scaled("_Def_Value");
  Max_Power = useLevel * 50 + row.scaled("_Max_Value");
  Weight_Power = row.scaled("_Weight_Value");
  RepairkitLv_Power = row.whole("_RepairkitLv");
  Repair_Power = row.whole("_Repair");
}

void Vehicle::readChassisModel(int useLevel) {
  const ModelRow row{Id_Chassis, Lv_Chassis};
  Name_Chassis = row.text("_Name");
  Def_Chassis = useLevel * 2 + row.scaled("_Def_Value");
  Weight_Chassis = row.scaled("_Weight_Value");
  Chassis_TankType = row.text("_TankType", "-");
  HpMax_ChassisValue = row.whole("_HpMax_Value");
  HpMax_Chassis = chassisHealth(HpMax_ChassisValue, Lv_Chassis, useLevel);
}

int Vehicle::chassisHealth(int ofModel, int reformLevel, int useLevel) {
  const int fifth = ofModel / 5, tenth = ofModel / 10;
  return ofModel + reformLevel * fifth + useLevel * (fifth + tenth * (reformLevel + 1));
}

void Vehicle::labelMounts(const std::string& mounts) {
  for (int slot = 0; slot < kSlots; ++slot) {
    const char mount = mounts[slot];
    Chassis_WeaponType_Tip[slot] = mount == parts::ZhupaoMount  ? "主"
                                   : mount == parts::FupaoMount ? "副"
                                   : mount == parts::SeMount    ? "SE"
                                                                : "-";
  }
  Chassis_WeaponType = join(Chassis_WeaponType_Tip[0], ':', Chassis_WeaponType_Tip[1], ':', Chassis_WeaponType_Tip[2]);
}

void Vehicle::clampParts() {
  for (int slot = 0; slot < kSlots; ++slot) {
    Bullet_Weapon[slot] = clamp(Bullet_Weapon[slot], 0, BulletMax_Weapon[slot]);
    Naijiu_Weapon[slot] = clamp(Naijiu_Weapon[slot], 0, 100);
  }
  Naijiu_Cpu = clamp(Naijiu_Cpu, 0, 100);
  Naijiu_Power = clamp(Naijiu_Power, 0, 100);
}

void Vehicle::regenerate(int healthPerSecond, int armourPerSecond) {
  if (!hasPassed(SpHpUp_timer, 1)) return;
  RoleAttributes& own = stats();
  own.Hp = clamp(own.Hp + healthPerSecond, 0, Hp_max);
  if (own.Sp < Sp_max && own.Hp == Hp_max) own.Sp = clamp(own.Sp + armourPerSecond, 0, Sp_max);
}

void Vehicle::showOnHud() const {
  UI_fire::Player_Hp = stats().Hp;
  UI_fire::Player_HpMax = Hp_max;
  UI_fire::Player_Sp = stats().Sp;
  UI_fire::Player_SpMax = Sp_max;
  UI_fire::Player_Mp = UI_fire::Player_MpMax = 0;
}

void Vehicle::holdStill() {
  Body& body = object().get<Body>();
  body.velocity = {};
  body.drag = kStandingDrag;
  body.freezePosition = body.freezeRotation = true;
}

void Vehicle::saveParts() {
  for (int slot = 0; slot < kSlots; ++slot) {
    savedShells[slot].save(std::max(Bullet_Weapon[slot], 0));
    savedDurability[slot].save(std::max(Naijiu_Weapon[slot], 0));
  }
  savedCpu.save(std::max(Naijiu_Cpu, 0));
  savedPower.save(std::max(Naijiu_Power, 0));
}

void Vehicle::weighLoad() {
  T_Nw = partsWeight() + stats().Sp;
  T_Di = Max_Power - T_Nw;
}

void Vehicle::freezeParked() {
  Body& body = object().get<Body>();
  body.kind = Body::Kind::Kinematic;
  body.mass = 1'000'000;
  holdStill();
  stats().On = false;
  object().tag(Tag::Scene);
  BeHit_InOut = false;
  BeHit_InOut_timer = 0;
  toTag_V3 = Find_TagObj::Nowhere;
  Tip_map_player->activate(false);
  Tip_map_tank->activate(true);
  letGoOfControls();
}

bool Vehicle::standAt(const Parking& spot) {
  if (Game::TagScene_ID != spot.area()) {
    object().place(Game::Null_V3);
    return false;
  }
  object().pose(spot.place(), plain().getFloat(spot.key("rot")));
  return true;
}

void Vehicle::blowUp() {
  Game::BulletTime_on = true;
  ShakeCamera::quake();
  holdStill();
  Effect_dead_fire->activate(true);
  instantiate(*Effect_dead, object().place(), Effect_dead->angle());
}

Vec2 Vehicle::weaponPlace(int) const { return object().place(); }

void Vehicle::DamageOn(int Value, const std::string& TagID) {
  const bool byChance = TagID.empty();
  const int part = byChance ? randomInt(traits.firstFragileSlot, kEnginePart + 1) : partNamed(TagID);
  if (traits.alive && part >= kSlots) return;
  if (part == kCpuPart) wear(Naijiu_Cpu, Value, Name_Cpu, object().place(), byChance);
  if (part == kEnginePart) wear(Naijiu_Power, Value, Name_Power, object().place(), byChance);
  if (part < kSlots && !Id_Weapon[part].empty())
    wear(Naijiu_Weapon[part], Value, Name_Weapon[part], weaponPlace(part), byChance);
}

void Vehicle::wear(int& durability, int by, const std::string& name, Vec2 place, bool announce) {
  if (durability < 1) return;
  durability -= by;
  if (durability <= 0)
    showBreakage(name, place, 1);
  else if (announce)
    UI_fire::Tip(UI_fire::Color_Red, name + "受损", object().place(), 1);
}

void Vehicle::showBreakage(const std::string& name, Vec2 place, int tipLevel) const {
  UI_fire::Tip(UI_fire::Color_Red, name + "已损坏", object().place(), tipLevel);
  ShakeCamera::quake(30);
  instantiate(load("Prefabs/baozha3D_4"), place, object().angle());
}

void Vehicle::IsAlpha_Out() {
  RoleAttributes& own = stats();
  own.IsNeutral = own.IsNeutral_Cancel = false;
  if (!own.IsAlpha) return;
  own.IsAlpha = false;
  UI_fire::Tip(UI_fire::Color_White, "解除伪装状态", object().place(), 2);
}

void Vehicle::recoil(Vec2 barrel, float strength) {
  Body& body = object().get<Body>();
  body.velocity -= barrel * (strength * clamp(100 / body.mass, 0.3f, 1));
}
