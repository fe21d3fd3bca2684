#pragma once

#include "enemies/Enemy.h"

// A tank or an armoured car: it drives at its target, circles it at close range while its turret fires, and backs off
// when it has pushed against something for too long.
class Machine : public Enemy {
 public:
  float reverseSpeed = 0.4f;
  float reverseSwerve = 30;  // degrees off the target while it backs away
  float homeTurnRate = 100;
  float turretRate = 300;
  float turretRestRate = 60;  // back to straight ahead, on the way home
  float interval = 5;         // s between shots
  float alignment = 180;      // it fires only with its gun within so many degrees of the target
  Shot shot;
  Ref<Object> Paotai_rot;  // the turret; none: the gun points where the hull does
  Ref<Object> Hitdian;     // the muzzle
  Ref<Object> aimLine;     // shown for the last second before a shot
  Ref<Animator> fire_an;

  bool Firing = false;    // the next shot is wanted
  bool Speed_RD = false;  // reversing
  float Hit_cd = 0;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override { Rot_temp = randomInt(0, 2); }
  void showHelpless() override;
  void refreshSpeed() override { Speed = MoveSpeed_rate * (Speed_RD ? -reverseSpeed : Speed_temp); }
  void alive() override;
  void chase(Object& target) override;
  void rest() override;
  void bumped(Object& other) override;
  void touching(Object& other) override;
  void die() override;

  virtual void steer();  // chooses Rot_z, and whether to fire
  virtual void workGun();
  virtual void fire() { shoot(shot, *Hitdian, *fire_an); }

  void drive(float rate);
  void restTurret();
  void warn(bool shotIsNear);

 private:
  bool RD_on = false;     // it is stuck and will reverse
  float RD_on_timer = 0;  // s of pushing, and then of being stuck
  float RD_timer = 0;     // s of reversing
};
