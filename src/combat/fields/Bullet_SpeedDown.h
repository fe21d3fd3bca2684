#pragma once
#include "combat/hit/MetList.h"
#include "engine/engine.h"

// A field in which shells stop dead and hang in the air. Missiles have engines of their own and fly on.
class Bullet_SpeedDown : public Component {
 public:
  void contactStay(const Contact& contact) override;

 private:
  MetList TagObj;  // each is stopped only once
};
