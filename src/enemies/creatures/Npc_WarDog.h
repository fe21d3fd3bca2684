#pragma once

#include "enemies/creatures/Creature.h"

// The dog with a gun on its back that bars the way off the old battlefield. It never stands still, and its death
// opens the story.
class Npc_WarDog : public Creature {
 public:
  Shot shot;
  Ref<Object> Paotai_rot;   // the turret
  Ref<Object> Hitdian_hit;  // where it bites; its Hitdian is the muzzle
  Ref<Object> aimLine;      // shown shortly before the target is within reach of the gun
  Ref<Animator> fire_an;
  Ref<Animator> Behit_top;  // of the gun's mount

  void fields(Fields& f) override;

 protected:
  void chase(Object& target) override;
  void rest() override;
  void runOn() override;
  const Object& mouth() const override { return *Hitdian_hit; }
  void showHelpless() override;
  void die() override;

 private:
  float Hit_cd = 0;
  bool NpcSay_on = false;  // it has been introduced
};
