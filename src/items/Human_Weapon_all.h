#pragma once

#include <string>

#include "engine/engine.h"

struct Catalogue;

// The hunter's kit on foot: the catalogue of his weapons and which he owns, the two that he carries, the lenses of
// the laser gun, and the positioning fax.
class Human_Weapon_all : public Component {
 public:
  static constexpr int kLensSlots = 5;  // the last takes the source lens, which gives the colour

  static inline bool ReTurn = true;                      // the hunter is to take up his chosen weapons anew
  static inline bool HumanWeapon5_SetList_Temp = false;  // lenses are being tried out
  static inline Ref<Object> Human_SecondaryWeapon_1;     // the hook and rope, while he carries it

  static const Catalogue& catalogue();

  // Gives the weapon ("Human_Weapon_4"), or gold when he has it already.
  static void GetWeapon(const std::string& ID);

  static std::string lensIn(int slot);
  static bool lensFits(const std::string& id, int slot);
  // Tries a lens from the bag in a slot. Unless it is kept, all goes back when the set-up closes.
  static void Weapon5_Set(const std::string& Items_ID, int TabNum);
  static void keepLenses();
  static void assembleLaser();      // Ami builds the gun out of the four lenses that she was brought
  static void Weapon5_SetReView();  // adds the lenses up

  // The positioning fax records a spot, and later carries the hunter back to it once.
  static void SetFixedPointFax();
  static void GoFixedPointFax();
  static void SetAndGoFixedPointFax();  // from a quick slot: whichever is due
  static void Clear_FixedPointFax();

  void fields(Fields& f) override { f("Human_SecondaryWeapon_1_obj", Human_SecondaryWeapon_1_obj); }
  void started() override;
  void lateFrame() override;

 private:
  void reload();
  static void putLensesBack();

  Ref<Object> Human_SecondaryWeapon_1_obj;  // template of the rope
};
