#pragma once

#include <vector>

#include "engine/draw/draw.h"
#include "engine/engine.h"

// The wall that the control system Cpu7 raises round the tank. Every shot that it stops wears it down by that shot's
// strength; when it has fallen it is back after half a minute.
class ZB_Player_Cpu7 : public Component {
 public:
  static inline int Hp = 0;
  Ref<Object> User_obj;
  int HpMax = 0;
  bool ReTurn_on = false;  // it has fallen

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  Ref<Object> AT_all;  // all that is seen of it
  Ref<Animator> AT_all_an;
  std::vector<Ref<Animator>> Other_an;
  std::vector<Ref<Object>> Other_AThood_obj;  // its segments
  float ReTurn_timer = 0, HpUptimer = 0;

  void raise();
  void payForBlows();
};
