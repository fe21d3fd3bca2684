#pragma once
#include "engine/engine.h"

// A shock wave of separate blasts: one at the centre, then ever wider rings of eight.
class Bullet_Dispersal : public Component {
 public:
  Ref<Object> Dispersal_obj;  // template of one blast
  Ref<Object> Csys_obj;       // a child that is moved to each of their places
  float cd = 0;               // s between rings
  float DestroyTimer = 0;     // s of life
  int Value = 0;
  float Csys_distance = 0;  // from one ring to the next

  void Input(float period, float life, int value, float ringDistance);

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  float timer = 0;
  float Csys_temp = 0;  // radius of the last ring

  void spawnAt(Vec2 localPlace);
};
