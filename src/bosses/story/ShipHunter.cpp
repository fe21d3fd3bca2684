#include "bosses/story/ShipHunter.h"

#include <algorithm>

#include "core/Game.h"
#include "core/view/MainCamera.h"

namespace {
constexpr float kRollSeconds = 0.5f, kWarningSeconds = 0.7f;
constexpr int kDodge = 30, kDodgeRolling = 80;  // %
constexpr int kFirmPulses = 5;
}  // namespace

COMPONENT(ShipHunter);

void ShipHunter::fields(Fields& f) {
  StoryBoss::fields(f);
  f("turret", turret);
  f("footwork", footwork);
  f("gun", gun);
  f("burst", burst);
  f("rollsOneIn", rollsOneIn);
  f("lastCry", lastCry);
}

void ShipHunter::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(bool(turret.Paotai_rot), "turret has no Paotai_rot");
  requireStates(problems, "Npc_an", Npc_an, {"Aim", "Hit", "Roll"});
}

void ShipHunter::prepare() { footwork.begin(); }

void ShipHunter::wasHit() {
  if (stats().State_Inaction || !dodges()) return;
  if (Roll_on || !oneIn(rollsOneIn))
    dart(dodgeAxis() * float(randomInt(-3, 3)));
  else
    roll(turret.Paotai_rot->right() * 5, oneIn(2));
}

void ShipHunter::roll(Vec2 toRight, bool isToRight) {
  Roll_on = true;
  Roll_timer = 0;
  Npc_an->restart("Roll");
  stats().Miss_value = kDodgeRolling;
  stats().SuperArmor_value = kFirmPulses;
  dart(isToRight ? toRight : -toRight);
  turret.Paotai_rot->angle(isToRight ? 90 : -90);
}

void ShipHunter::alive() {
  StoryBoss::alive();
  footwork.pass(Rot_temp);
  if (!Roll_on || !hasPassed(Roll_timer, kRollSeconds)) return;
  Roll_on = false;
  stats().Miss_value = kDodge;
}

void ShipHunter::fight(Object&) {
  steer();
  if (walks())
    run(turnRate);
  else if (!Firing && Npc_an->state() == movingState)
    play("Aim");
  if (!Roll_on) turret.aim(*this);
  useSkills();
}

void ShipHunter::steer() { Rot_z = headingTo(Tag_V3) + aside(footwork.keepDistance(toTag_V3, See_Num)); }

bool ShipHunter::recharges(Skill& skill, bool isHeld, bool canBegin) const {
  if (skill.on && !isHeld) return false;
  skill.timer += frameTime();
  if (canBegin && skill.timer >= skill.wait(Rage_power)) {
    skill.timer = 0;
    skill.on = true;
  }
  return true;
}

bool ShipHunter::fireBurst(bool isHeld) {
  const bool isRecharging = recharges(burst, isHeld, !Firing);
  gun.warn(!burst.on && burst.timer > burst.wait(Rage_power) - kWarningSeconds);
  if (isRecharging) return false;

  if (toTag_V3 <= gun.reach) gun.cool();
  const bool shoots = canFire(gun);
  if (shoots) {
    gun.fire(shooter());
    hasten(gun);
    Npc_an->restart("Hit");
  }
  if (hasPassed(burst.timer, burst.lasts)) burst.on = false;
  return shoots;
}

bool ShipHunter::bearsOn(float cone) const {
  return isWithinAngle(turret.Paotai_rot->up(), Tag_V3 - object().place(), cone);
}

void ShipHunter::hasten(Gun& gun) {
  gun.Hit_cd = float(randomInt(0, std::min(3, toInt(gun.interval * 10 + 0.5f)))) / 10;
}

void ShipHunter::rest() {
  if (isHome() || !Firing) StoryBoss::rest();
  turret.rest(*this);
}

void ShipHunter::die() {
  shout(lastCry);
  Enemy::die();
  MainCamera::LookAtTag(object().place());
}

void ShipHunter::pay() { Game::SaveNpcDead(Kill, false); }
