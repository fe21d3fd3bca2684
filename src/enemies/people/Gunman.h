#pragma once

#include "enemies/Enemy.h"
#include "units/Footwork.h"
#include "units/Turret.h"

// Somebody on foot with a gun. His shoulders follow the target wherever his legs go, and he shoots only while he
// stands.
class Gunman : public Enemy {
 public:
  Footwork footwork;
  Turret turret;  // his shoulders
  Gun gun;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void showHelpless() override;
  void refreshSpeed() override;
  void alive() override;
  void chase(Object& target) override;
  void rest() override;
  void die() override;

  virtual void steer();                                    // chooses Rot_z, and whether to stand
  virtual bool walks() const { return footwork.walks(); }  // a skill may hold him
  virtual void workGun();
  virtual void fire();

  void walkTo(Vec2 place);  // a step, if he walks
  void stand();
};
