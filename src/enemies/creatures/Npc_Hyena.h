#pragma once

#include "enemies/creatures/Creature.h"

// It lunges from afar, swings round the front of a target that faces it, and jumps away when it is hit or has bitten.
class Npc_Hyena : public Creature {
 protected:
  void wasHit() override;
  void alive() override;
  void chase(Object& target) override;
  void bite() override;

 private:
  void jumpBack() { leap(object().up() * -3); }

  bool Jump_on = false;  // it has just lunged
  float Jump_timer = 0;
};
