#pragma once

#include <string>

#include "engine/engine.h"

// Lights the button on its object while a key is held.
class Button_SetKey : public Component {
 public:
  std::string _KeyCode;  // the key's name

  void fields(Fields& f) override { f("_KeyCode", _KeyCode); }
  void frame() override;
};
