#pragma once

#include <string>

#include "engine/engine.h"

// The panel in a lift cabin: the ride on the main object, and one of these on each button.
class UI_Scene_Lift : public Component {
 public:
  static inline int Lift_FNum = 1;         // the floor the cabin is at, or on its way to
  static inline int Lift_FNum_before = 1;  // the floor the ride started from
  static inline bool Running = false;

  enum Role { kRide = 0, kExit = 100 };  // 1 to 6: the button of that floor
  int Num = kRide;

  // Puts the cabin at a floor without a ride.
  static void Set_F_Num(int Num);
  static bool isCabin(const std::string& area);

  void fields(Fields& f) override { f("Num", Num); }
  void started() override;
  void step() override;
  void pressed() override;

 private:
  float Running_timer = 0;
};
