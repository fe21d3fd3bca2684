#pragma once
#include <map>
#include <string>

#include "engine/engine.h"

// How many arrows of each kind stick in this object.
class Buff_TagValue : public Component {
 public:
  std::map<std::string, int> TagValue;
  bool spent = false;  // a full set has gone off: in a moment all counts start again

  void frame() override;

 private:
  float timer = 0;
};
