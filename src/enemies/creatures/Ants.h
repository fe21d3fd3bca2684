#pragma once

#include "enemies/creatures/Creature.h"

// The giant ant and the iron-eater: creatures and nothing more.
class Npc_ant_1 : public Creature {};
class Npc_ant_2 : public Creature {};

// The golden ant is slow on the uptake: it feels a change of its speed only when it next looks round.
class Npc_ant_3 : public Creature {
 protected:
  void everySecond() override {
    Creature::everySecond();
    Creature::refreshSpeed();
  }
  void refreshSpeed() override {}
};
