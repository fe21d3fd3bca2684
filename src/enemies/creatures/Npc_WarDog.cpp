#include "enemies/creatures/Npc_WarDog.h"

#include "core/Game.h"
#include "core/MainCamera.h"
#include "dialogue/UI_NpcSay.h"

namespace {
constexpr int kSightingTalk = 10003, kDeathTalk = 10004;
constexpr float kTurretRate = 120;
constexpr float kGunInterval = 0.15f, kGunReach = 10, kWarningReach = 13;
}  // namespace

COMPONENT(Npc_WarDog);

void Npc_WarDog::fields(Fields& f) {
  Creature::fields(f);
  f("shot", shot);
  f("Paotai_rot", Paotai_rot);
  f("Hitdian_hit", Hitdian_hit);
  f("aimLine", aimLine);
  f("fire_an", fire_an);
  f("Behit_top", Behit_top);
}

void Npc_WarDog::chase(Object& target) {
  if (!NpcSay_on) {
    NpcSay_on = true;
    UI_NpcSay::Say(kSightingTalk);
    MainCamera::LookAtTagObj(object());
  }
  Creature::chase(target);
  aim(*Paotai_rot, kTurretRate);
  Behit_top->play("Run");
  aimLine->activate(toTag_V3 <= kWarningReach);

  Hit_cd += frameTime();
  if (Hit_cd < kGunInterval || toTag_V3 > kGunReach) return;
  Hit_cd = 0;
  shoot(shot, *Hitdian, *fire_an);
}

void Npc_WarDog::rest() {
  aimLine->activate(false);
  Behit_top->play("Wait");
  Creature::rest();
}

void Npc_WarDog::runOn() {
  turn(turnRate);
  if (!BeHitting) play("Run");
  advance(Speed);
}

void Npc_WarDog::showHelpless() {
  Creature::showHelpless();
  Behit_top->play("Dead");
}

void Npc_WarDog::die() {
  if (plain().getInt("Task_Main_ID") < 1) UI_NpcSay::Say(kDeathTalk);
  Game::BulletTime_on = true;
  Behit_top->play("Dead");
  Creature::die();
}
