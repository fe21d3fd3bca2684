#pragma once

#include "engine/engine.h"

// A town dog.
class Apc_Dog : public Component {
 public:
  static inline Vec2 ApcCallCome_v3;  // where all of them are called to; the origin and the null place: nowhere
};
