#include "units/Footwork.h"

#include <algorithm>

#include "core/Pacing.h"

namespace {
constexpr float kSideSeconds = 5, kMoveSeconds = 2, kWarningSeconds = 0.6f;
}

void Footwork::fields(Fields& f) {
  f("bands", bands);
  f("angles", angles);
  f("movesEvery", movesEvery);
  f("backSpeed", backSpeed);
}

void Footwork::validate(Problems& problems) const {
  problems.require(bands.empty() || bands.size() == angles.size(), "footwork needs an angle for each band");
  problems.require(std::ranges::is_sorted(bands, std::greater()), "footwork lists its bands from the outermost in");
}

void Footwork::begin() {
  Firing = Move = RD_on = false;
  Move_timer = float(randomInt(0, 200)) / 100;
  Move_timer2 = float(randomInt(0, 200)) / 100;
}

void Footwork::pass(int& Rot_temp) {
  if (hasPassed(Rot_timer, kSideSeconds)) Rot_temp = 1 - Rot_temp;
  if (Firing && hasPassed(Move_timer2, movesEvery)) Move = true;
  expire(Move, Move_timer, kMoveSeconds);
}

float Footwork::keepDistance(float toTarget, int sight) {
  const auto limit = [&](std::size_t ring) { return bands.empty() ? sight / int(ring + 1) : bands[ring]; };
  std::size_t rings = 0;  // that hold the target
  while (rings < angles.size() && toTarget <= float(limit(rings))) ++rings;

  if (rings == 0) {
    Firing = RD_on = false;
    Move = true;
    return 0;
  }
  if (Move) {
    if (rings > 1) RD_on = true;
  } else {
    Firing = true;
    if (rings <= 2) RD_on = false;
  }
  return angles[rings - 1];
}

bool Footwork::isAboutToShoot() const { return Move && Move_timer >= kMoveSeconds - kWarningSeconds; }
