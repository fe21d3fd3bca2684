#pragma once

#include "engine/engine.h"

// Where something so high above the ground appears: the view looks straight down on its middle.
Vec2 seenAt(Vec2 place, float height);

// Part of a tall thing: it leans away from the middle of the view, and lets whoever stands below it be seen.
class Storey : public Component {
 public:
  float height = 1;
  float risen = 1;     // how much of that is above the ground
  Ref<Collider> roof;  // the ground that the whole thing hides; none: it stays as it is

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  Vec2 home;
  float shadow = 0;
  float opacity = 1;
};
