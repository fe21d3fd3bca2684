/*
 * Adds a turret and gun to a creature's hunt, and keeps the mount's animation in step with the
 * body's. The first chase introduces it with a line of talk and a look of the camera; its death
 * may do the same.
 */
#include "enemies/creatures/Npc_WarDog.h"

#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"

namespace {
constexpr int kSightingTalk = 10003, kDeathTalk = 10004;
constexpr float kWarningMargin = 3;  // the gun's line shows this far beyond its reach
}  // namespace

COMPONENT(Npc_WarDog);

void Npc_WarDog::fields(Fields& f) {
  Creature::fields(f);
  f("turret", turret);
  f("gun", gun);
  f("Behit_top", Behit_top);
}

void Npc_WarDog::validate(Problems& problems) {
  Creature::validate(problems);
  requireStates(problems, "Behit_top", Behit_top, {"Wait", "Run", "Dead"});
}

void Npc_WarDog::chase(Object& target) {
  if (!NpcSay_on) {
    NpcSay_on = true;
    UI_NpcSay::Say(kSightingTalk);
    MainCamera::LookAtTagObj(object());
  }
  Creature::chase(target);
  turret.aim(*this);
  Behit_top->play("Run");
  // With a reach of 8, the line shows from a distance of 11 inward.
  gun.warn(toTag_V3 <= gun.reach + kWarningMargin);
  work(gun);
}

void Npc_WarDog::rest() {
  gun.cease();
  Behit_top->play("Wait");
  Creature::rest();
}

void Npc_WarDog::runOn() {
  turn(turnRate);
  // Being hit holds back only the running animation; it still advances.
  if (!BeHitting) play("Run");
  advance(Speed);
}

void Npc_WarDog::showHelpless() {
  Creature::showHelpless();
  Behit_top->play("Dead");
}

void Npc_WarDog::die() {
  // The farewell is spoken only while the saved main task is below 1.
  if (plain().getInt("Task_Main_ID") < 1) {
    UI_NpcSay::Say(kDeathTalk);
    MainCamera::LookAtTagObj(object());  // time passes meanwhile, and the dust settles
  }
  Game::BulletTime_on = true;
  Behit_top->play("Dead");
  Creature::die();
}
