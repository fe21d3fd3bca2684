#pragma once

// Things in an area that can be handled or broken, as far as the rest of the game recognises them. No area has any yet.

#include "engine/engine.h"

// Can be picked up by the hunter.
class Scene_Catch_obj : public Component {
 public:
  bool Delete_on = false;  // request: let go and remove itself
};

// A device with a panel.
class Scene_Device : public Component {};

// A switch.
class Scene_Use_obj : public Component {};

// Scenery that can be shot to pieces.
class Scene_CanHit_obj : public Component {};
