/*
 * Swallows harmful shots and leaves the strength of the latest blow in Bullet_Hp for a wall to
 * collect. Shots and arrows are dealt with once on entry, beams for as long as they touch.
 */
#include "combat/fields/Bullet_AThood.h"

#include "combat/Effects.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Arrow.h"
#include "combat/shots/Bullet_Laser.h"
#include "combat/shots/Shots.h"

COMPONENT(Bullet_AThood);

void Bullet_AThood::fields(Fields& f) {
  ShotGuard::fields(f);
  f("Name", Name);
  f("Rate", Rate);
}

bool Bullet_AThood::reactsTo(const Object& shot) const {
  // Rolled anew at each call, so a lasting beam is tested again and again.
  return isHarmfulShot(Name, shot.tag()) && randomInt(0, 100) <= Rate;
}

void Bullet_AThood::contactBegin(const Contact& contact) {
  Object& shot = contact.object;
  if (!reactsTo(shot) || (User_obj && (!shot.find<Hit_Obj>() || User_obj == shooterOf(shot)))) return;
  if (const int* strength = strengthOf(shot)) {
    // At least 1, because payForBlows passes over segments that stand at 0.
    Bullet_Hp = clamp(*strength, 1, kMostCount);
    endShot(shot);
  } else if (auto* arrow = shot.find<Bullet_Arrow>()) {
    Bullet_Hp = 1;
    arrow->Hit_on = true;
  } else {
    return;
  }
  AThood_Tip = true;
  Tip();
}

void Bullet_AThood::contactStay(const Contact& contact) {
  const Bullet_Laser* beam = beamToAnswer(contact);
  if (!beam || !reactsTo(contact.object)) return;
  Bullet_Hp = beam->BodySize;
  Tip();
}

void Bullet_AThood::Tip() {
  flash();
  if (Say) spawnAt(Say, *Say);
}
