/*
 * Knocks units along the field's up direction as they enter, then spins them from a store in
 * RotSpeed that shrinks with each one.
 */
#include "combat/fields/Bullet_DirectionalRepel.h"

#include "combat/hit/RoleAttributes.h"

COMPONENT(Bullet_DirectionalRepel);

void Bullet_DirectionalRepel::fields(Fields& f) {
  ForceField::fields(f);
  f("RotSpeed", RotSpeed);
}

void Bullet_DirectionalRepel::contactBegin(const Contact& contact) {
  RotSpeed = clamp(RotSpeed, 0, 10);
  if (Name == "PlayerOnly" && contact.object.tag() == Tag::Player) return;
  const auto grip = gripOn(contact.object);
  if (!grip || grip->stats.SuperArmor_value > 0) return;
  push(*grip, object().up());
  if (RotSpeed != 0) spin(*grip);
}

void Bullet_DirectionalRepel::spin(const Grip& grip) {
  const RoleAttributes& stats = grip.stats;
  // What is left serves the next unit too: a machine of size 4 turns 10 into 5, then 1.25.
  if (stats.IsMechanics) RotSpeed /= 2;
  if (stats.BodySize > 0) RotSpeed /= float(stats.BodySize);
  // A small unit that is no machine uses up the rest, so later ones are not spun.
  if (!stats.IsMechanics && stats.BodySize <= 2) RotSpeed = 0;
  grip.body.freezeRotation = grip.body.freezePosition = false;
  grip.body.addTorqueImpulse(HalfAngle::of(stats.object().angle()).z + RotSpeed * (float(randomInt(0, 2)) - 0.5f));
}
