#pragma once

#include "weapons/WeaponSlot.h"

// A main gun: one shot for each press of its button, along its barrel, whatever that points at. As it stands it sends
// the piece "Fly" from every muzzle; the guns that do something else are in MainGuns.cpp.
class Player_ZhupaoUse : public WeaponSlot {
 public:
  Ref<Object> Hitdain_SpecialWeapon;  // where a special shell leaves it
  int SuperCrit_Value = 0;            // added to the tank's own

  Shooter shooter() const override;
  void fields(Fields& f) override;

 protected:
  void pattern() override;
  float cooldownSkill() const override;
  bool needsShells() const override { return !firesSpecialShell(); }

  virtual void shoot();  // its own shot, which a special shell replaces
  bool firesSpecialShell() const;
  bool isGateOpen() const;
  void endRequest();

 private:
  bool Shakes = false;
  int WearMin = 0, WearMax = 0;  // durability that a shot costs
};
