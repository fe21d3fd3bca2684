#include "combat/Bullet_SpeedDown.h"

#include "combat/Shots.h"
#include "combat/Sides.h"

COMPONENT(Bullet_SpeedDown);

void Bullet_SpeedDown::contactStay(const Contact& contact) {
  if (isFoesShot(Side::All, contact.object.tag()) && TagObj.add(contact.object)) launch(contact.object, 0);
}
