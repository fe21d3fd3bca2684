#include "enemies/machines/MarauderGSeries.h"

COMPONENT(Npc_MarauderTankG);

void Npc_MarauderTankG::fields(Fields& f) {
  Machine::fields(f);
  f("machineGun", machineGun);
  f("missiles", missiles);
  f("crew", crew);
  f("wall", wall);
}

void Npc_MarauderTankG::validate(Problems& problems) {
  Machine::validate(problems);
  machineGun.validate(problems, "machineGun");
  missiles.validate(problems, "missiles");
  crew.validate(problems);
}

// It sets out with what happens to be aboard.
void Npc_MarauderTankG::prepare() {
  shells.Bullet_temp = randomInt(0, 5);
  salvos.Bullet_temp = randomInt(0, 6);
  belt.fill();
}

void Npc_MarauderTankG::alive() {
  Machine::alive();
  wall.keepUp(object());
}

void Npc_MarauderTankG::workGun() {
  gun.warn(gun.isNearlyLoaded() && shells.Bullet_temp > 0 && toTag_V3 <= gun.reach);
  shoot(gun, shells);
  if (work(machineGun, belt.Bullet_temp > 0)) --belt.Bullet_temp;
  if (hasPassed(Skill2_timer, 5)) belt.check(object());
  shoot(missiles, salvos);
}

void Npc_MarauderTankG::shoot(Gun& weapon, ShellRack& rack) {
  weapon.cool();
  if (!canFire(weapon)) return;
  weapon.Hit_cd = 0;
  if (rack.take(object())) weapon.fire(shooter());
}

void Npc_MarauderTankG::die() {
  Machine::die();
  crew.bailOut(object());
}
