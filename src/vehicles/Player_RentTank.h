#pragma once

#include "vehicles/FittedVehicle.h"

// A vehicle of the rental service. No town rents one out yet.
class Player_RentTank : public FittedVehicle {
 public:
  static inline bool ReTurn = false;  // asks for its stats to be rebuilt

  float UseExp_timer = 0;  // seconds driven
};
