#pragma once
// What the mammoths have in common with their king and queen.
#include <string>
#include <vector>

#include "enemies/Enemy.h"

// Those who fight side by side: whoever of them is in a fight calls the others, time and again.
class Herd {
 public:
  std::vector<std::string> names;
  float reach = 0;  // of the call

  void fields(Fields& f);
  std::vector<Ref<Enemy>> near(const Object& caller) const;
  bool calls(const Object& caller);  // a step of a fight; yes when it has just called

 private:
  float Help_timer = 0;
};

// How a mammoth comes on: it walks at first, and then breaks into a run in which it turns badly.
struct Stampede {
  static constexpr float turnRate = 120;

  bool on = false;
  float timer = 0;

  void pass(float toTarget);  // a step toward it
  float pace(float toTarget) const { return !on ? 1.f : toTarget > 4 ? 3.f : 2.f; }
};
