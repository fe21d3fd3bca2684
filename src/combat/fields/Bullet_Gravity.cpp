/*
 * Pulls units towards its centre while they touch it.
 */
#include "combat/fields/Bullet_Gravity.h"

COMPONENT(Bullet_Gravity);

void Bullet_Gravity::fields(Fields& f) {
  ForceField::fields(f);
  f("ToTagMax", ToTagMax);
}

void Bullet_Gravity::started() {
  if (const auto* collider = object().find<Collider>(); collider && collider->radius() > 0)
    ToTagMax = collider->radius();
}

void Bullet_Gravity::contactStay(const Contact& contact) {
  const auto grip = gripOn(contact.object);
  const Vec2 inwards = object().place() - contact.object.place();
  const float away = length(inwards);
  // The pull peaks halfway out: with radius 10 and strength 25 it adds 2.5 at distance 5, but 0.9
  // at 1 or 9.
  if (grip && away < ToTagMax) grip->body.velocity += inwards * (grip->strength / 25 * (ToTagMax - away) / ToTagMax);
}
