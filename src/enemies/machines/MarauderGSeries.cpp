/*
 * Runs two machines that keep a wall up in every living step but fight differently. The tank keeps
 * Machine's chase and replaces workGun, feeding each weapon from a rack of its own. The mecha has
 * its own chase, which picks forward or backward, fires the machine guns and steps the mortar
 * through its cycle of waiting and charging.
 */
#include "enemies/machines/MarauderGSeries.h"

namespace {

constexpr float kTooClose = 4, kBackingSpeed = 0.8f;
constexpr float kMortarSeconds = 8, kChargeSeconds = 1;

}  // namespace

COMPONENT(Npc_MarauderTankG);
COMPONENT(Npc_MarauderArmorG);

// ---- the battle tank ----

void Npc_MarauderTankG::fields(Fields& f) {
  Machine::fields(f);
  f("machineGun", machineGun);
  f("missiles", missiles);
  f("crew", crew);
  f("wall", wall);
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
  // A round leaves the belt only when work reports a shot.
  if (work(machineGun, belt.Bullet_temp > 0)) --belt.Bullet_temp;
  // An empty belt is noticed only at these looks. Five of them fail and the sixth refills it, 25
  // to 30 s after it ran dry.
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

// ---- the pioneer mecha ----

void Npc_MarauderArmorG::fields(Fields& f) {
  Enemy::fields(f);
  f("machineGuns", machineGuns);
  f("mortar", mortar);
  f("Skill_2_Hitdian", Skill_2_Hitdian);
  f("charge", charge);
  f("wall", wall);
}

void Npc_MarauderArmorG::validate(Problems& problems) {
  Enemy::validate(problems);
  problems.require(Skill_2_Hitdian && charge, "it needs a Skill_2_Hitdian and a charge");
}

void Npc_MarauderArmorG::alive() {
  Enemy::alive();
  wall.keepUp(object());
}

// In a fight not even a failed engine stops it.
void Npc_MarauderArmorG::chase(Object&) {
  // Between the two limits it keeps its last direction, which stops it from dithering. With a
  // See_Num of 20 it starts backing at 4 and goes forward again beyond 10.
  if (toTag_V3 > float(See_Num) / 2) Speed_RD = false;
  if (toTag_V3 <= kTooClose) Speed_RD = true;
  Rot_z = headingTo(Tag_V3);
  turn(turnRate);
  advance(Speed_RD ? -kBackingSpeed * Speed : Speed);
  play("Run");

  if (machineGuns.bearsOn(Tag_V3 - object().place()) && work(machineGuns)) machineGuns.Hit_cd = oneIn(2) ? 0.1f : 0;
  workMortar();
}

// No buff makes its powder stronger.
void Npc_MarauderArmorG::workMortar() {
  // Read before the switch below, it tells which phase has just ended: after the wait the glow
  // starts, after the glow the shell leaves.
  const bool isCharging = charge->isActive();
  if (!hasPassed(Skill_2_cd, isCharging ? kChargeSeconds : kMortarSeconds)) return;
  charge->activate(!isCharging);
  if (!isCharging) return;
  // A copy for this shell alone; the mecha's other weapons keep their buffs.
  Shooter gunner = shooter();
  gunner.attackUp = 0;
  gunner.attackRateUp = 0;
  gunner.superCrit = true;
  mortar.release(gunner, *Skill_2_Hitdian);
}

void Npc_MarauderArmorG::rest() {
  if (isHome()) return play("Wait");
  Rot_z = headingTo(Start_v3);
  drive(turnRate);
}
