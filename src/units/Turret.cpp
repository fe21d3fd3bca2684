/*
 * Turns a separate part of a unit by one frame's worth; aim() and rest() pick the angle, and
 * turn() alone checks for jamming.
 */
#include "units/Turret.h"

#include "units/Fighter.h"

void Turret::fields(Fields& f) {
  f("Paotai_rot", Paotai_rot);
  f("rate", rate);
  f("restRate", restRate);
  f("swing", swing);
  f("neverJams", neverJams);
}

void Turret::aim(const Fighter& unit) const {
  if (!Paotai_rot) return;
  const float ahead = unit.object().angle();
  const float aside = angleBetween(ahead, heading(unit.object().place(), unit.Tag_V3, Paotai_rot->angle()));
  // With a swing of 45, a target 70 degrees aside leaves the part at 45, measured from the unit's
  // front.
  turn(unit, ahead + clamp(aside, -swing, swing), rate);
}

void Turret::rest(const Fighter& unit) const { turn(unit, unit.object().angle(), restRate); }

void Turret::turn(const Fighter& unit, float Paotai_rot_z, float degreesASecond) const {
  if (!Paotai_rot || (unit.stats().Debuff_Auto_on && !neverJams)) return;
  Paotai_rot->angle(turnToward(Paotai_rot->angle(), Paotai_rot_z, degreesASecond * frameTime()));
}
