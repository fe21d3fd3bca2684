#include "units/AirFallResist.h"

#include "units/Fighter.h"

bool isOverDrop(const RoleAttributes& unit) {
  return unit.IsInAirFall && !unit.IsInLand && !unit.IsInHuman && !unit.IsInWater;
}

bool AirFallResist::jumps(Fighter& unit, float toward) {
  if (AirFallResist_cd > 0) {
    AirFallResist_cd -= frameTime();
    return false;
  }
  if (!isOverDrop(unit.stats())) return false;
  AirFallResist_cd = cooldown_;
  unit.object().angle(toward);
  unit.object().get<Body>().velocity += unit.object().up() * 4;
  unit.stats().Canying_on = true;
  unit.shout("啊！");
  return true;
}
