#pragma once
#include "combat/fields/ForceField.h"

// A whirl that draws units towards its centre, weakly at its rim.
class Bullet_Gravity : public ForceField {
 public:
  float ToTagMax = 5;  // its radius; a round collider sets it

  Bullet_Gravity() { Speed = 1; }

  void fields(Fields& f) override;
  void started() override;
  void contactStay(const Contact& contact) override;
};
