#pragma once

#include "engine/engine.h"

namespace engine::ui {
class CameraView;
class Tween;
}  // namespace engine::ui

// The small map in the HUD: what the map camera sees, markers included. Areas without a map hide it.
class MiniMap : public Component {
 public:
  Ref<Object> window;
  Ref<ui::CameraView> view;
  Ref<ui::Tween> neighbour;  // plays back, into the corner, while there is no map

  void fields(Fields& f) override;
  void lateFrame() override;
};
