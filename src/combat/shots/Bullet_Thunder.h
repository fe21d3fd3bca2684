#pragma once
#include "engine/draw/line.h"
#include "engine/engine.h"

// A jagged bolt from the caster to the place where it strikes.
class Bullet_Thunder : public Component {
 public:
  Ref<Object> Hit_obj;   // the strike; without one the bolt is hidden
  Ref<Object> TagPos;    // a child that glows at the far end
  Ref<Line> Effect_obj;  // the bolt
  bool IsFlow = false;   // it drains away towards the strike, and is gone
  int PointValue = 0;    // corners of the bolt
  float Distance = 0;

  void fields(Fields& f) override;
  void step() override;

 private:
  int PointMin = 0;  // the corners between which a draining bolt still shows
  int PointMax = 0;

  Vec2 along(int corner) const;
  void crackle();
  void drain();
};
