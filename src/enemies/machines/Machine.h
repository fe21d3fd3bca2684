#pragma once

#include "enemies/Enemy.h"
#include "units/Turret.h"

// Shells that run out. The gunner finds the rack empty so many times before he thinks of filling it.
struct ShellRack {
  int fewest = 0, most = 0;  // of a filling
  int tries = 0;
  int Bullet_temp = 0;  // shells left
  int Bullet_Re = 0;    // tries with an empty rack

  void fill() { Bullet_temp = randomInt(fewest, most + 1); }
  bool check(const Object& tank);  // is there any? He says so when there is none
  bool take(const Object& tank);   // one, if there is any
};

// A tank or an armoured car: it drives at its target, and circles it at close range while its turret fires.
class Machine : public Enemy {
 public:
  Turret turret;
  Gun gun;
  float homeTurnRate = 100;

  bool Firing = false;  // the next shot is wanted

  void fields(Fields& f) override;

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
