#pragma once

#include <map>
#include <string>

#include "engine/engine.h"

// A row of data/tables/medicines.yaml: something that a person swallows.
struct Medicine {
  float heal = 0;  // share of the full health; such an item is refused to the healthy
  int stamina = 0;
  float stupor = 0;      // s of sleep that it brings one time in two
  bool awakens = false;  // nothing pushes him for a while; it has a cooldown of its own

  float seconds = 0;  // how long these last:
  int attack = 0, defence = 0;
  float defenceRate = 0, speedRate = 0;

  void fields(Fields& f) {
    f("heal", heal);
    f("stamina", stamina);
    f("stupor", stupor);
    f("awakens", awakens);
    f("seconds", seconds);
    f("attack", attack);
    f("defence", defence);
    f("defenceRate", defenceRate);
    f("speedRate", speedRate);
  }

  // By item id.
  static const std::map<std::string, Medicine>& all() {
    static const auto table = readTable<std::map<std::string, Medicine>>("tables/medicines");
    return table;
  }
};
