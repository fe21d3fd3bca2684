#pragma once

#include <vector>

#include "units/Fighter.h"
#include "units/Turret.h"

// A tank whose file says what it is armed with. It has no home: it goes for what it sees, circles it at close range,
// and otherwise follows whom its Find_FollowTagObj names.
class ArmedTank : public Fighter {
 public:
  Turret turret;
  std::vector<Gun> guns;

  bool Firing = false;  // it has been near its target; only backing off ends that

  void fields(Fields& f) override;

 protected:
  bool isEngaged() const override;  // one that was called into a fight goes for whatever it has found
  void chase(Object& target) override;
  void rest() override;
  void holdFire() override;

  virtual void steer();     // chooses Rot_z, and whether to fire
  virtual void workGuns();  // a step of them all, after hull and turret have moved
  virtual void restTurret() { turret.rest(*this); }
};
