#include "items/PartCatalogue.h"

#include <map>

#include "items/Catalogue.h"

COMPONENT(Player_Zhupao);
COMPONENT(Player_Fupao);
COMPONENT(Player_SE);

namespace {

using parts::Kind;
using Column = Catalogue::Column;
using Columns = std::vector<Column>;

// Columns that end in "_Value" grow by a tenth with every reform level.
const Columns kEveryPart = {
    {"Name", Column::Text},
    {"Tip", Column::Text},
    {"Slv"},  // grade, 1 to 4
    {"Def_Value"},
    {"Weight_Value"},  // hundredths of a ton
    {"Buy"},
};
const Columns kBreakable = {
    {"RepairkitLv"},  // the least repair kit that mends it, 0 to 2
    {"Repair"},       // price factor of a repair in town
};
const Columns kWeapon = {
    {"HitCD", Column::Float},  // s between shots
    {"Range"},
    {"Atk_Value"},
    {"BulletMax_Value"},               // 0: it needs no ammunition
    {"Supply_Weapon", Column::Float},  // gold a shot
    {"SupplyValue_Weapon"},            // shots in one purchase
    {"NeedTag"},                       // 1: it fires only at a locked target
    {"CanToLand"},                     // these two and InWater: 0 no, 1 yes, 2 as a second choice
    {"CanToSky"},
    {"LockRot"},  // 1: it pins the turret to the hull
};
const Column kShellClass{"SpecialWeapon"};           // the class of special shells that it takes
const Column kShotLife{"DeadTimer", Column::Float};  // s that its homing shots fly
const Column kVehicleFamily{"Type", Column::Text};   // tank, ship, creature, motorbike or mecha
const Column kTurretSpeed{"RotSpeed_Value"};         // degrees a second
const Column kLoad{"Max_Value"};                     // what the engine carries, in hundredths of a ton
const Columns kChassis = {
    {"CanSetWeaponPos", Column::Text},  // its mount code
    {"CanReform"},                      // 1: the mounts can be changed
    {"HpMax_Value"},
    {"TankMass"},
    {"TankType", Column::Text},  // size class
    kVehicleFamily,
};

Catalogue models(const char* table, const char* versionKey, std::initializer_list<Columns> groups) {
  Catalogue catalogue{table, versionKey, Catalogue::Gaps::Zero, kEveryPart};
  for (const Columns& group : groups) catalogue.columns.insert(catalogue.columns.end(), group.begin(), group.end());
  return catalogue;
}

const DataCheck check("part models", [](Problems& problems) {
  for (const Kind kind : parts::Kinds) {
    const Catalogue& catalogue = PartCatalogue::of(kind);
    catalogue.check(problems, "Items_");
    for (const std::string& id : catalogue.ids())
      problems.require(parts::kindOf(id) == kind, join(id, " does not belong in ", catalogue.table));
  }
});

}  // namespace

const Catalogue& PartCatalogue::of(Kind kind) {
  // clang-format off
  static const std::map<Kind, Catalogue> all = {
      {Kind::Zhupao, models("tables/main_guns", "Player_Zhupao_version", {kBreakable, kWeapon, {kShellClass}})},
      {Kind::Fupao, models("tables/secondary_guns", "Player_Fupao_version", {kBreakable, kWeapon, {kShotLife}})},
      {Kind::Se, models("tables/special_equipment", "Player_SE_version",
                        {kBreakable, kWeapon, {kShotLife, {"InWater"}}})},
      {Kind::Cpu, models("tables/control_systems", "Player_Cpu_version",
                         {kBreakable, {kTurretSpeed, kVehicleFamily}})},
      {Kind::Power, models("tables/engines", "Player_Power_version",
                           {kBreakable, {{"MoveSpeed_Value", Column::Float}, kLoad, kVehicleFamily}})},
      {Kind::Chassis, models("tables/chassis", "Player_Chassis_version", {kChassis})},
  };
  // clang-format on
  return all.at(kind);
}

void PartCatalogue::writeModels(Kind kind) {
  of(kind).update(SaveData);
  SaveData = false;
}
