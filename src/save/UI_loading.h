#pragma once

#include <string>

#include "engine/engine.h"

// The loading screen of a scene: when asked, it counts to 100 under a tip and then lets the next scene in.
class UI_loading : public Component {
 public:
  static inline bool on = false;  // request: start loading now
};
