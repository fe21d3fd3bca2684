#pragma once

#include "weapons/WeaponSlot.h"

// Special equipment. It needs a working control system, and most of it a target. As it stands it launches waves of
// the missile "Fly" from all its tubes for one shell; the other kinds are in Launchers.cpp, Emitters.cpp and
// Harpoon.cpp.
class Player_SeUse : public WeaponSlot {
 public:
  void fields(Fields& f) override;

 protected:
  void pattern() override;
  float cooldownSkill() const override;
  bool isUsable() const override;

  virtual bool isReady() const { return hasTargetInRange() && InSeeRot; }
  virtual void launch();  // with the shots armed
  bool hasTargetInRange() const { return Use_OK && Tag_obj && InSee && InDistance; }
  void launchAndPay();
  void payForLaunch();

 private:
  int Waves = 1;
  float WaveGap = 0;  // s that each wave hangs in the air longer than the one before
};
