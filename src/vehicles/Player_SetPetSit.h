#pragma once

#include "engine/engine.h"

// The place on a ship or a rented vehicle where the dog sits while it is driven. All of them share one seated dog.
class Player_SetPetSit : public Component {
 public:
  Ref<Object> UserObj;  // the vehicle

  void fields(Fields& f) override { f("UserObj", UserObj); }
  void frame() override;
  void disabled() override;
};
