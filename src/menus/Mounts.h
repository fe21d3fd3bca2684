#pragma once
// What can go where on the own tank's three weapon mounts. Weapons are instances (items/TankParts.h).

#include <array>
#include <string>

#include "engine/engine.h"
#include "vehicles/Player_Weapon_SetPos.h"

namespace mounts {

// The ways in which one weapon can be fitted to one mount.
struct Layouts {
  enum State { kAbsent, kFree, kTaken };  // taken: by another mount of the same kind
  std::array<State, Player_Weapon_SetPos::kLayouts + 1> CanSet{};

  bool isFree(int layout) const { return layout > 0 && layout < std::ssize(CanSet) && CanSet[layout] == kFree; }
  int freeOrFirst(int wanted) const;  // that one, else the first that is free, else 0
};

bool mayChange();  // not in a fight, and then it says so
bool takes(int mount, const std::string& weapon);
Layouts layoutsFor(const std::string& weapon, int mount);

// Shows on a button with the children Icon and Kind what the mount is made for and what it carries.
void describe(Object& button, int mount);

// Gives a button one of the pictures "<stem>_on", "_off" and "_over", and lets it be pressed only when it is open.
enum class Choice { Barred, Open, Chosen };
void offer(Object& button, Choice choice, const std::string& stem, const char* suffix = "");

}  // namespace mounts
