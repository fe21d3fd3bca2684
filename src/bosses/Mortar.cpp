/*
 * Throws a shot at a marker set down on the chosen point, and has the marker vanish shortly after
 * the shot is due.
 */
#include "bosses/Mortar.h"

void Mortar::fields(Fields& f) {
  Gun::fields(f);
  f("mark", mark);
}

void Mortar::validate(Problems& problems, const std::string& name) const {
  Gun::validate(problems, name);
  problems.require(mark && Speed > 0 && !Hitdian.empty(), name + " needs a mark, a Speed and muzzles");
}

void Mortar::lob(Shooter gunner, std::size_t muzzle, Vec2 point) {
  Hit_cd = 0;
  // The caller must keep muzzle below Hitdian.size(); only fire_an, which may be shorter, is
  // checked.
  const Object& from = *Hitdian[muzzle];
  Object& aim = instantiate(*mark, point, 0);
  // At Speed 10 a point 20 away keeps its mark for 2.2 s.
  destroy(aim, distance(from.place(), point) / *Speed + 0.2f);
  gunner.target = aim;
  release(gunner, from);
  if (muzzle < fire_an.size() && fire_an[muzzle]) fire_an[muzzle]->play("fire");
}
