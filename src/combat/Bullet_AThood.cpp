/*
 * Stops hostile shots at a shield and leaves the strength of the blow in Bullet_Hp for its owner
 * to read. Shots and arrows count once, on first contact, while a beam counts again and again as
 * long as it touches.
 */
#include "combat/Bullet_AThood.h"

#include "combat/Bullet_Arrow.h"
#include "combat/Bullet_Laser.h"
#include "combat/Effects.h"
#include "combat/Hit_Obj.h"
#include "combat/Shots.h"
#include "core/Pacing.h"

COMPONENT(Bullet_AThood);

void Bullet_AThood::fields(Fields& f) {
  f("User_obj", User_obj);
  f("Name", Name);
  f("Rate", Rate);
  f("Reflex_BodySize", Reflex_BodySize);
  f("tip_an", tip_an);
  f("Say", Say);
}

bool Bullet_AThood::reactsTo(const Object& shot) const {
  return isHarmfulShot(Name, shot.tag()) && randomInt(0, 100) <= Rate;
}

void Bullet_AThood::contactBegin(const Contact& contact) {
  Object& shot = contact.object;
  if (!reactsTo(shot) || (User_obj && (!shot.find<Hit_Obj>() || User_obj == shooterOf(shot)))) return;
  if (const int* strength = strengthOf(shot)) {
    // The strength is read through a pointer, so it is copied before the shot is ended. It counts
    // as at least 1.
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
  const auto* beam = contact.object.find<Bullet_Laser>();
  // While tip_on is set, for about 0.1 s after a blow, a beam costs nothing more.
  if (!beam || tip_on || (User_obj && User_obj == beam->User_obj) || !reactsTo(contact.object)) return;
  Bullet_Hp = beam->BodySize;
  Tip();
}

void Bullet_AThood::Tip() {
  tip_on = true;
  playState(tip_an, "AThood");
  if (Say) spawnAt(Say, *Say);
}

void Bullet_AThood::lateFrame() {
  if (tip_on && hasPassed(tip_cd, 0.1f)) tip_on = false;
}
