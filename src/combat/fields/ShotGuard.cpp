#include "combat/fields/ShotGuard.h"

#include "combat/Effects.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/Pacing.h"

void ShotGuard::fields(Fields& f) {
  f("User_obj", User_obj);
  f("Reflex_BodySize", Reflex_BodySize);
  f("tip_an", tip_an);
  f("Say", Say);
}

void ShotGuard::flash() {
  tip_on = true;
  playState(tip_an, "AThood");
}

const Bullet_Laser* ShotGuard::beamToAnswer(const Contact& contact) const {
  const auto* beam = contact.object.find<Bullet_Laser>();
  return beam && !tip_on && !(User_obj && User_obj == beam->User_obj) ? beam : nullptr;
}

void ShotGuard::lateFrame() {
  if (tip_on && hasPassed(tip_cd, flashSeconds_)) tip_on = false;
}
