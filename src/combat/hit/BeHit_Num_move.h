#pragma once
#include "engine/engine.h"

// Lets a floating number rise and fade within a second.
class BeHit_Num_move : public Component {
 public:
  int Num = 0;  // 0: a quick hop, half of the time drifting left; 1: a slow rise

  void fields(Fields& f) override;
  void started() override;
  void step() override;

 private:
  float Y_max = 0;
  float timer = 0;
  int leftORright = 0;
};
