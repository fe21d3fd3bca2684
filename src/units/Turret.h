#pragma once

#include "engine/engine.h"

class Fighter;

// A part that turns on its own: a turret, a gun on a dog's back, a soldier's shoulders. It stands still while it is
// jammed. A unit without the part may call everything all the same.
struct Turret {
  Ref<Object> Paotai_rot;
  float rate = 300;     // degrees a second
  float restRate = 60;  // back to straight ahead
  float swing = 180;    // degrees to either side
  bool neverJams = false;

  void fields(Fields& f);

  // A step each.
  void aim(const Fighter& unit) const;  // toward its target
  void rest(const Fighter& unit) const;
  void turn(const Fighter& unit, float Paotai_rot_z, float degreesASecond) const;
};
