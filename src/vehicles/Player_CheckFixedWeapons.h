#pragma once

#include "engine/engine.h"

// On a blade or a bit of a mounted weapon: one blow in a hundred costs that weapon a point of durability.
class Player_CheckFixedWeapons : public Component {
 public:
  Ref<Object> WeaponUse_obj;  // the weapon; without one, whoever shows the blade writes its slot
  int WeaponPosID = 0;

  void fields(Fields& f) override { f("WeaponUse_obj", WeaponUse_obj); }
  void started() override;
  void lateFrame() override;
};
