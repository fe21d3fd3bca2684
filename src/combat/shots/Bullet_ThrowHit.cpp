#include "combat/shots/Bullet_ThrowHit.h"

#include "combat/aim/Sides.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"

COMPONENT(Bullet_ThrowHit);

void Bullet_ThrowHit::fields(Fields& f) {
  f("User_obj", User_obj);
  f("HitTag", HitTag);
  f("AtkValue", AtkValue);
}

void Bullet_ThrowHit::started() {
  StartTag = object().tag();
  if (object().find<Hit_Obj>()) return;
  auto& carrier = object().add<Hit_Obj>();
  carrier.Input(User_obj, HitTag, nullptr, false, AtkValue, 30, false, false, false, 0);
  carrier.Effect_BeHit_obj = load("Prefabs/baozha1");
}

void Bullet_ThrowHit::step() {
  Object& self = object();
  auto* carrier = self.find<Hit_Obj>();
  if (Game::ActionStop || !carrier || !(hasPassed(timer, 1) || carrier->Hit_tip)) return;
  destroy(*carrier);
  destroy(*this);
  if (isShotTag(self.tag())) self.tag(StartTag);  // else it has been left or has died in its flight
  auto* stats = self.find<RoleAttributes>();
  if (stats && !(StartTag == Tag::Apc && HitTag == Side::Apc)) stats->HpDown(AtkValue, 30, false, false, nullptr, 0);
}

void hurl(Object& victim, Object& giant) {
  Body* body = victim.find<Body>();
  if (!body || body->kind != Body::Kind::Dynamic) return;
  body->velocity = giant.up() * (20 / (body->mass / 500 + 1));
  if (victim.find<Bullet_ThrowHit>()) return;
  auto& flight = victim.add<Bullet_ThrowHit>();
  flight.User_obj = giant;
  flight.AtkValue = toInt(body->mass * 5 + 10000);
}
