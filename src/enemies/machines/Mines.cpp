#include "enemies/machines/Mines.h"

#include "combat/Buff_EarthquakeUp.h"
#include "combat/Hit_Obj.h"
#include "combat/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/sound.h"

COMPONENT(Npc_dilei);
COMPONENT(Npc_BubbleBomb);

void Npc_dilei::fields(Fields& f) {
  f("Npc_an", Npc_an);
  f("baozha", baozha);
  f("Atk", Atk);
  f("TimeMax", TimeMax);
  f("ValueByOther", ValueByOther);
}

void Npc_dilei::started() {
  muteFuse(true);
  if (Atk < 1) Atk = 1200;
  if (TimeMax <= 0) TimeMax = 1.5f;
}

void Npc_dilei::contactStay(const Contact& contact) {
  if (on || !isPartyTag(contact.object.tag())) return;
  const RoleAttributes* stats = contact.object.find<RoleAttributes>();
  on = stats && !stats->IsInSky && !contact.object.find<Buff_EarthquakeUp>();
}

void Npc_dilei::step() {
  if (Game::ActionStop || !on || object().isDoomed()) return;
  if (Npc_an) Npc_an->play("fire");
  muteFuse(false);
  if (!hasPassed(timer, TimeMax)) return;

  if (!ValueByOther) baozha->get<Hit_Obj>().Input(object(), Side::Npc, nullptr, false, Atk, 50, false, false, false, 0);
  instantiate(*baozha, object().place(), object().angle());
  destroy(object());
}

void Npc_dilei::muteFuse(bool mute) {
  if (Sound* fuse = object().find<Sound>()) fuse->mute = mute;
}

void Npc_BubbleBomb::fields(Fields& f) {
  f("Npc_an", Npc_an);
  f("Effect_baozha", Effect_baozha);
  f("Effect_dead", Effect_dead);
}

void Npc_BubbleBomb::created() { Effect_baozha = ownTemplate(*Effect_baozha, *this); }

void Npc_BubbleBomb::started() {
  Hit_Obj& burst = Effect_baozha->get<Hit_Obj>();
  burst.Input(object(), Side::All, nullptr, false, 1500, 50, false, false, false, 0);
  burst.InputDeBuff_Engine(5);
  burst.InputDeBuff_Move(5, 0.4f, "BubbleBomb", 0);
  burst.InputDeBuff_Poison(5, 300, "BubbleBomb");

  RoleAttributes& stats = object().get<RoleAttributes>();
  stats.Input(UnitKind::Npc, "--", "", 1000, false, false, false, false, 5, 0, 0, 0, 0);
  stats.IsScene = true;
}

void Npc_BubbleBomb::contactBegin(const Contact& contact) {
  if (isPartyTag(contact.object.tag())) on = true;
}

void Npc_BubbleBomb::step() {
  if (Game::ActionStop || object().isDoomed()) return;
  if (!on) {
    on = object().get<RoleAttributes>().Hp < 1;
    return;
  }
  Npc_an->speed = 3;
  if (!hasPassed(timer, 0.5f)) return;

  instantiate(*Effect_baozha, object().place(), object().angle());
  instantiate(*Effect_dead, object().place(), object().angle());
  destroy(object());
}
