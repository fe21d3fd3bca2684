/*
 * Lets mines wait for a victim, burn a fuse and blow up. LandMine holds the common course: a
 * contact sets on, step counts the fuse down, then calls blowUp and destroys the object. The two
 * land mines supply only whom they wait for and what the blast carries. The bubble bomb follows a
 * similar course of its own, and losing its Hp lights it too.
 */
#include "enemies/machines/Mines.h"

#include "combat/hit/Buff_EarthquakeUp.h"
#include "core/Game.h"
#include "engine/sound.h"
#include "units/Fighter.h"

COMPONENT(Npc_dilei);
COMPONENT(Apc_dilei);
COMPONENT(Npc_BubbleBomb);

void LandMine::fields(Fields& f) {
  f("Npc_an", Npc_an);
  f("baozha", baozha);
  f("Atk", Atk);
  f("TimeMax", TimeMax);
}

void LandMine::validate(Problems& problems) {
  // The animator is optional, but one that is set must have the state that step plays.
  problems.require(!Npc_an || Npc_an->has("fire"), "an animator lacks the state fire");
}

void LandMine::started() {
  muteFuse(true);
  // An Atk below 1 or a TimeMax of 0 or less counts as not set and gets a default.
  if (Atk < 1) Atk = 1200;
  if (TimeMax <= 0) TimeMax = 1.5f;
}

void LandMine::contactStay(const Contact& contact) {
  // Once lit, the mine ignores further contacts, and the victim's leaving does not put the fuse
  // out.
  if (on || !liesInWaitFor(contact.object.tag())) return;
  const RoleAttributes* stats = contact.object.find<RoleAttributes>();
  // Whoever has no RoleAttributes, is in the sky or carries a Buff_EarthquakeUp does not set it
  // off.
  on = stats && !stats->IsInSky && !contact.object.find<Buff_EarthquakeUp>();
}

void LandMine::step() {
  // A pause holds the fuse where it is, and a mine already marked for destruction cannot go off
  // twice.
  if (Game::ActionStop || !on || object().isDoomed()) return;
  if (Npc_an) Npc_an->play("fire");
  muteFuse(false);
  if (!hasPassed(timer, TimeMax)) return;
  blowUp();
  destroy(object());
}

void LandMine::muteFuse(bool mute) {
  if (Sound* fuse = object().find<Sound>()) fuse->mute = mute;
}

void Npc_dilei::fields(Fields& f) {
  LandMine::fields(f);
  f("ValueByOther", ValueByOther);
}

void Npc_dilei::validate(Problems& problems) {
  LandMine::validate(problems);
  problems.require(bool(baozha), "it needs a baozha");
}

bool Npc_dilei::liesInWaitFor(const std::string& tag) const { return isPartyTag(tag); }

void Npc_dilei::blowUp() {
  Object& blast = instantiate(*baozha, object().place(), object().angle());
  // With ValueByOther set, the blast is still made but gets no values from this mine.
  if (!ValueByOther) Payload{}.arm(blast, {.user = object(), .side = Side::Npc, .attack = Atk, .crit = 50});
}

void Apc_dilei::fields(Fields& f) {
  LandMine::fields(f);
  f("baozha2", baozha2);
}

bool Apc_dilei::liesInWaitFor(const std::string& tag) const { return tag == Tag::Npc; }

void Apc_dilei::blowUp() {
  const Shooter mine{.user = object(), .side = Side::Apc, .attack = Atk, .crit = 50, .penetrate = true};
  // Either blast may be unset and is then skipped.
  for (const Ref<Object>& blast : {baozha, baozha2})
    if (blast) Payload{}.arm(instantiate(*blast, object().place(), object().angle()), mine);
}

void Npc_BubbleBomb::fields(Fields& f) {
  f("Npc_an", Npc_an);
  f("Effect_baozha", Effect_baozha);
  f("Effect_dead", Effect_dead);
}

void Npc_BubbleBomb::started() {
  RoleAttributes& stats = object().get<RoleAttributes>();
  applyStats(stats);
  stats.IsScene = true;
}

void Npc_BubbleBomb::contactBegin(const Contact& contact) {
  if (isPartyTag(contact.object.tag())) on = true;
}

void Npc_BubbleBomb::step() {
  if (Game::ActionStop || object().isDoomed()) return;
  if (!on) {
    // The fuse starts to count only in the step after this one.
    on = object().get<RoleAttributes>().Hp < 1;
    return;
  }
  Npc_an->speed = 3;
  if (!hasPassed(timer, 0.5f)) return;

  Effect_baozha.release({.user = object(), .side = Side::All, .name = "BubbleBomb"}, object());
  instantiate(*Effect_dead, object().place(), object().angle());
  destroy(object());
}
