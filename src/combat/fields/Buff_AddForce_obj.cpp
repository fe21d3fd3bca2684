/*
 * Launches movable bodies along the field's up direction as they enter.
 */
#include "combat/fields/Buff_AddForce_obj.h"

#include "combat/aim/Sides.h"

COMPONENT(Buff_AddForce_obj);

void Buff_AddForce_obj::fields(Fields& f) { f("Value", Value); }

void Buff_AddForce_obj::contactBegin(const Contact& contact) {
  if (!isMovedByField(Side::All, contact.object.tag())) return;
  // Replaces the old velocity; a mass of 500 turns 15 into 7.5.
  if (Body* body = dynamicBodyOf(contact.object)) body->velocity = object().up() * (Value / (body->mass / 500 + 1));
}
