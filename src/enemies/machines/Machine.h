#pragma once

#include "enemies/Enemy.h"
#include "units/Turret.h"

// A tank or an armoured car: it drives at its target, and circles it at close range while its turret fires.
class Machine : public Enemy {
 public:
  Turret turret;
  Gun gun;
  float homeTurnRate = 100;

  bool Firing = false;  // the next shot is wanted

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void chase(Object& target) override;
  void rest() override;
  void holdFire() override { gun.cease(); }

  virtual void steer();  // chooses Rot_z, and whether to fire
  virtual void workGun();
  virtual void fire() { gun.fire(shooter()); }
};

// A light vehicle that goes on firing once it has come close. When its target is out of sight it cannot tell where,
// and drives on as it was going.
class ArmedCar : public Machine {
 protected:
  void steer() override;
};
