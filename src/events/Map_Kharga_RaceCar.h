#pragma once

#include "engine/engine.h"

// The street race of Kharga. None is held yet.
class Map_Kharga_RaceCar : public Component {
 public:
  static inline bool RaceCar_Ready = false;  // asks for a race
  static inline bool RaceCar_Start = false;
  static inline bool RaceCar_Over = false;
};
