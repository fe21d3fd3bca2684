#include "combat/fields/Bullet_ToTip.h"

#include "combat/aim/Sides.h"
#include "combat/shots/Shots.h"

COMPONENT(Bullet_ToTip);

void Bullet_ToTip::fields(Fields& f) {
  f("User_obj", User_obj);
  f("Tag_UserType", Tag_UserType);
  f("Type", Type);
  f("TagHp_min", TagHp_min);
}

void Bullet_ToTip::frame() {
  if (User_obj) object().pose(User_obj->place(), User_obj->angle());
}

void Bullet_ToTip::contactBegin(const Contact& contact) { contactStay(contact); }

void Bullet_ToTip::contactStay(const Contact& contact) {
  const Object& shot = contact.object;
  const int* strength = !Tip_on && isFoesShot(Tag_UserType, shot.tag()) ? strengthOf(shot) : nullptr;
  if (!strength || *strength < TagHp_min) return;
  if (Type == 1 && !isWithinAngle(object().up(), object().place() - shot.place(), 30)) return;
  Tip_on = true;
  Tip_obj = shot;
}
