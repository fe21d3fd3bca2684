#pragma once
// What the working things of an area ask of those who touch them, and of their own files.

#include <initializer_list>

#include "combat/aim/Sides.h"
#include "engine/draw/animator.h"
#include "engine/engine.h"

inline bool isPlayer(const Contact& contact) { return contact.object.tag() == Tag::Player; }

inline void requireTrigger(Problems& problems, const Object& object) {
  bool found = false;
  for (const Component* component : object.components())
    if (const auto* collider = dynamic_cast<const Collider*>(component)) found |= collider->trigger();
  problems.require(found, "needs a collider that is a trigger");
}

inline void showIfSet(const Ref<Object>& part, bool shown) {
  if (part) part->activate(shown);
}

// Does a ship of the player's lie in this area, or is it at home here?
bool harboursShip();
