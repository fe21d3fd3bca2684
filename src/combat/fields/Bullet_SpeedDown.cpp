#include "combat/fields/Bullet_SpeedDown.h"

#include "combat/aim/Sides.h"
#include "combat/shots/Shots.h"

COMPONENT(Bullet_SpeedDown);

void Bullet_SpeedDown::contactStay(const Contact& contact) {
  if (isFoesShot(Side::All, contact.object.tag()) && TagObj.add(contact.object)) launch(contact.object, 0);
}
