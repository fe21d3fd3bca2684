#include "enemies/machines/Machine.h"

#include "combat/Hit_Obj.h"

namespace {
constexpr float kWarningSeconds = 1;
}

COMPONENT(Machine);

void Machine::fields(Fields& f) {
  HeavyEnemy::fields(f);
  f("reverseSwerve", reverseSwerve);
  f("turretRate", turretRate);
  f("turretRestRate", turretRestRate);
  f("interval", interval);
  f("alignment", alignment);
  f("shot", shot);
  f("Paotai_rot", Paotai_rot);
  f("Hitdian", Hitdian);
  f("aimLine", aimLine);
  f("fire1_an", fire1_an);
}

void Machine::validate(Problems& problems) {
  HeavyEnemy::validate(problems);
  if (!Hitdian) return;
  problems.require(shot.Bullet && shot.Bullet->find<Hit_Obj>(), "its shot needs a Bullet with a Hit_Obj");
  requireStates(problems, fire1_an, {"fire"});
}

void Machine::showHelpless() {
  play("Wait");
  warn(false);
}

void Machine::chase(Object&) {
  steer();
  drive(turnRate);
  if (Paotai_rot) aim(*Paotai_rot, turretRate);
  workGun();
}

void Machine::steer() {
  Rot_z = headingTo(Tag_V3);
  if (Speed_RD) {
    Firing = false;
    Rot_z += aside(reverseSwerve);
  } else if (const int angle = strafeAngle()) {
    Firing = true;
    Rot_z += aside(float(angle));
  }
}

void Machine::workGun() {
  Hit_cd += frameTime();
  warn(Firing && Hit_cd >= interval - kWarningSeconds);
  if (Hit_cd < interval || !Firing) return;
  if (alignment < 180 && !pointsAtTarget(Paotai_rot ? *Paotai_rot : object(), alignment)) return;
  fire();
  Hit_cd = 0;
  Firing = false;
}

void Machine::rest() {
  warn(false);
  if (isHome()) return play("Wait");
  Rot_z = headingHome();
  drive(homeTurnRate);
  restTurret();
}

void Machine::restTurret() {
  if (!Paotai_rot || stats().Debuff_Auto_on) return;
  Paotai_rot->localAngle(turnToward(Paotai_rot->localAngle(), 0, turretRestRate * frameTime()));
}

void Machine::warn(bool shotIsNear) {
  if (aimLine) aimLine->activate(shotIsNear);
}

void Machine::die() {
  warn(false);
  HeavyEnemy::die();
}
