#pragma once

#include "enemies/Creature.h"

// The dog with a gun on its back that bars the way off the old battlefield. It never stands still, and its death
// opens the story.
class Npc_WarDog : public Creature {
 public:
  Shot shot;
  Ref<Object> Paotai_rot;  // the turret
  Ref<Object> muzzle;
  Ref<Object> aimLine;  // shown shortly before the target is within reach of the gun
  Ref<Animator> fire_an;

  void fields(Fields& f) override;

 protected:
  void chase(Object& target) override;
  void rest() override;
  void runOn() override;
  void die() override;

 private:
  float Hit_cd = 0;
  bool NpcSay_on = false;  // it has been introduced
};
