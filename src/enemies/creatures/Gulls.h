#pragma once

#include "enemies/creatures/Creature.h"

// An armed sea bird. It never lands, unless a carrier calls it to a perch. Stunned, it drops dead.
class Gull : public Creature {
 public:
  Gun Skill_1;
  Ref<Object> Effect_dead_inWater, Effect_dead_inLand;

  Ref<Object> ToPos_obj;  // the perch: while it is set, the gull does nothing but fly there and sit
  bool Sit_on = false;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void showHelpless() override { stats().Hp = 0; }
  void act() override;
  void chase(Object& target) override;
  void die() override;

  virtual void attack() {}  // a step of it, while the target lies ahead and in reach

 private:
  void flapOrGlide();
  void perch();

  float an_timer = 0;
  bool an_state = false;  // it flaps
};
