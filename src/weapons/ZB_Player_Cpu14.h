#pragma once

#include <vector>

#include "engine/engine.h"

// The storm cloud of the control system Cpu14. It drifts after the tank's target and strikes it with lightning.
class ZB_Player_Cpu14 : public Component {
 public:
  Ref<Object> User_obj;  // the tank

  void fields(Fields& f) override;
  void started() override;
  void step() override;
  void lateFrame() override;

 private:
  std::vector<Ref<Object>> ThunderEffect_obj;  // its bolts
  std::vector<float> Hit_cd;                   // a timer for each
  Ref<Object> Hit_obj;                         // template of a strike
  Ref<Object> NowScene_obj;

  void thunder(const Object& target);
  void driftTo(Vec2 place, float distance, float speed);
};
