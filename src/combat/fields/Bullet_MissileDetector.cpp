#include "combat/fields/Bullet_MissileDetector.h"

#include <algorithm>

#include "combat/aim/Sides.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/Pacing.h"

COMPONENT(Bullet_MissileDetector);

void Bullet_MissileDetector::fields(Fields& f) { f("User_obj", User_obj); }

void Bullet_MissileDetector::contactBegin(const Contact& contact) {
  const auto* missile = contact.object.find<Bullet_Track>();
  if (!missile || !User_obj || missile->Tag_obj != User_obj || !TagValue.add(contact.object)) return;
  if (const auto free = std::ranges::find(Tag_obj, Ref<Object>()); free != Tag_obj.end()) *free = contact.object;
}

bool Bullet_MissileDetector::isComing(const Object& missile) const {
  const Bullet_Track& flight = missile.get<Bullet_Track>();
  return flight.Bullet_Hp > 0 && !flight.Hit_on && isWithinAngle(missile.up(), User_obj->place() - missile.place(), 90);
}

void Bullet_MissileDetector::choose() {
  const auto away = [this](const Object& missile) { return distance(missile.place(), User_obj->place()); };
  for (const Ref<Object>& missile : Tag_obj)
    if (missile && isComing(*missile) && (!Near_Tag_obj || away(*missile) < away(*Near_Tag_obj)))
      Near_Tag_obj = missile;
}

void Bullet_MissileDetector::lateFrame() {
  if (User_obj && hasPassed(timer, 0.1f)) choose();
  if (User_obj && Near_Tag_obj && !isComing(*Near_Tag_obj)) {
    Near_Tag_obj = nullptr;
    timer = 1;
  }
  if (NowScene_obj == Game::Scene_TagObj) return;
  NowScene_obj = Game::Scene_TagObj;
  TagValue.clear();
  Near_Tag_obj = nullptr;
}
