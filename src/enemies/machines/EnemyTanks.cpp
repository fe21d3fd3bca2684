#include "enemies/machines/EnemyTanks.h"

#include "combat/Bullet_Track.h"
#include "combat/Hit_Obj.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

COMPONENT(Npc_tank_1);
COMPONENT(Npc_tank_2);
COMPONENT(Npc_tank_3);
COMPONENT(Npc_tank_4);
COMPONENT(Npc_tank_5);
COMPONENT(Npc_tank_10);
COMPONENT(Npc_tank_11);
COMPONENT(Npc_gemasixiao);

void Npc_tank_1::prepare() {
  Machine::prepare();
  Bullet_temp = randomInt(5, 12);
}

void Npc_tank_1::fire() {
  if (Bullet_Re > 2) {
    Bullet_Re = 0;
    Bullet_temp = randomInt(3, 10);
  }
  if (Bullet_temp < 1) {
    UI_fire::Tip(UI_fire::Color_White, "缺少弹药", object().place(), 1);
    sound::playAt("empty", object().place());
    ++Bullet_Re;
    return;
  }
  --Bullet_temp;
  Machine::fire();
}

void Npc_tank_2::fire() {
  constexpr float launchSpeed = 2, life = 6;
  arm(*shot.Bullet, shot.Atk, shot.Crit);
  shot.Bullet->get<Bullet_Track>().Input(Tag_obj, HitTag, false, false, shot.Bullet_Hp, launchSpeed, shot.Speed, 0,
                                         true, false, 0, 0, false, 0, life);
  instantiate(*shot.Bullet, Hitdian->place(), Hitdian->angle());
  fire1_an->play("fire");
}

void GunCarrier::steer() {
  Firing = true;
  Rot_z = headingTo(Tag_V3);
  if (Speed_RD)
    Rot_z += aside(reverseSwerve);
  else
    Speed_RD = toTag_V3 <= float(See_Num / 2);
}

void Npc_tank_5::fire() {
  shot.Bullet->get<Hit_Obj>().InputDeBuff_Engine(5);
  GunCarrier::fire();
}

void Npc_tank_10::fields(Fields& f) {
  Machine::fields(f);
  f("Effect_track", Effect_track);
  f("An_top", An_top);
}

void Npc_tank_10::refreshSpeed() {
  Machine::refreshSpeed();
  if (!Speed_RD) Speed *= 1 + clamp(Skill_value / 3, 0, 4);
}

void Npc_tank_10::chase(Object&) {
  Rot_z = headingTo(Tag_V3) + (Speed_RD ? aside(reverseSwerve) : 0);
  drive(turnRate * (1 + clamp(2 - Skill_value / 3, 0, 4)));
  Skill_value += pointsAtTarget(object(), 20) ? frameTime() : -frameTime();

  Effect_track->activate(true);
  runDrill(true);
  Hit_Obj& drill = arm(*shot.Bullet, shot.Atk, shot.Crit, true);
  drill.InputDeBuff_Blood(5, 30, stats().Name);
  drill.InputDeBuff_Move(5, 0.3f, stats().Name, 0);
  drill.InputDeBuff_Def(5, 0.3f, stats().Name);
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
  shot.Bullet->activate(running);
  An_top->play(running ? "Wait" : "Dead");
}

void Npc_gemasixiao::fields(Fields& f) {
  Machine::fields(f);
  f("Hitdian_1", Hitdian_1);
  f("Hitdian_2", Hitdian_2);
  f("fire2_an", fire2_an);
}

// Shot at from beyond its sight, it cannot tell from where, and drives on as it was going.
void Npc_gemasixiao::steer() {
  if (Speed_RD || toTag_V3 <= float(See_Num)) return Machine::steer();
  Firing = false;
}

void Npc_gemasixiao::workGun() {
  warn(toTag_V3 <= float(See_Num));
  if (!isWithinAngle(Paotai_rot->up(), Tag_V3 - Paotai_rot->place(), alignment)) return;
  workBarrel(Hit_cd1, *Hitdian_1, *fire1_an);
  workBarrel(Hit_cd2, *Hitdian_2, *fire2_an);
}

void Npc_gemasixiao::workBarrel(float& cooled, const Object& muzzle, Animator& gun) {
  cooled += frameTime();
  if (cooled < interval || !Firing) return;
  cooled = 0;
  shoot(shot, muzzle, gun);
}

void Npc_gemasixiao::rest() {
  Machine::rest();
  if (isHome()) restTurret();
}
