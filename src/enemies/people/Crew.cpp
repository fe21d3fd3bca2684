#include "enemies/people/Crew.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Pacing.h"
#include "hud/UI_fire.h"
#include "units/Fighter.h"

namespace {
constexpr float kLowestFrameRate = 20;  // below it the field is full enough
constexpr float kElbowRoom = 0.5f;
}  // namespace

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

// The hatch, or another side of a machine that has backed up against a wall.
Vec2 Crew::exitOf(const Object& carrier) const {
  const Vec2 middle = carrier.place(), way = Npc_Predator1_csys->place() - middle;
  Query walls = wallsFor(*soldier);
  walls.ignore = &carrier;
  for (const float turned : {0.f, 45.f, -45.f, 90.f, -90.f, 135.f, -135.f, 180.f}) {
    const Vec2 side = rotated(way, turned);
    if (!castRay(middle, middle + side + normalized(side) * kElbowRoom, walls)) return middle + side;
  }
  return middle;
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
  if (isDue()) send(carrier, exitOf(carrier));
}

void Crew::bailOut(const Object& carrier) const {
  if (Npc_Predator1_obj_max >= size) return;
  UI_fire::Tip(UI_fire::Color_White, "紧急脱离！！", carrier.place(), 2);
  tip_an->play("on");
  for (int sent = Npc_Predator1_obj_max; sent < size; ++sent) sendIntoFight(*soldier, exitOf(carrier));
}
