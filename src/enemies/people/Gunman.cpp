#include "enemies/people/Gunman.h"

namespace {
constexpr float kGrudgeSeconds = 999;
}

COMPONENT(Gunman);

void Gunman::fields(Fields& f) {
  Enemy::fields(f);
  f("footwork", footwork);
  f("turret", turret);
  f("gun", gun);
  f("BeHit_InOut", BeHit_InOut);
}

void Gunman::validate(Problems& problems) {
  Enemy::validate(problems);
  requireStates(problems, "Npc_an", Npc_an, {"Aim", "Hit"});
}

// One who comes angry stays so.
void Gunman::prepare() {
  footwork.begin();
  if (BeHit_InOut) BeHit_InOut_timer = -kGrudgeSeconds;
}

void Gunman::showHelpless() {
  Enemy::showHelpless();
  gun.cease();
}

void Gunman::refreshSpeed() { Speed = MoveSpeed_rate * (footwork.RD_on ? -footwork.backSpeed : Speed_temp); }

void Gunman::alive() {
  Enemy::alive();
  footwork.pass(Rot_temp);
}

void Gunman::chase(Object&) {
  steer();
  if (walks())
    drive(turnRate);
  else
    stand();
  turret.aim(*this);
  workGun();
}

void Gunman::steer() { Rot_z = headingTo(Tag_V3) + aside(footwork.keepDistance(toTag_V3, See_Num)); }

void Gunman::workGun() {
  gun.warn(footwork.isAboutToShoot() && toTag_V3 <= float(See_Num));
  if (footwork.walks()) return;
  gun.cool();
  if (canFire(gun)) fire();
}

void Gunman::fire() {
  gun.fire(shooter());
  Npc_an->restart("Hit");
}

// After a fight that he did not see the end of, he goes home in fits and starts, and keeps his gun up.
void Gunman::rest() {
  gun.cease();
  if (isHome())
    play(footwork.Firing || footwork.Move ? "Aim" : "Wait");
  else
    walkTo(Start_v3);
  turret.rest(*this);
}

void Gunman::walkTo(Vec2 place) {
  Rot_z = headingTo(place);
  footwork.RD_on = false;
  if (!walks()) return stand();
  drive(turnRate);
}

void Gunman::stand() {
  if (Npc_an->state() != "Hit") play("Aim");
}

void Gunman::die() {
  gun.cease();
  Enemy::die();
}
