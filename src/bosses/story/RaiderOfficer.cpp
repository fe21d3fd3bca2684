#include "bosses/story/RaiderOfficer.h"

#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"

namespace {
constexpr float kGrudgeSeconds = 999;
}

COMPONENT(RaiderOfficer);

void RaiderOfficer::fields(Fields& f) {
  StoryBoss::fields(f);
  f("turret", turret);
  f("BeHit_InOut", BeHit_InOut);
}

void RaiderOfficer::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(bool(turret.Paotai_rot), "turret has no Paotai_rot");
}

// One who comes angry stays so.
void RaiderOfficer::prepare() {
  if (BeHit_InOut) BeHit_InOut_timer = -kGrudgeSeconds;
}

void RaiderOfficer::chase(Object& target) {
  if (!hasGreeted && UI_NpcSay::NpcSay_on) return;
  hasGreeted = true;
  StoryBoss::chase(target);
  if (footing.jumps(*this, Rot_z)) turret.Paotai_rot->localAngle(0);
}

void RaiderOfficer::rest() {
  if (isHome())
    play("Wait");
  else
    walkHome();
  turret.rest(*this);
}

void RaiderOfficer::walkHome() {
  Rot_z = headingTo(Start_v3);
  drive(turnRate);
}

// Without a boss's fanfare; but the camera sees it.
void RaiderOfficer::die() {
  Enemy::die();
  MainCamera::LookAtTag(object().place());
}

void RaiderOfficer::recordKill() { Game::SaveNpcDead(Kill, false); }
