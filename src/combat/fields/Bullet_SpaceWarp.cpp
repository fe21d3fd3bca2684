#include "combat/fields/Bullet_SpaceWarp.h"

#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_AddForce.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Track.h"

COMPONENT(Bullet_SpaceWarp);

void Bullet_SpaceWarp::fields(Fields& f) { f("User_obj", User_obj); }

void Bullet_SpaceWarp::contactBegin(const Contact& contact) {
  Object& shot = contact.object;
  const auto* carrier = isShotTag(shot.tag()) ? shot.find<Hit_Obj>() : nullptr;
  if (!carrier || carrier->User_obj == User_obj) return;
  if (shot.find<Bullet_Fly>() || shot.find<Bullet_AddForce>()) shot.turn(float(randomInt(-20, 20)));
  if (auto* missile = shot.find<Bullet_Track>()) {
    missile->Tag_obj = nullptr;
    missile->Track_on = false;
    missile->Rot_on = true;
    shot.turn(float(randomInt(-50, 50)));
  }
}
