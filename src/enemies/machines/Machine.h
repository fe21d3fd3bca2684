#pragma once

#include "enemies/HeavyEnemy.h"

// A tank or an armoured car: it drives at its target, and circles it at close range while its turret fires.
class Machine : public HeavyEnemy {
 public:
  float reverseSwerve = 30;  // degrees off the target while it backs away
  float turretRate = 300;
  float turretRestRate = 60;  // back to straight ahead, on the way home
  float interval = 5;         // s between shots
  float alignment = 180;      // it fires only with its gun within so many degrees of the target
  Shot shot;
  Ref<Object> Paotai_rot;  // the turret; none: the gun points where the hull does
  Ref<Object> Hitdian;     // the muzzle
  Ref<Object> aimLine;     // shown for the last second before a shot
  Ref<Animator> fire1_an;

  bool Firing = false;  // the next shot is wanted
  float Hit_cd = 0;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void showHelpless() override;
  void chase(Object& target) override;
  void rest() override;
  void die() override;

  virtual void steer();  // chooses Rot_z, and whether to fire
  virtual void workGun();
  virtual void fire() { shoot(shot, *Hitdian, *fire1_an); }

  void restTurret();
  void warn(bool shotIsNear);
};
