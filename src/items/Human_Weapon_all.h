#pragma once

#include <string>

#include "engine/engine.h"

struct Catalogue;

// The hunter's weapons on foot: their catalogue, and which of them he owns.
class Human_Weapon_all : public Component {
 public:
  static inline bool ReTurn = true;  // the hunter is to take up his chosen weapons anew

  static const Catalogue& catalogue();

  // Gives the weapon ("Human_Weapon_4"), or gold when he has it already.
  static void GetWeapon(const std::string& ID);

  // The positioning fax used from a quick slot. It carries a man, and the hunter cannot leave his tank yet.
  static void SetAndGoFixedPointFax();

  // Puts a lens into a position of the fifth weapon. Nobody owns that weapon yet.
  static void Weapon5_Set(const std::string& /*ItemsName*/, int /*Pos*/) {}

  void started() override;
  void lateFrame() override;
};
