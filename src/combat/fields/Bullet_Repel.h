#pragma once
#include "combat/fields/ForceField.h"

// A shock wave: it throws each unit away from its centre once, the farther ones harder.
class Bullet_Repel : public ForceField {
 public:
  void started() override;
  void contactBegin(const Contact& contact) override;
};
