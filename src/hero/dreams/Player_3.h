#pragma once

#include "hero/dreams/Dreamer.h"

// The brother in the burning suburb. He has no weapon: he runs while his breath lasts, and nobody minds him until he is
// hurt or called after.
class Player_3 : public Dreamer {
 public:
  static inline bool IsRun = false;  // the run button is held

  void started() override;

 private:
  void act() override;
  void lookOut() override;
  void upkeep() override;
  float pace(bool isFree) const override { return !Run_on ? 0.8f : isFree ? 1.2f : 1; }
  float paceWithLoad() const override { return 0.6f; }
  std::string movingPose() const override { return Run_on && !Dir_BackUp ? "Run" : "Move"; }

  bool Run_on = false;
  float timer = 0;  // toward the next breath
};
