#pragma once

#include <array>
#include <string>
#include <string_view>

// How tank parts are named in the stores.
//
// A model ("Zhupao3") is a row of the catalogue in the plain store: "Zhupao3_Atk_Value".
// An instance ("TankWeaponList_Zhupao0") is one owned part in the protected store:
// "TankWeaponList_Zhupao0_Lv". Saves can be imported, so levels and mount codes are read through
// the checked functions here.
namespace parts {

enum class Kind { None, Zhupao, Fupao, Se, Cpu, Power, Chassis };

inline constexpr std::array<Kind, 6> Kinds = {Kind::Zhupao, Kind::Fupao, Kind::Se,
                                              Kind::Cpu,    Kind::Power, Kind::Chassis};
inline constexpr int MountCount = 3;  // weapon mounts of a chassis
inline constexpr int MaxLevel = 100;  // of reforms and of driving alike

// A mount code has one of these digits for each mount.
enum Mount : char {
  NoMount = '0',
  ZhupaoMount = '1',
  FupaoMount = '2',
  SeMount = '3',
  ArmourMount = '4',
};
inline constexpr const char* NoMountCode = "000";  // on an instance: the model's code holds

Kind kindOf(std::string_view modelOrInstance);  // the first kind word the text contains
Kind kindNamed(std::string_view word);          // the kind with exactly this word
std::string word(Kind kind);                    // "Zhupao"; empty for None
std::string material(Kind kind);                // the item it is reformed with; empty for None
bool isWeapon(Kind kind);                       // it goes on a weapon mount
bool fitsMount(Kind kind, char mount);          // that digit of a mount code is made for it

std::string instanceKey(Kind kind, int slot);      // "TankWeaponList_Zhupao0"
std::string mountKey(int mount);                   // "Player_WeaponList_0"
std::string inUseKey(Kind kind);                   // "Use_Cpu_0"
std::string modelOf(const std::string& instance);  // empty for a free slot
std::string nameOf(const std::string& model);      // display name
std::string iconOf(const std::string& model);      // "Items_Zhupao3"

// What the own tank carries. Where nothing was ever chosen that is slot 0 of the kind.
std::string inUse(Kind kind);     // instance of the control system, engine or chassis
std::string weaponOn(int mount);  // instance on a weapon mount; empty when it is bare
int layoutOn(int mount);          // how that weapon is fitted, 1 to 8; 0 when there is none
bool isMounted(const std::string& instance);
bool isLocked(const std::string& instance);  // against dismantling

int reformLevel(const std::string& instance);         // 0..MaxLevel
int drivingLevel(const std::string& chassis);         // 1..MaxLevel
int experienceToLeave(int drivingLevel);              // points from this level to the next
std::string checkedMountCode(std::string_view code);  // three digits 0 to 4, else "000"

// The mount code of a chassis instance: its own once it has been reformed, else its model's.
std::string mountCode(const std::string& chassis);

}  // namespace parts
