#include "enemies/people/Crew.h"

#include "combat/RoleAttributes.h"
#include "core/Pacing.h"
#include "hud/UI_fire.h"

namespace {
constexpr float kLowestFrameRate = 20;  // below it the field is full enough
}

Object& sendIntoFight(const Object& unit, Vec2 place) {
  Object& copy = instantiate(unit, place, 0);
  copy.get<RoleAttributes>().IsKeepFight = true;
  return copy;
}

void Crew::fields(Fields& f) {
  f("soldier", soldier);
  f("size", size);
  f("seconds", seconds);
  f("Npc_Predator1_csys", Npc_Predator1_csys);
  f("tip_an", tip_an);
}

void Crew::validate(Problems& problems) const {
  problems.require(soldier && Npc_Predator1_csys, "its crew needs a soldier and an Npc_Predator1_csys");
  requireStates(problems, "tip_an", tip_an, {"on"});
}

bool Crew::isDue() { return Npc_Predator1_obj_max < size && hasPassed(Npc_Predator1_obj_timer, seconds); }

void Crew::send(const Object& carrier, Vec2 place) {
  const bool isStuck = UI_fire::m_FPS < kLowestFrameRate;
  if (!isStuck) {
    ++Npc_Predator1_obj_max;
    sendIntoFight(*soldier, place);
  }
  UI_fire::Tip(UI_fire::Color_White, isStuck ? "卡住了！！" : "出击！", carrier.place(), 1);
  UI_fire::Say_closedoor_on = true;
  tip_an->play("on");
}

void Crew::work(const Object& carrier) {
  if (isDue()) send(carrier, Npc_Predator1_csys->place());
}

void Crew::bailOut(const Object& carrier) const {
  if (Npc_Predator1_obj_max >= size) return;
  UI_fire::Tip(UI_fire::Color_White, "紧急脱离！！", carrier.place(), 2);
  tip_an->play("on");
  for (int sent = Npc_Predator1_obj_max; sent < size; ++sent) sendIntoFight(*soldier, Npc_Predator1_csys->place());
}
