#pragma once

#include "combat/aim/Gun.h"

// How one weapon slot of a rented tank or a ship fires. Its numbers are those of the part in the slot.
//   {shots: fitted_missile, needs: sight, volleys: 3, Hitdian: [./Rack/Left, ./Rack/Right], Fire_obj: muzzle_missile}
class FittedGun : public Attack {
 public:
  enum class Needs { Nothing, View, Sight };  // a target within view; or that, and the turret on it

  // A held gun fires from one muzzle after the other until it is switched off, at a target in its sights and its range.
  // Any other fires from all of them, once for a press, and the vehicle recoils.
  bool held = false;
  Needs needs = Needs::Nothing;
  int volleys = 1;     // of missiles, 0.2 s apart; of several, the first stays on the ground
  bool heavy = false;  // it can land super-critical hits
  float Recoil = 0;    // pushes the hull back
  std::vector<Ref<Object>> Hitdian;
  std::vector<Ref<Animator>> FireAn;  // play "fire", each with the muzzle of its number
  Ref<Object> Fire_obj;               // flash and sound at a muzzle
  int RollHitdian = 0;                // the muzzle that a held gun used last

  void fields(Fields& f);
  void validate(Problems& problems, const std::string& name) const;
  void fire(const Shooter& shooter);

 private:
  void fireFrom(std::size_t muzzle, const Shooter& shooter);
};
