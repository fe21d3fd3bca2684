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

 protected:
  void prepare() override;
  void alive() override;
  void workGun() override;
  void die() override;

 private:
  void shoot(Gun& weapon, ShellRack& rack);

  float Skill2_timer = 0;  // since the gunner last looked at the belt
};

// The pioneer mecha, on six legs that stay where they stand until its body has glided too far. It keeps its front and
// its machine guns to the enemy, also when it backs away from him, and a slow, heavy shell leaves the mortar on its
// back.
class Npc_MarauderArmorG : public Enemy {
 public:
  Gun machineGuns;
  Attack mortar;
  Ref<Object> Skill_2_Hitdian;  // its muzzle,
  Ref<Object> charge;           // which glows for a second before the shell
  DefenceWall wall;

  bool Speed_RD = false;  // it walks backwards

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void alive() override;
  void chase(Object& target) override;
  void rest() override;

 private:
  void workMortar();

  float Skill_2_cd = 0;  // toward the next charge, or of this one
};
