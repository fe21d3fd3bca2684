#pragma once

#include "engine/draw/animator.h"
#include "engine/engine.h"

// A lift cabin, which is an area of its own. It opens the panel with the floors, and shows the ride.
class Map_NewGrey_Lift : public Component {
 public:
  bool CanUser = true;                   // it has power
  Ref<Object> LimitOfVision_obj;         // the dark in which it lies without
  Ref<Animator> lightbian1, lightbian2;  // the lights of the shaft that run past it

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;
  void destroyed() override;
};
