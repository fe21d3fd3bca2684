/*
 * Takes a machine through a fight and home again, and counts out its shells. In chase, steer
 * settles the heading and the wish to fire, and workGun later turns that wish into a shot, so
 * their order matters.
 */
#include "enemies/machines/Machine.h"

#include "engine/sound.h"
#include "hud/UI_fire.h"

COMPONENT(Machine);

bool ShellRack::check(const Object& tank) {
  // With tries at 3, three empty checks give the notice and the fourth refills the rack.
  if (Bullet_Re >= tries) {
    Bullet_Re = 0;
    fill();
  }
  if (Bullet_temp > 0) return true;
  UI_fire::Tip(UI_fire::Color_White, "缺少弹药", tank.place(), 1);
  sound::playAt("empty", tank.place());
  ++Bullet_Re;
  return false;
}

bool ShellRack::take(const Object& tank) {
  if (!check(tank)) return false;
  --Bullet_temp;
  return true;
}

void Machine::fields(Fields& f) {
  Enemy::fields(f);
  f("turret", turret);
  f("gun", gun);
  f("homeTurnRate", homeTurnRate);
}

void Machine::chase(Object&) {
  steer();
  drive(turnRate);
  turret.aim(*this);
  workGun();
}

void Machine::steer() {
  if (strafe()) Firing = true;
  if (reversal.Speed_RD) Firing = false;
}

void Machine::workGun() {
  gun.cool();
  gun.warn(Firing && gun.isNearlyLoaded());
  if (!Firing || !canFire(gun)) return;
  // One wish pays for one shot; steer has to ask again.
  Firing = false;
  fire();
}

void Machine::rest() {
  if (isHome()) return play("Wait");
  Rot_z = headingHome();
  drive(homeTurnRate);
  turret.rest(*this);
}

void ArmedCar::steer() {
  if (reversal.Speed_RD || toTag_V3 <= float(See_Num)) return Machine::steer();
  Firing = false;
}
