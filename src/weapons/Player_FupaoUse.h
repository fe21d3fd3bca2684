#pragma once

#include "weapons/WeaponSlot.h"

// A secondary gun. Its button is a switch: while it is on, the gun fires by itself at whatever is ahead and in range.
// As it stands its barrels take turns with the piece "Fly"; the other kinds are in SecondaryGuns.cpp.
class Player_FupaoUse : public WeaponSlot {
 public:
  int SetPosID = 0;  // its layout

  void started() override;

 protected:
  std::vector<float> Cd;  // a timer for each muzzle

  void pattern() override;
  float cooldownSkill() const override;
  bool takesPaint() const override { return false; }
  const Object& sightsFrom() const override { return isOnHull() ? *User_Obj : object(); }

  virtual void kick() {}  // after each shot
  bool isOnHull() const;
  bool isSwitchedOn() const { return requested() && Use_OK; }
  bool hasTargetAhead() const { return InSeeRot && InDistance; }
};
