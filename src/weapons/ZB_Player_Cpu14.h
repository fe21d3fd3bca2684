#pragma once

#include "combat/shots/Lightning.h"

// The storm cloud of the control system Cpu14. It drifts after the tank's target and strikes it with lightning.
class ZB_Player_Cpu14 : public Lightning {
 public:
  void started() override;
  void step() override;
  void lateFrame() override;
  void disabled() override { destroy(object()); }  // put away, it would miss a change of area

 private:
  Ref<Object> NowScene_obj;

  void strike(const Object& target);
  void driftTo(Vec2 place, float distance, float speed);
};
