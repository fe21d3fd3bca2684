#include "combat/shots/MissileGroup_obj.h"

#include "combat/shots/Bullet_AddForce.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"

COMPONENT(MissileGroup_obj);

void MissileGroup_obj::fields(Fields& f) {
  f("Bullet_obj", Bullet_obj);
  f("Start_v3_obj", Start_v3_obj);
  f("cd", cd);
}

void MissileGroup_obj::frame() {
  if (frameTime() == 0 || !hasPassed(cd, 0.2f)) return;
  cd = float(randomInt(0, 30)) / 100;
  const Vec2 offset = randomOffset(100);
  Object& missile = instantiate(*Bullet_obj, Start_v3_obj->place() + offset / 20, object().angle());
  missile.localScale(Vec2{float(randomInt(6, 10)), float(randomInt(15, 20))} / 10);
  missile.get<Bullet_AddForce>().Speed = float(randomInt(20, 40));
}
