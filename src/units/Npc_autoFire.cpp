/*
 * Aims and fires a mounted gun at the target that a Find_TagObj on the same object supplies. In
 * each frame lateFrame() either rests, when it is stopped or has no target within See_Num, or
 * calls reload() and then follow(). The numbers in the public fields are copied to the gun and its
 * projectile at every shot, so a change by the mount counts from the next shot on.
 */
#include "units/Npc_autoFire.h"

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Laser.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/Pacing.h"

COMPONENT(Npc_autoFire);

namespace {
constexpr float kFiringCone = 20, kSweepSeconds = 12, kWarningSeconds = 0.6f;
constexpr float kMissileLaunchSpeed = 5, kMissileTurnRate = 100, kMissileSeconds = 5;
constexpr int kWeakestMissile = 10;  // below this a missile keeps the strength of its file
}  // namespace

void Npc_autoFire::fields(Fields& f) {
  f("User_obj", User_obj);
  f("Stop", Stop);
  f("See_Num", See_Num);
  f("Rot_Speed", Rot_Speed);
  f("Rot_Value", Rot_Value);
  f("Start_Up_obj", Start_Up_obj);
  f("Look_on", Look_on);
  f("gun", gun);
  f("Fire_CD", Fire_CD);
  f("Atk_Value", Atk_Value);
  f("Bullet_toSky", Bullet_toSky);
  f("Bullet_Penetrate", Bullet_Penetrate);
  f("Bullet_Hp", Bullet_Hp);
  f("Bullet_Speed", Bullet_Speed);
  f("Bullet_Range", Bullet_Range);
  f("Boom_ByHit", Boom_ByHit);
}

void Npc_autoFire::validate(Problems& problems) {
  problems.require(See_Num > 0, "See_Num is not set");
  // fire() overwrites the attack of the gun and sets the others on the projectile, so numbers
  // given to the gun itself would mislead.
  problems.require(gun.Atk == 0 && !gun.Bullet_Hp && !gun.Speed && !gun.Range,
                   "its numbers are Atk_Value, Bullet_Hp, Bullet_Speed and Bullet_Range, not those of the gun");
}

void Npc_autoFire::Input(float fireSeconds, float turnRate, int attack, bool toSky, bool penetrate, int strength,
                         int speed, int range, bool boomByHit) {
  Fire_CD = fireSeconds;
  Rot_Speed = turnRate;
  Atk_Value = attack;
  Bullet_toSky = toSky;
  Bullet_Penetrate = penetrate;
  Bullet_Hp = strength;
  Bullet_Speed = speed;
  Bullet_Range = range;
  Boom_ByHit = boomByHit;
  fillInDefaults();
}

// Runs both at the start and after Input(), so a zero from either source ends up as a usable
// number.
void Npc_autoFire::fillInDefaults() {
  if (Fire_CD <= 0) Fire_CD = 3;
  if (Rot_Speed <= 0) Rot_Speed = 100;
  if (Atk_Value < 1) Atk_Value = 100;
}

// The guns of one mount neither fire nor sweep in step.
void Npc_autoFire::started() {
  Start_z = object().localAngle();
  timer_CD = randomFloat(0, Fire_CD);
  fillInDefaults();
  sweepSide = oneIn(2) ? 1 : -1;
  ToRot_timer = float(randomInt(0, 10));
  // A finder that the object already has is used again and given this side and range.
  auto* finder = object().find<Find_TagObj>();
  (finder ? *finder : object().add<Find_TagObj>()).Input(Side::Apc, See_Num);
}

void Npc_autoFire::lateFrame() {
  if (Game::ActionStop) return;
  const auto& finder = object().get<Find_TagObj>();
  // The finder gets See_Num once, in started(); a smaller value set later takes effect through
  // this check.
  if (Stop || !finder.Tag_obj || finder.ToTag_obj_distance > See_Num) return rest();
  // Reloading comes before turning, so the gun is judged by the angle that it reached in the frame
  // before.
  reload(*finder.Tag_obj);
  follow(finder.Tag_obj->place());
}

void Npc_autoFire::rest() {
  // Only reload() could switch the warning off otherwise, and it isn't called while the gun rests.
  gun.warn(false);
  // This comes before the check of Stop, so a stopped gun with Look_on goes on sweeping.
  if (Look_on) return sweep();
  if (Stop) return;
  if (Start_Up_obj) return object().angle(turned(object().angle(), Start_Up_obj->angle()));
  // The local angle lets the gun return to its place on the mount, however the mount has turned
  // meanwhile.
  object().localAngle(turned(object().localAngle(), Start_z));
}

void Npc_autoFire::sweep() {
  if (hasPassed(ToRot_timer, kSweepSeconds)) {
    sweepSide = -sweepSide;
    if (Stop) ToRot_timer = float(randomInt(0, 10));
  }
  // With a Rot_Value of 60 the ends lie 30 degrees to either side of Start_z.
  object().localAngle(turned(object().localAngle(), Start_z + float(sweepSide) * Rot_Value / 2));
}

void Npc_autoFire::reload(Object& target) {
  const bool isAligned = gun.shots && isWithinAngle(object().up(), target.place() - object().place(), kFiringCone);
  // The timer is consulted only while the gun is aligned, so time spent turning toward a target
  // doesn't count as reloading.
  if (isAligned && hasPassed(timer_CD, Fire_CD)) fire(target);
  // With a Fire_CD of 3 the warning shows once the timer is past 2.4, and goes out if the target
  // leaves the cone.
  gun.warn(isAligned && Fire_CD - timer_CD < kWarningSeconds);
}

void Npc_autoFire::fire(Object& target) {
  gun.ToSky = Bullet_toSky && target.get<RoleAttributes>().IsInSky;
  if (gun.ToSky) Bullet_Penetrate = true;
  gun.Penetrate = Bullet_Penetrate;
  gun.Atk = Atk_Value;

  const Shooter shooter{.user = User_obj ? *User_obj : object(), .side = Side::Npc, .target = target};
  const Object& shot = gun.arm(shooter);
  // The projectile is set up between arm() and fire(), which both get the same shooter. Each kind
  // is looked for by its component, and one without any of the three keeps its own settings.
  if (auto* shell = shot.find<Bullet_Fly>()) {
    shell->Bullet_Hp = Bullet_Hp;
    shell->Speed = float(Bullet_Speed);
    shell->Range = float(Bullet_Range);
    shell->Boom_ByHit = Boom_ByHit;
  }
  if (auto* missile = shot.find<Bullet_Track>()) {
    if (Bullet_Hp >= kWeakestMissile) missile->Bullet_Hp = Bullet_Hp;
    missile->Speed = float(Bullet_Speed);
    missile->speed_Start = kMissileLaunchSpeed;
    missile->RotSpeed = kMissileTurnRate;
    missile->Dead_timer = kMissileSeconds;
    missile->Track_on = true;
  }
  if (auto* beam = shot.find<Bullet_Laser>()) beam->Penetrate = Bullet_Penetrate;
  gun.fire(shooter);
}

// A target outside its arc sends it back to the middle.
void Npc_autoFire::follow(Vec2 Tag_V3) {
  // Here Rot_Value counts to each side, so 60 allows a target 60 degrees off the middle, twice as
  // far as the sweep goes.
  const bool isInArc = !Start_Up_obj || isWithinAngle(Start_Up_obj->up(), Tag_V3 - object().place(), Rot_Value);
  const float Paotai_rot_z = isInArc ? heading(object().place(), Tag_V3, object().angle()) : Start_Up_obj->angle();
  object().angle(turned(object().angle(), Paotai_rot_z));
}
