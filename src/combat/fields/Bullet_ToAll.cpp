#include "combat/fields/Bullet_ToAll.h"

#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Track.h"

COMPONENT(Bullet_ToAll);

void Bullet_ToAll::contactStay(const Contact& contact) {
  Object& shot = contact.object;
  if (!isFoesShot(Side::All, shot.tag())) return;
  shot.tag(Tag::AllHit);
  if (auto* carrier = shot.find<Hit_Obj>()) carrier->Tag_UserType = Side::All;
  if (auto* shell = shot.find<Bullet_Fly>()) shell->Tag_UserType = Side::All;
  if (auto* missile = shot.find<Bullet_Track>()) missile->Tag_UserType = Side::All;
}
