#pragma once

#include "enemies/creatures/Creature.h"
#include "units/Turret.h"

// The dog with a gun on its back that bars the way off the old battlefield. It never stands still, and its death
// opens the story.
class Npc_WarDog : public Creature {
 public:
  Turret turret;
  Gun gun;
  Ref<Animator> Behit_top;  // of the gun's mount

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void chase(Object& target) override;
  void rest() override;
  void runOn() override;
  void showHelpless() override;
  void die() override;

 private:
  bool NpcSay_on = false;  // it has been introduced
};
