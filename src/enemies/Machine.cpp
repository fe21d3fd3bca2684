#include "enemies/Machine.h"

#include "combat/Hit_Obj.h"

namespace {

constexpr float kStuckSeconds = 3, kReverseSeconds = 1;
constexpr float kHomewardSwerve = 30;
constexpr float kWarningSeconds = 1;

bool isObstacle(const Object& other) { return other.tag() == Tag::Scene || isUnitTag(other.tag()); }

}  // namespace

COMPONENT(Machine);

void Machine::fields(Fields& f) {
  Enemy::fields(f);
  f("reverseSpeed", reverseSpeed);
  f("reverseSwerve", reverseSwerve);
  f("homeTurnRate", homeTurnRate);
  f("turretRate", turretRate);
  f("turretRestRate", turretRestRate);
  f("interval", interval);
  f("alignment", alignment);
  f("shot", shot);
  f("Paotai_rot", Paotai_rot);
  f("Hitdian", Hitdian);
  f("aimLine", aimLine);
  f("fire_an", fire_an);
}

void Machine::validate(Problems& problems) {
  Enemy::validate(problems);
  if (!Hitdian) return;
  problems.require(shot.Bullet && shot.Bullet->find<Hit_Obj>(), "its shot needs a Bullet with a Hit_Obj");
  requireStates(problems, fire_an, {"fire"});
}

void Machine::showHelpless() {
  play("Wait");
  warn(false);
}

void Machine::alive() {
  expire(Speed_RD, RD_timer, kReverseSeconds);
  if (!RD_on || !hasPassed(RD_on_timer, kStuckSeconds)) return;
  RD_on = false;
  RD_on_timer = float(randomInt(0, 2));  // two that block each other do not give way in step
  Speed_RD = true;
}

void Machine::bumped(Object& other) {
  if (isObstacle(other)) Rot_temp = 1 - Rot_temp;
}

void Machine::touching(Object& other) {
  if (!RD_on && isObstacle(other)) RD_on = hasPassed(RD_on_timer, kStuckSeconds);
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

void Machine::drive(float rate) {
  if (stats().Debuff_Engine_on) return play("Wait");
  play("Run");
  turn(rate);
  advance(Speed);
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
  Rot_z = headingTo(Start_v3) + (Speed_RD ? aside(kHomewardSwerve) : 0);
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
  Enemy::die();
}
