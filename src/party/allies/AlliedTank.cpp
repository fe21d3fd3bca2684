#include "party/allies/AlliedTank.h"

#include "hud/UI_fire.h"

COMPONENT(AlliedTank);

void AlliedTank::Circling::fields(Fields& f) {
  f.required("R1", R1);
  f.required("R2", R2);
}

void AlliedTank::fields(Fields& f) {
  Fighter::fields(f);
  f("turret", turret);
  f("guns", guns);
  f("attacksWithin", attacksWithin);
  f("circling", circling);
  f("lastWords", lastWords);
}

void AlliedTank::validate(Problems& problems) {
  Fighter::validate(problems);
  for (const Gun& gun : guns) gun.validate(problems, "a gun");
}

bool AlliedTank::isEngaged() const { return Tag_obj && toTag_V3 <= attacksWithin.value_or(float(See_Num)); }

void AlliedTank::showHelpless() {
  Fighter::showHelpless();
  ceaseFire();
}

void AlliedTank::chase(Object&) {
  steer();
  drive(turnRate);
  turret.aim(*this);
  workGuns();
}

void AlliedTank::steer() {
  if (!circling) {
    if (strafe()) Firing = true;
    if (reversal.Speed_RD) Firing = false;
    return;
  }
  Firing = true;
  const float angle = toTag_V3 <= circling->R2 ? 180 : toTag_V3 <= circling->R1 ? 60 : 0;
  Rot_z = headingTo(Tag_V3) + (reversal.Speed_RD ? swerve() : aside(angle));
}

void AlliedTank::workGuns() {
  for (Gun& gun : guns) work(gun, Firing);
}

void AlliedTank::rest() {
  ceaseFire();
  follow();
  restTurret();
}

void AlliedTank::die() {
  call(lastWords, 1);
  Fighter::die();
}

void AlliedTank::call(const std::string& words, int level) const {
  UI_fire::Tip(UI_fire::Color_White, words, object().place(), level);
}

void AlliedTank::ceaseFire() {
  for (Gun& gun : guns) gun.cease();
}
