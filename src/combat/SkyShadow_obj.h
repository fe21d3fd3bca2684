#pragma once
#include "engine/draw/sprite.h"
#include "engine/engine.h"

// The faint shadow that a flying unit casts on the ground.
class SkyShadow_obj : public Component {
 public:
  Ref<Sprite> Tag_obj;  // the flyer's picture
  Ref<Object> Shadow_obj;
  float value = 0;  // how far above it the shadow lies; half as far indoors

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
};
