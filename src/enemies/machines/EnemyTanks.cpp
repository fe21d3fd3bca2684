/*
 * Fills in the tanks that differ from a plain Machine, whose chase steers, drives, aims and works
 * the gun in that order. Some replace one link of that chain; Npc_tank_10 replaces the whole chase
 * with a ramming run, in which Skill_value sets both speed and turning.
 */
#include "enemies/machines/EnemyTanks.h"

COMPONENT(Npc_tank_1);
COMPONENT(Npc_tank_2);
COMPONENT(Npc_tank_3);
COMPONENT(Npc_tank_4);
COMPONENT(Npc_tank_5);
COMPONENT(Npc_tank_10);
COMPONENT(Npc_tank_11);
COMPONENT(Npc_gemasixiao);

void Npc_tank_1::fire() {
  // The wait starts again before the rack is asked, so an empty rack also costs a full wait.
  gun.Hit_cd = 0;
  if (rack.take(object())) Machine::fire();
}

void GunCarrier::steer() {
  Firing = true;
  Rot_z = headingTo(Tag_V3) + swerve();
  if (toTag_V3 <= float(See_Num / 2)) reversal.Speed_RD = true;
}

void Npc_tank_10::fields(Fields& f) {
  Machine::fields(f);
  f("drill", drill);
  f("Effect_track", Effect_track);
  f("An_top", An_top);
}

void Npc_tank_10::validate(Problems& problems) {
  Machine::validate(problems);
  requireStates(problems, "An_top", An_top, {"Wait", "Dead"});
}

void Npc_tank_10::refreshSpeed() {
  Machine::refreshSpeed();
  // A Skill_value of 6 triples Speed, and from 12 on the factor stays at 5.
  if (!reversal.Speed_RD) Speed *= 1 + clamp(Skill_value / 3, 0, 4);
}

void Npc_tank_10::chase(Object&) {
  Rot_z = headingTo(Tag_V3) + swerve();
  // The factor falls from 3 at a Skill_value of 0 to 1 at 6.
  drive(turnRate * (1 + clamp(2 - Skill_value / 3, 0, 4)));
  Skill_value += pointsAtTarget(object(), 20) ? frameTime() : -frameTime();

  Effect_track->activate(true);
  runDrill(true);
  drill.arm(shooter());
}

void Npc_tank_10::rest() {
  runDrill(false);
  Effect_track->activate(!isHome());
  Machine::rest();
}

void Npc_tank_10::die() {
  runDrill(false);
  Machine::die();
}

void Npc_tank_10::runDrill(bool running) {
  drill.shots->activate(running);
  An_top->play(running ? "Wait" : "Dead");
}

void Npc_gemasixiao::fields(Fields& f) {
  Machine::fields(f);
  f("gun2", gun2);
}

void Npc_gemasixiao::workGun() {
  gun.warn(toTag_V3 <= float(See_Num));
  if (!gun.bearsOn(Tag_V3 - object().place())) return;
  work(gun, Firing);
  work(gun2, Firing);
}

void Npc_gemasixiao::rest() {
  Machine::rest();
  if (isHome()) turret.rest(*this);
}
