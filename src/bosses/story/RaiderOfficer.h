#pragma once

#include "bosses/story/StoryBoss.h"
#include "units/AirFallResist.h"
#include "units/Turret.h"

// One of the four who hold the raiders' high seat in Lodia. They fight on foot, and whoever gets out of their sight is
// rid of them. They let each other finish speaking, and do not fall off their own roof.
class RaiderOfficer : public StoryBoss {
 public:
  Turret turret;  // the shoulders, with the weapon

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void wasHit() override {}  // no alarm goes off
  bool losesSight() const override { return Enemy::losesSight(); }
  void chase(Object& target) override;
  void rest() override;
  void die() override;
  void recordKill() override;

  virtual void walkHome();

 private:
  AirFallResist footing{0.5f};
  bool hasGreeted = false;
};
