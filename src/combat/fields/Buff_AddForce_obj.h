#pragma once
#include "engine/engine.h"

// Sends every loose body that enters it off in its own direction, the heavy ones more slowly.
class Buff_AddForce_obj : public Component {
 public:
  float Value = 15;  // speed of a weightless body

  void fields(Fields& f) override;
  void contactBegin(const Contact& contact) override;
};
