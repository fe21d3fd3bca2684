#pragma once
#include "engine/engine.h"

// A spark that flies off where a beam ends, and curves back into the beam's direction.
class Effect_LaserHit : public Component {
 public:
  int BodySize = 0;  // the beam's weight: heavy sparks are thick and turn slowly

  void fields(Fields& f) override;
  void started() override;
  void step() override;

 private:
  float Rot_z = 0;  // the beam's heading
  float RotSpeed = 0;
  float FlySpeed = 0;
};
