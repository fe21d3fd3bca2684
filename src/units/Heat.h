#pragma once

#include "engine/engine.h"

// Guns that overheat: after so many seconds of fire they rest for five.
struct Heat {
  float overheatsAfter = 10;
  Ref<Object> steam;  // while they cool
  bool Hot_on = false;

  void fields(Fields& f);
  void pass();                       // every frame
  void gather(const Object& owner);  // a step of fire

 private:
  float Hot_timer = 0;  // s of fire, and then of cooling
};
