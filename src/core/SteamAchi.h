#pragma once

#include <string>

#include "engine/engine.h"

// Where a store's achievements would be reported: a boss's kill name, a race won. No store listens.
class SteamAchi : public Component {
 public:
  static void Achievements(const std::string& /*Name*/) {}
};

// Where the connection to a store would be kept.
class SteamManager : public Component {};

// Marks the feet of a walking figure; its animator moves them.
class FootWalking_Set : public Component {};
