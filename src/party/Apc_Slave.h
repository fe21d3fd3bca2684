#pragma once

#include "engine/engine.h"

// A follower won in the colosseum. None can be won yet.
class Apc_Slave : public Component {
 public:
  bool InTank_on = false;  // rides in the player's vehicle
};
