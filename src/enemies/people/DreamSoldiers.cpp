#include "enemies/people/Gunman.h"

// Soldiers without a face. They notice nobody who keeps five steps away, but forget nobody whom they have noticed.

class Npc_DreamSoldiers_1 : public Gunman {};  // with a rifle
COMPONENT(Npc_DreamSoldiers_1);

// With a mortar, and on the move again after every shot.
class Npc_DreamSoldiers_2 : public Gunman {
  void fire() override {
    Gunman::fire();
    footwork.Move = true;
  }
};
COMPONENT(Npc_DreamSoldiers_2);
