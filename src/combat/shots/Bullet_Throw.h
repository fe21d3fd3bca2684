#pragma once
#include <string>

#include "engine/engine.h"

// A thrown bomb. It sails over everything for half its time, bounces about for the rest, and explodes.
class Bullet_Throw : public Component {
 public:
  std::string Name;  // its Side and its damage, for the thrower's own use
  int Atk_Num = 0;
  float speed = 0;
  float Dead_timer = 0;  // s until it explodes
  float timer = 0;
  Ref<Object> Effect_baozha;
  Ref<Collider> Box_tab;  // turns from trigger to solid at half time, or the reverse
  bool Hit_on = false;

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  bool Box_tab_on = false;
};
