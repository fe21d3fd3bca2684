#include "combat/fields/Bullet_Repel.h"

#include "combat/hit/RoleAttributes.h"

COMPONENT(Bullet_Repel);

void Bullet_Repel::started() {
  if (Speed <= 0) Speed = 4;
}

void Bullet_Repel::contactBegin(const Contact& contact) {
  const auto grip = gripOn(contact.object);
  if (grip && grip->stats.SuperArmor_value <= 0) push(*grip, contact.object.place() - object().place());
}
