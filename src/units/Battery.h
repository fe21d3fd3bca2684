#pragma once

#include <algorithm>
#include <vector>

#include "combat/aim/Gun.h"
#include "core/Pacing.h"

// A gun whose muzzles each keep a clock of their own. `Hitdian` lists them in the order in which they come due.
class Battery : public Gun {
 public:
  std::vector<float> clocks;  // a file gives each its start

  Battery() { volley = Volley::InTurn; }

  void fields(Fields& f) {
    Gun::fields(f);
    f("clocks", clocks);
  }
  void validate(Problems& problems, const std::string& name) const {
    Gun::validate(problems, name);
    problems.require(!clocks.empty() && clocks.size() == Hitdian.size(), name + " needs a clock for each muzzle");
  }

  // A step of fire; `haste` divides the interval.
  void work(const Shooter& shooter, float haste = 1) {
    for (float& clock : clocks)
      if (hasPassed(clock, interval / haste)) fire(shooter);
  }
  float secondsToNext() const { return interval - std::ranges::max(clocks); }
};
