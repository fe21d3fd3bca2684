#pragma once

#include <string>

#include "engine/engine.h"

// Where a store's achievements would be reported: a boss's kill name, a race won. No store listens.
class SteamAchi : public Component {
 public:
  static void Achievements(const std::string& /*Name*/) {}
};

// These two have no behaviour; templates may carry them.
class SteamManager : public Component {};
class FootWalking_Set : public Component {};
