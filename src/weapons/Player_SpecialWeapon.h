#pragma once

#include <array>
#include <string>

#include "engine/engine.h"

// The tank's two slots that are filled from the bag: one kind of special shell and one auxiliary device.
class Player_SpecialWeapon : public Component {
 public:
  static inline std::string SpecialWeaponID, AuxiliaryDeviceID;             // item ids; empty for none
  static inline bool SpecialWeapon_On = false, AuxiliaryDevice_On = false;  // the button was pressed
  static inline float SpecialWeaponCD = 6, AuxiliaryDeviceCD = 6;           // seconds that it then waits

  static inline bool Use_SpecialWeapon_ReCheck = false;            // asks for the following to be worked out anew
  static inline int Use_SpecialWeapon_SelectNum = -1;              // the slot whose gun fires the shell; -1 for none
  static inline int Use_SpecialWeapon_Need = 0;                    // 1: the shell needs a main gun
  static inline std::array<bool, 3> Use_SpecialWeapon_CheckCan{};  // the slots that could fire it
  static inline int Use_SpecialWeapon_Atk = 0;
  static inline bool Use_SpecialWeapon_Can = false;  // it can be fired now

  static inline std::string Use_AuxiliaryDevice_NeedID;  // the device's fuel; empty when it needs none
  static inline int Use_AuxiliaryDevice_Power = 0;       // what is left of the opened unit, 0 to 100
};
