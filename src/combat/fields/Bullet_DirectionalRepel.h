#pragma once
#include "combat/fields/ForceField.h"

// A blow that knocks each unit along its own direction once and sets it spinning. Besides the usual sides it knows
// "PlayerOnly", which spares the player alone.
class Bullet_DirectionalRepel : public ForceField {
 public:
  float RotSpeed = 10;  // spin left to give, 0 to 10: every unit uses some up

  void fields(Fields& f) override;
  void contactBegin(const Contact& contact) override;

 private:
  void spin(const Grip& grip);
};
