#include "combat/shots/Bullet_Fly.h"

#include "combat/Effects.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Track.h"
#include "combat/shots/Shots.h"
#include "core/Game.h"
#include "hud/UI_fire.h"

COMPONENT(Bullet_Fly);

void Bullet_Fly::fields(Fields& f) {
  f("Tag_UserType", Tag_UserType);
  f("ToSky", ToSky);
  f("Penetrate", Penetrate);
  f("Bullet_Hp", Bullet_Hp);
  f("Speed", Speed);
  f("Range", Range);
  f("Boom_ByHit", Boom_ByHit);
  f("IsAir", IsAir);
  f("Effect_baozha", Effect_baozha);
  f("Bullet_obj", Bullet_obj);
  f("OtherBullet_Value", OtherBullet_Value);
  f("OtherBullet_Range", OtherBullet_Range);
  f("otherCsys", otherCsys);
  f("Boom_addOther_obj", Boom_addOther_obj);
  f("ByIsRangeMaxButNotHitOn_addOther_obj", ByIsRangeMaxButNotHitOn_addOther_obj);
  f("Effect_Follow_obj", Effect_Follow_obj);
  f("IsNoDestroy", IsNoDestroy);
  f("Destroy_ByIsRangeMax", Destroy_ByIsRangeMax);
  f("Destroy_ByIsInScene", Destroy_ByIsInScene);
  f("Stop_ByHitOn", Stop_ByHitOn);
  f("Boom_ByTagDistance", Boom_ByTagDistance);
}

void Bullet_Fly::Input(const std::string& side, bool toSky, bool penetrate, int strength, float speed, float range,
                       bool boomByHit) {
  Tag_UserType = side;
  tagShot(object(), side);
  Bullet_Hp = strength;
  IsAir = strength < 1;
  ToSky = toSky;
  Penetrate = toSky || penetrate;
  Speed = speed;
  Range = range > 0 ? range : 100;
  Boom_ByHit = boomByHit;
}

void Bullet_Fly::started() {
  Start_RotZ = object().localAngle();
  Start_pos = object().place();
  Hit_on = false;
  launch(object(), Speed);
}

void Bullet_Fly::lateFrame() {
  if (Game::InTown && !IsNoDestroy) destroy(object());
  if (Bullet_Hp < 1 && !Penetrate && !IsAir && !Hit_on) {
    Bullet_Hp = 0;
    Hit_on = true;
  }
  if (Boom_ByTagDistance > 0 && !Hit_on) checkFuse();
  if (Object* trail = Effect_Follow_obj.get()) {
    if (trail->parent() == &object()) trail->parent(object().parent());
    trail->pose(object().place(), object().angle());
  }
}

void Bullet_Fly::checkFuse() {
  const Object& self = object();
  const auto* carrier = self.find<Hit_Obj>();
  if (!carrier) return;
  for (const RayHit& hit :
       castRayAll(self.place(), self.place() + self.up() * Boom_ByTagDistance, {.startInside = true})) {
    const auto* stats = hit.object->find<RoleAttributes>();
    if (stats && stats->Hp > 0 && !stats->IsImmune_Hit && carrier->User_obj != hit.object) Hit_on = true;
  }
}

void Bullet_Fly::step() {
  if (UI_fire::UI_open) return;
  if (squaredLength(object().place() - Start_pos) > Range * Range) IsRangeMax = true;
  if (!IsRangeMax && !Hit_on) return;

  if (Stop_ByHitOn) launch(object(), 0);
  if (!IsNoDestroy && (!Destroy_ByIsRangeMax || IsRangeMax)) destroy(object());
  if (!IsNoDestroy && Destroy_ByIsInScene && IsInScene) destroy(object(), 0.1f);
  if (!std::exchange(Boom_on, true)) burst();
}

void Bullet_Fly::burst() {
  const Object& self = object();
  if (!Boom_ByHit || Hit_on) spawnAt(Effect_baozha, self);
  if (Bullet_obj) scatterFragments();
  for (const Ref<Object>& extra : Boom_addOther_obj) spawnAt(extra, self);
  if (!Hit_on) spawnAt(ByIsRangeMaxButNotHitOn_addOther_obj, self);
}

void Bullet_Fly::scatterFragments() {
  const Object& self = object();
  if (OtherBullet_Value > 0 && OtherBullet_Range > 0) {
    const auto scatter = [this] { return 0.3f * randomFloat(-OtherBullet_Range, OtherBullet_Range); };
    for (int i = 0; i < OtherBullet_Value; ++i)
      instantiate(*Bullet_obj, self.place() + Vec2{scatter(), scatter()}, self.angle());
    return;
  }
  if (otherCsys.empty()) spawnAt(Bullet_obj, self);
  for (const Ref<Object>& point : otherCsys)
    if (point) spawnAt(Bullet_obj, *point);
}

void Bullet_Fly::contactBegin(const Contact& contact) { contactStay(contact); }

void Bullet_Fly::contactStay(const Contact& contact) {
  Object& other = contact.object;
  if (other.tag() == Tag::Land) return;
  if (isFoesShot(sideOfShot(object().tag()), other.tag()) && TagValue.add(other)) duel(other);
  if (!isWallFor(other, Penetrate || ToSky)) return;
  Hit_on = IsInScene = true;
  launch(object(), 0);
}

void Bullet_Fly::duel(Object& other) {
  const auto *own = object().find<Hit_Obj>(), *theirs = other.find<Hit_Obj>();
  if (own && theirs && own->IsInWater != theirs->IsInWater) return;
  if (auto* shell = other.find<Bullet_Fly>();
      shell && shell->ToSky == ToSky && shell->IsAir == IsAir && !shell->Penetrate)
    tradeStrength(Bullet_Hp, shell->Bullet_Hp);
  if (auto* missile = other.find<Bullet_Track>(); missile && missile->ToSky == ToSky && !IsAir)
    tradeStrength(Bullet_Hp, missile->Bullet_Hp);
}

void Bullet_Fly::Reflex() {
  if (Penetrate) return;
  Object& self = object();
  Start_pos = self.place();
  self.localAngle(Start_RotZ - float(randomInt(160, 200)));
  launch(object(), Speed * 0.5f);
  TagValue.clear();

  const std::string& side = oppositeSide(sideOfShot(self.tag()));
  if (side.empty()) return;
  Tag_UserType = side;
  tagShot(self, side);
  if (auto* carrier = self.find<Hit_Obj>()) {
    carrier->User_obj = nullptr;
    carrier->Tag_UserType = side;
  }
}
