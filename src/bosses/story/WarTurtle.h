#pragma once

#include "bosses/story/StoryBoss.h"

// A turtle that has armed itself. It plods only at what lies straight ahead, backs off from whoever has come too close,
// and hardly feels anything while it is shut in.
class WarTurtle : public StoryBoss {
 protected:
  static constexpr float kCone = 30;

  void refreshSpeed() override;

  void plod();  // a step toward Rot_z
  void shutIn(bool isShut, float mass);

 private:
  bool Speed_RD = false;  // it backs away
  float RD_timer = 0;
};
