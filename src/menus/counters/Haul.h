#pragma once

#include "engine/engine.h"

// The guild's truck pulls a parked vehicle in, during which nobody can board it: five seconds to the north, and on if
// the player's other vehicle is in the way.
class Haul {
 public:
  using StorePlace = void (*)(Vec2);

  void begin(Object& vehicle, StorePlace storePlace);
  void pull();  // in every frame
  void unhook();

 private:
  Ref<Object> cargo;
  Ref<Object> Npc_obj;  // the truck
  StorePlace store = nullptr;
  float timer = 0;
};
