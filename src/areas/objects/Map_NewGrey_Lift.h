#pragma once

#include "engine/engine.h"

// A lift cabin.
class Map_NewGrey_Lift : public Component {
 public:
  bool CanUser = true;
};
