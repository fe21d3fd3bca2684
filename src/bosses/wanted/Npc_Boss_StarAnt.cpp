#include "bosses/wanted/Npc_Boss_StarAnt.h"

#include "dialogue/FeederTask_all.h"
#include "engine/draw/line.h"

namespace {
constexpr float kCircleSeconds = 5, kWindUpSeconds = 3, kGlideSeconds = 1;
constexpr float kAimRate = 200, kBackingSpeed = 0.3f, kDashSpeed = 15;
constexpr int kQuestStep = 4;  // the step of the main quest that meeting it completes
}  // namespace

COMPONENT(Npc_Boss_StarAnt);

void Npc_Boss_StarAnt::fields(Fields& f) {
  WantedBoss::fields(f);
  f("Hit_box", Hit_box);
  f("tuowei1", tuowei1);
  f("tuowei2", tuowei2);
  f("tuowei3", tuowei3);
  f("tuowei4", tuowei4);
}

void Npc_Boss_StarAnt::validate(Problems& problems) {
  WantedBoss::validate(problems);
  requireStates(problems, "Npc_an", Npc_an, {"Fly", "Dash"});
}

void Npc_Boss_StarAnt::prepare() {
  CloseSkill();
  WantedBoss::prepare();
}

void Npc_Boss_StarAnt::introduce() {
  WantedBoss::introduce();
  if (plain().getInt("Task_Main_ID") != kQuestStep) return;
  plain().setInt("Task_Main_ID", kQuestStep + 1);
  FeederTask_all::announceDone();
}

void Npc_Boss_StarAnt::fight(Object&) {
  Rot_z = headingTo(Tag_V3);
  if (Skill1_on) return windUp();

  Skill1_outtimer += frameTime();
  if (Skill1_outtimer >= kGlideSeconds) circle();
  Skill1_on = hasPassed(Skill1_CD, kCircleSeconds / Rage_power);
}

void Npc_Boss_StarAnt::windUp() {
  play("Fly");
  turn(kAimRate);
  advance(-kBackingSpeed);
  if (!hasPassed(Skill1_waittimer, kWindUpSeconds / Rage_power)) return;

  OpenSkill();
  Hit_box.arm(shooter());
  leap(object().get<Body>().velocity + object().up() * kDashSpeed);
  play("Dash");
  Skill1_on = false;
  Skill1_outtimer = 0;
  Rot_temp = 1 - Rot_temp;
}

void Npc_Boss_StarAnt::circle() {
  CloseSkill();
  Rot_z += aside(float(strafeAngle()));
  run(turnRate);
}

void Npc_Boss_StarAnt::die() {
  CloseSkill();
  WantedBoss::die();
}

void Npc_Boss_StarAnt::showDash(bool dashing) {
  Hit_box.shots->activate(dashing);
  for (const Ref<Trail>& streak : {tuowei1, tuowei2, tuowei3, tuowei4}) streak->emitting = dashing;
}
