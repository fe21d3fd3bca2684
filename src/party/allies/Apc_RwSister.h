#pragma once

#include "engine/engine.h"

// The sister whom the dreamer leads out of danger.
class Apc_RwSister : public Component {
 public:
  static inline float ToPlayer = 0;  // how far she is from him
};
