#pragma once
// The raiders' best machines. Both raise a wall of shields round themselves.
#include "enemies/machines/Machine.h"
#include "enemies/people/Crew.h"
#include "units/DefenceWall.h"

// The battle tank: a gun, a machine gun on a long belt and a salvo of missiles, all on one turret, and four soldiers
// who jump out when it burns.
class Npc_MarauderTankG : public Machine {
 public:
  Gun machineGun, missiles;
  ShellRack shells{.fewest = 5, .most = 11, .tries = 5}, belt{.fewest = 50, .most = 199, .tries = 5}, salvos = shells;
  Crew crew;
  DefenceWall wall;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void alive() override;
  void workGun() override;
  void die() override;

 private:
  void shoot(Gun& weapon, ShellRack& rack);

  float Skill2_timer = 0;  // since the gunner last looked at the belt
};
