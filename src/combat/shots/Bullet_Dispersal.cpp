#include "combat/shots/Bullet_Dispersal.h"

#include "core/Pacing.h"

COMPONENT(Bullet_Dispersal);

void Bullet_Dispersal::fields(Fields& f) {
  f("Dispersal_obj", Dispersal_obj);
  f("Csys_obj", Csys_obj);
  f("cd", cd);
  f("DestroyTimer", DestroyTimer);
  f("Value", Value);
  f("Csys_distance", Csys_distance);
}

void Bullet_Dispersal::Input(float period, float life, int value, float ringDistance) {
  cd = period;
  DestroyTimer = life;
  Value = value;
  Csys_distance = ringDistance;
}

void Bullet_Dispersal::started() {
  timer = cd;
  spawnAt({});
  destroy(object(), DestroyTimer);
}

void Bullet_Dispersal::lateFrame() {
  if (frameTime() == 0 || !hasPassed(timer, cd)) return;
  Csys_temp += Csys_distance;
  constexpr Vec2 kRing[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}};
  for (const Vec2 corner : kRing) spawnAt(corner * Csys_temp);
}

void Bullet_Dispersal::spawnAt(Vec2 localPlace) {
  const Vec2 place = object().toWorld(localPlace);
  if (Csys_obj) Csys_obj->place(place);
  if (Dispersal_obj) instantiate(*Dispersal_obj, place, object().angle(), object().parent());
}
