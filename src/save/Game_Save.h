#pragma once

#include "engine/engine.h"

// Exports and imports the save. Neither is offered yet, so nothing is ever being read.
class Game_Save : public Component {
 public:
  static inline bool SetSave = false;    // request: export now
  static inline bool IsReading = false;  // an import is under way
};
