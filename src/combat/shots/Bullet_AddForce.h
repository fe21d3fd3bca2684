#pragma once
#include "engine/engine.h"

// Launches an object that has no flight of its own, and leaves the rest to its drag.
class Bullet_AddForce : public Component {
 public:
  float Speed = 0;
  int LayerID = 0;  // 0 stands for that of small units

  // Moves the object to a layer, with those of its children that have none.
  void SetLayer(int ID);

  void fields(Fields& f) override;
  void started() override;
};
