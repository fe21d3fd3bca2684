#pragma once

#include "engine/engine.h"

// The boxer of the arena.
class Npc_BoxingKangaroo : public Component {
 public:
  bool IsTask = false;  // it fights for a quest, and pays nothing
};
