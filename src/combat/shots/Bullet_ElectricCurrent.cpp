#include "combat/shots/Bullet_ElectricCurrent.h"

#include "combat/Effects.h"
#include "combat/hit/Hit_Obj.h"
#include "core/Game.h"
#include "core/Pacing.h"

COMPONENT(Bullet_ElectricCurrent);

void Bullet_ElectricCurrent::fields(Fields& f) {
  f("Tag_tagName", Tag_tagName);
  f("ToSky", ToSky);
  f("NearValue", NearValue);
  f("TagObj_Max", TagObj_Max);
  f("Atk_Value", Atk_Value);
  f("Hit_obj", Hit_obj);
}

void Bullet_ElectricCurrent::Input(const std::string& victims, int reach, int leaps, int attack, bool toSky) {
  Tag_tagName = victims;
  NearValue = reach;
  TagObj_Max = leaps;
  Atk_Value = attack;
  ToSky = toSky;
}

void Bullet_ElectricCurrent::started() {
  Tag_obj.fill(object());
  stations.fill(object().place());
  strike(object());
  destroy(object(), 1);
}

void Bullet_ElectricCurrent::lateFrame() {
  if (hasPassed(toNext_timer, 0.2f) && TagObj_Hit < TagObj_Max && !oppositeSide(Tag_tagName).empty()) leap();
  draw();
}

bool Bullet_ElectricCurrent::isInReach(Object& unit) const {
  return distance(unit.place(), stations.back()) < float(NearValue) && !TagValue.has(unit);
}

void Bullet_ElectricCurrent::leap() {
  if (Tag_tagName == Tag::Apc && Game::Player_obj && isInReach(*Game::Player_obj)) return leapTo(*Game::Player_obj);
  for (const Collider* near : overlapCircle(stations.back(), float(NearValue)))
    if (Object& unit = near->object(); unit.tag() == Tag_tagName && isInReach(unit)) return leapTo(unit);
}

void Bullet_ElectricCurrent::leapTo(Object& unit) {
  TagValue.add(unit);
  ++TagObj_Hit;
  Tag_obj = {Tag_obj[1], Tag_obj[2], unit};
  stations = {stations[1], stations[2], unit.place()};
  strike(unit);
}

void Bullet_ElectricCurrent::strike(const Object& where) {
  Object* bolt = spawnAt(Hit_obj, where);
  auto* carrier = bolt ? bolt->find<Hit_Obj>() : nullptr;
  const std::string& side = oppositeSide(Tag_tagName);
  if (carrier && !side.empty()) carrier->Input(nullptr, side, nullptr, false, Atk_Value, 30, false, ToSky, ToSky, 0);
}

void Bullet_ElectricCurrent::draw() {
  for (std::size_t i = 0; i < stations.size(); ++i)
    if (Tag_obj[i]) stations[i] = Tag_obj[i]->place();
  auto* line = object().find<Line>();
  if (!line) return;
  line->points.assign(stations.begin(), stations.end());
  Material_Tag_V2_x += frameTime() * 3;
  if (!line->material.empty()) material(line->material).offset.x = Material_Tag_V2_x;
}
