#pragma once

#include "engine/engine.h"

// Can be picked up by the hunter.
class Scene_Catch_obj : public Component {
 public:
  bool Delete_on = false;  // request: let go and remove itself
};
