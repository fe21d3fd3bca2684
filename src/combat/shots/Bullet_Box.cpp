#include "combat/shots/Bullet_Box.h"

#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

COMPONENT(Bullet_Box);

void Bullet_Box::fields(Fields& f) {
  f("BoxOrHit", BoxOrHit);
  f("Name", Name);
  f("ToSky", ToSky);
  f("Effect_baozha", Effect_baozha);
  f("Effect_2_HitBox", Effect_2_HitBox);
  f("Dead_timer", Dead_timer);
  f("Dilei_on", Dilei_on);
  f("Dilei_timer", Dilei_timer);
  f("Dilei_an", Dilei_an);
}

void Bullet_Box::enabled() { Hit_on = false; }

void Bullet_Box::started() {
  if (BoxOrHit == Blast || BoxOrHit == RepeatingBlast) spawnAt(Effect_baozha, object());
  if (BoxOrHit == PressureMine) mute(true);
}

void Bullet_Box::mute(bool muted) {
  if (auto* voice = object().find<Sound>()) voice->mute = muted;
}

void Bullet_Box::frame() {
  if (UI_fire::UI_open) return;
  if (Hit_on || (Game::InTown && BoxOrHit != Zone && BoxOrHit != Repeater)) destroy(object());
}

void Bullet_Box::step() {
  if (UI_fire::UI_open) return;
  const bool ages = BoxOrHit == Blast || BoxOrHit == RepeatingBlast || BoxOrHit == ContactMine;
  const bool repeats = BoxOrHit == RepeatingBlast || BoxOrHit == Repeater;
  if (BoxOrHit == Zone && hasPassed(Fixed_Timer, 0.3f)) TagValue.clear();
  if (ages && hasPassed(timer, Dead_timer)) Hit_on = true;
  if (repeats && hasPassed(BoxOrHit_2_CD, 0.2f)) spawnAt(Effect_2_HitBox, object());
  if (BoxOrHit == PressureMine && Dilei_on) burnFuse();
}

void Bullet_Box::burnFuse() {
  playState(Dilei_an, "fire");
  mute(false);
  Dilei_timer -= frameTime();
  if (Dilei_timer > 0) return;
  spawnAt(Effect_baozha, object());
  destroy(object());
}

bool Bullet_Box::reactsTo(const std::string& tag) const {
  if (Name == Side::Player) return tag == Tag::Npc || tag == Tag::Apc || tag == Tag::Scene;
  return (Name == Side::Npc || Name == Side::Apc || Name == Side::All) && (isUnitTag(tag) || tag == Tag::Scene);
}

void Bullet_Box::contactBegin(const Contact& contact) { contactStay(contact); }

void Bullet_Box::contactStay(const Contact& contact) {
  Object& other = contact.object;
  if (Hit_on) return;
  if (BoxOrHit == ContactMine && (reactsTo(other.tag()) || other.tag() == Tag::Scene)) Hit_on = true;
  if (BoxOrHit == Zone && reactsTo(other.tag()) && TagValue.add(other)) spawnAt(Effect_baozha, object());
  if (BoxOrHit != PressureMine || Name != Side::All || !reactsTo(other.tag())) return;
  const auto* stats = other.find<RoleAttributes>();
  if (stats && !stats->IsInSky && !other.find<Buff_EarthquakeUp>()) Dilei_on = true;
}
