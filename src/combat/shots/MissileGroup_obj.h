#pragma once
#include "engine/engine.h"

// An endless hail of small missiles from around a point.
class MissileGroup_obj : public Component {
 public:
  Ref<Object> Bullet_obj;    // template of one
  Ref<Object> Start_v3_obj;  // the point
  float cd = 0;

  void fields(Fields& f) override;
  void frame() override;
};
