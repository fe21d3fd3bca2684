#pragma once

#include "engine/engine.h"

// What the story changes in Lado: the tank rental opens for whoever was towed home often enough,
// and the mountain gives way once the digging crew is through.
class Map_Lado : public Component {
 public:
  Ref<Object> Lado_inRoom_RentTank_on_obj, Lado_inRoom_RentTank_off_obj;
  Ref<Object> Lado_MountainRange_obj;

  void fields(Fields& f) override;
  void started() override;
};
