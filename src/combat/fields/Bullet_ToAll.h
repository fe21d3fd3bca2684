#pragma once
#include "engine/engine.h"

// A field that makes every shot crossing it hurt both sides.
class Bullet_ToAll : public Component {
 public:
  void contactStay(const Contact& contact) override;
};
