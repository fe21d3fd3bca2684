#include "combat/fields/Bullet_Reflex.h"

#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Arrow.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"

COMPONENT(Bullet_Reflex);

void Bullet_Reflex::fields(Fields& f) {
  ShotGuard::fields(f);
  f("Tag_UserType", Tag_UserType);
  f("Reflex_Rate", Reflex_Rate);
  f("Reflex_TagHp", Reflex_TagHp);
  f("Reflex_Arrow", Reflex_Arrow);
  f("Only_Reflex_Laser", Only_Reflex_Laser);
  f("Reflex_DirectionalRepel", Reflex_DirectionalRepel);
  f("Reflex_Effect", Reflex_Effect);
}

void Bullet_Reflex::started() {
  if (!Reflex_Effect) Reflex_Effect = load("Prefabs/Reflex_Effect_obj");
}

bool Bullet_Reflex::reactsTo(const Object& shot) const {
  return isFoesShot(Tag_UserType, shot.tag()) && randomInt(0, 100) <= Reflex_Rate;
}

void Bullet_Reflex::contactBegin(const Contact& contact) {
  Object& shot = contact.object;
  if (Only_Reflex_Laser || !reactsTo(shot)) return;
  const Vec2 incoming = shot.up();
  if (auto* missile = shot.find<Bullet_Track>(); missile && missile->Bullet_Hp <= Reflex_TagHp) {
    missile->Reflex();
  } else if (auto* shell = shot.find<Bullet_Fly>(); shell && !shell->Penetrate && shell->Bullet_Hp <= Reflex_TagHp) {
    shell->Reflex();
  } else if (auto* arrow = shot.find<Bullet_Arrow>(); arrow && Reflex_Arrow) {
    arrow->Hit_on = true;
  } else {
    return;
  }
  Reflex_Tip = true;
  Tip(incoming);
  spawnAt(Reflex_Effect, shot);
}

void Bullet_Reflex::contactStay(const Contact& contact) {
  if (beamToAnswer(contact) && reactsTo(contact.object)) Tip(contact.object.up());
}

void Bullet_Reflex::Tip(Vec2 DirectionalRepel) {
  flash();
  spawnAt(Say, object());
  if (!Reflex_DirectionalRepel || !User_obj) return;
  if (Body* body = dynamicBodyOf(*User_obj)) body->velocity += DirectionalRepel * 0.1f;
  if (User_obj != Game::Player_obj) return;
  ShakeCamera::tremble(50, 0.1f);
  if (const auto* stats = User_obj->find<RoleAttributes>(); stats && stats->BeHit_On) return;
  Game::BulletTime_on = true;
  Game::BulletTime = 0.5f;
}
