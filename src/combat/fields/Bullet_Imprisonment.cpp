#include "combat/fields/Bullet_Imprisonment.h"

#include "combat/Effects.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Fly.h"
#include "core/Game.h"

COMPONENT(Bullet_Imprisonment);

void Bullet_Imprisonment::fields(Fields& f) {
  f("IsGetTagBySelf", IsGetTagBySelf);
  f("Name", Name);
  f("CanToSky", CanToSky);
  f("IsOnlyFloor", IsOnlyFloor);
  f("GetBodySize", GetBodySize);
  f("timer", timer);
  f("Tag_obj", Tag_obj);
  f("Pos_obj", Pos_obj);
  f("An_obj", An_obj);
  f("IsDestroyBy_HitObj_on", IsDestroyBy_HitObj_on);
  f("Baozha_ByDestroy_obj", Baozha_ByDestroy_obj);
}

void Bullet_Imprisonment::started() {
  if (GetBodySize < 1) GetBodySize = 2;
  if (timer <= 0) timer = 30;
}

void Bullet_Imprisonment::contactStay(const Contact& contact) {
  const std::string& tag = contact.object.tag();
  if (Tag_obj || !IsGetTagBySelf || !isUnitTag(tag)) return;
  if (Name != Side::All && Name != (tag == Tag::Npc ? Side::Apc : Side::Npc)) return;
  const auto* stats = contact.object.find<RoleAttributes>();
  if (!stats || stats->IsInSky != CanToSky || stats->IsCaught || stats->IsImmuneCaught) return;
  Tag_obj = contact.object;
  timer /= 3;
}

void Bullet_Imprisonment::lateFrame() {
  playState(An_obj, Tag_obj ? "on" : "Wait");
  if (Tag_obj) hold();
  if (!Tag_obj && IsDestroyBy_HitObj_on) flyEmpty();
}

void Bullet_Imprisonment::hold() {
  auto* stats = Tag_obj->find<RoleAttributes>();
  if (Game::InTown || (stats && (stats->IsImmuneCaught || stats->BodySize > GetBodySize))) {
    Tag_obj = nullptr;
  } else {
    Tag_obj->place((Pos_obj ? *Pos_obj : object()).place());
    if (stats) stats->Debuff_TankNoDown(3);
  }
  if (stats) stats->IsCaught = true;  // last, because every change of status clears it
}

void Bullet_Imprisonment::flyEmpty() {
  const auto* flight = object().find<Bullet_Fly>();
  if (!flight) return;
  if (flight->IsRangeMax) destroy(*this);
  if (auto* carrier = object().find<Hit_Obj>()) carrier->Atk_Value = 0;
}

void Bullet_Imprisonment::step() {
  if (timer > 0) timer -= frameTime();
  if (timer > 0 || !IsGetTagBySelf) return;
  spawnAt(Baozha_ByDestroy_obj, object());
  destroy(object());
}
