#pragma once
#include "engine/engine.h"

// The spot where a flying machine's ray meets the ground: it creeps after that machine's target and leaves craters.
class Bullet_SkyTrack : public Component {
 public:
  bool On = true;       // it moves
  Ref<Object> UFO;      // the machine
  Ref<Object> Tag_obj;  // its target
  float Speed = 3;
  float hit_cd = 0;       // s since the last crater
  bool IsVolley = false;  // it wanders about the target
  bool IsFocus = false;   // less and less
  float Focus_value = 1;
  Ref<Object> dankeng;  // the crater
  Ref<Object> add_obj;  // left with each

  void fields(Fields& f) override;
  void enabled() override;
  void started() override;
  void step() override;

 private:
  int csys_temp = 0;  // how far it wanders, in hundredths of a unit
  float csys_temp_timer = 0;

  Vec2 wander();
  void leaveCrater();
};
