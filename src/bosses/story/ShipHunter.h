#pragma once

#include "bosses/story/StoryBoss.h"
#include "units/Footwork.h"
#include "units/Turret.h"

// One of the three of the sand ship who fight on foot. They go for whoever is within their leash, circle him, and run
// away from him once he is near. Some hits they slip away from, some they roll away from, and beaten they are gone.
class ShipHunter : public StoryBoss {
 public:
  Turret turret;  // the shoulders, with the guns
  Footwork footwork;
  Gun gun;
  Skill burst;         // a time in which the gun fires
  int rollsOneIn = 3;  // of the hits that are dodged
  std::string lastCry;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void wasHit() override;
  void alive() override;
  bool losesSight() const override { return Enemy::losesSight(); }
  void fight(Object& target) override;
  void rest() override;
  void holdFire() override { gun.cease(); }
  void die() override;
  void pay() override;

  virtual bool dodges() const { return oneIn(2); }  // this hit
  virtual Vec2 dodgeAxis() const { return turret.Paotai_rot->right(); }
  virtual void steer();  // chooses Rot_z
  virtual bool walks() const { return !Firing && !Roll_on; }
  virtual void useSkills() {}

  void roll(Vec2 toRight, bool isToRight);
  // Their skills have one clock, first of the wait and then of the time for which they are on. Yes for a step of the
  // wait, which goes on while something holds up a skill that is on.
  bool recharges(Skill& skill, bool isHeld, bool canBegin) const;
  bool fireBurst(bool isHeld);     // a step of it; yes if there was a shot
  bool bearsOn(float cone) const;  // the shoulders, on the target
  static void hasten(Gun& gun);    // its next shot comes up to two tenths of a second early

  bool Roll_on = false;

 private:
  float Roll_timer = 0;
};
