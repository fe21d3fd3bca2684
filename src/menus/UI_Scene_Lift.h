#pragma once

#include "engine/engine.h"

// The panel in a lift cabin.
class UI_Scene_Lift : public Component {
 public:
  static inline int Lift_FNum = 1;         // the floor the cabin is at
  static inline int Lift_FNum_before = 1;  // the floor the ride started from

  // Puts the cabin at a floor without a ride.
  static void Set_F_Num(int Num) {
    Lift_FNum = Lift_FNum_before = Num;
    plain().setInt("Scene_Lift_FNum", Num);
  }
};
