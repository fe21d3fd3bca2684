#include "items/TankParts.h"

#include <algorithm>

#include "engine/engine.h"

namespace parts {
namespace {

struct Names {
  std::string_view word, material;
};

// In the order of Kind.
constexpr std::array<Names, 7> kNames = {{
    {"", ""},
    {"Zhupao", "Items_zhupaoNeed"},
    {"Fupao", "Items_fupaoNeed"},
    {"Se", "Items_seNeed"},
    {"Cpu", "Items_cpuNeed"},
    {"Power", "Items_powerNeed"},
    {"Chassis", "Items_chassisNeed"},
}};

const Names& namesOf(Kind kind) { return kNames[std::size_t(kind)]; }

}  // namespace

Kind kindOf(std::string_view modelOrInstance) {
  for (const Kind kind : Kinds)
    if (modelOrInstance.find(namesOf(kind).word) != std::string_view::npos) return kind;
  return Kind::None;
}

Kind kindNamed(std::string_view word) {
  for (const Kind kind : Kinds)
    if (word == namesOf(kind).word) return kind;
  return Kind::None;
}

std::string word(Kind kind) { return std::string(namesOf(kind).word); }
std::string material(Kind kind) { return std::string(namesOf(kind).material); }
bool isWeapon(Kind kind) { return kind == Kind::Zhupao || kind == Kind::Fupao || kind == Kind::Se; }

bool fitsMount(Kind kind, char mount) {
  return (kind == Kind::Zhupao && mount == ZhupaoMount) || (kind == Kind::Fupao && mount == FupaoMount) ||
         (kind == Kind::Se && mount == SeMount);
}

std::string instanceKey(Kind kind, int slot) { return join("TankWeaponList_", namesOf(kind).word, slot); }
std::string mountKey(int mount) { return join("Player_WeaponList_", mount); }
std::string inUseKey(Kind kind) { return join("Use_", namesOf(kind).word, "_0"); }
std::string modelOf(const std::string& instance) { return secure().getText(instance + "_Id"); }
std::string nameOf(const std::string& model) { return plain().getText(model + "_Name"); }
std::string iconOf(const std::string& model) { return "Items_" + model; }

std::string inUse(Kind kind) { return plain().getText(inUseKey(kind), instanceKey(kind, 0)); }

std::string weaponOn(int mount) {
  if (mount < 0 || mount >= MountCount) return {};
  // A new game has its main gun, secondary gun and special equipment on the mounts in that order.
  return plain().getText(mountKey(mount), inUse(Kinds[mount]));
}

int layoutOn(int mount) { return plain().getInt(mountKey(mount) + "_SetPos"); }

bool isMounted(const std::string& instance) {
  const Kind kind = kindOf(instance);
  if (kind == Kind::None) return false;
  if (!isWeapon(kind)) return inUse(kind) == instance;
  for (int mount = 0; mount < MountCount; ++mount)
    if (weaponOn(mount) == instance) return true;
  return false;
}

bool isLocked(const std::string& instance) { return plain().getInt(instance + "_Lock") != 0; }

int reformLevel(const std::string& instance) { return clamp(secure().getInt(instance + "_Lv"), 0, MaxLevel); }
int drivingLevel(const std::string& chassis) { return clamp(secure().getInt(chassis + "_UseExp_Lv", 1), 1, MaxLevel); }
int experienceToLeave(int drivingLevel) { return drivingLevel * drivingLevel * drivingLevel * 30 + 380; }

std::string checkedMountCode(std::string_view code) {
  const auto isDigit = [](char mount) { return mount >= NoMount && mount <= ArmourMount; };
  return code.size() == MountCount && std::ranges::all_of(code, isDigit) ? std::string(code) : NoMountCode;
}

std::string mountCode(const std::string& chassis) {
  const std::string model = modelOf(chassis);
  const std::string own = checkedMountCode(secure().getText(chassis + "_CanSetWeaponPos"));
  if (own != NoMountCode && plain().getInt(model + "_CanReform") != 0) return own;
  return checkedMountCode(plain().getText(model + "_CanSetWeaponPos"));
}

}  // namespace parts
