#include "units/ArmedTank.h"

void ArmedTank::fields(Fields& f) {
  Fighter::fields(f);
  f("turret", turret);
  f("guns", guns);
}

bool ArmedTank::isEngaged() const { return Tag_obj && (Fighter::isEngaged() || stats().IsKeepFight); }

void ArmedTank::chase(Object&) {
  steer();
  drive(turnRate);
  turret.aim(*this);
  workGuns();
}

void ArmedTank::steer() {
  if (strafe()) Firing = true;
  if (reversal.Speed_RD) Firing = false;
}

void ArmedTank::workGuns() {
  for (Gun& gun : guns) {
    work(gun, Firing);
    gun.warn(Firing && gun.isNearlyLoaded());
  }
}

void ArmedTank::rest() {
  follow();
  restTurret();
}

void ArmedTank::holdFire() {
  for (Gun& gun : guns) gun.cease();
}
