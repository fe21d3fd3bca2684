#include "combat/shots/Bullet_Laser.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/fields/Bullet_AThood.h"
#include "combat/fields/Bullet_DirectionalRepel.h"
#include "combat/fields/Bullet_Reflex.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Effect_LaserHit.h"
#include "combat/shots/Shots.h"
#include "core/Pacing.h"

COMPONENT(Bullet_Laser);

namespace {

constexpr float kLongest = 100;

std::string sparkOfColour(int colour) {
  constexpr const char* kNames[] = {"Blue", "Red", "Yellow", "Green", "Black", "Purple"};
  return join("Effect_LaserHit_", kNames[colour >= 1 && colour <= 5 ? colour : 0]);
}

}  // namespace

void Bullet_Laser::fields(Fields& f) {
  f("User_obj", User_obj);
  f("BodySize", BodySize);
  f("Penetrate", Penetrate);
  f("ToSky", ToSky);
  f("Range", Range);
  f("maxDist", maxDist);
  f("IsStart", IsStart);
  f("Child_obj", Child_obj);
  f("Effect_obj", Effect_obj);
  f("Other_Effect_obj", Other_Effect_obj);
  f("Effect_StartObj", Effect_StartObj);
  f("ShowByDistance", ShowByDistance);
  f("Color", Color);
  f("Effect_EndObj", Effect_EndObj);
}

void Bullet_Laser::Input(Ref<Object> user, int weight, bool penetrate) {
  User_obj = user;
  BodySize = weight;
  Penetrate = penetrate;
}

void Bullet_Laser::started() {
  if (Range <= 0) Range = kLongest;
  showMuzzleGlow(IsStart);
}

void Bullet_Laser::frame() {
  if (const auto* carrier = object().find<Hit_Obj>()) ToSky = carrier->ToSky;
  measure();
  IsFiring = true;
  stretch();
  if (Distance <= ShowByDistance) showMuzzleGlow(false);
}

void Bullet_Laser::disabled() {
  destroy(Child_obj_Tag);
  destroy(Effect_EndObj_Fire);
}

void Bullet_Laser::measure() {
  const Object& self = object();
  const Vec2 end = self.place() + self.up() * std::min(Range, float(maxDist));
  for (const RayHit& hit : castRayAll(self.place(), end, {.startInside = IsStart})) {
    Object& obstacle = *hit.object;
    // A reflected beam starts on its mirror.
    if (User_obj == obstacle || &obstacle == &self || (!IsStart && hit.distance < 0.02f)) continue;
    const auto* mirror = obstacle.find<Bullet_Reflex>();
    const bool bends = mirror && mirror->Reflex_BodySize >= BodySize && isOthers(mirror->User_obj);
    if (!bends && !isStoppedBy(obstacle) && !(wearsDown(obstacle) && BodySize <= 1)) continue;

    Hit_Pos = hit.point;
    Distance = hit.distance;
    if (bends) return reflect(hit.normal);
    destroy(Child_obj_Tag);
    return Instantiate_Effect_EndObj();
  }
  Hit_Pos = {};
  Distance = clamp(Range, 0, kLongest);
  destroy(Child_obj_Tag);
  destroy(Effect_EndObj_Fire);
}

bool Bullet_Laser::isOthers(Ref<Object> owner) const { return !User_obj || User_obj != owner; }

bool Bullet_Laser::isStoppedBy(const Object& obstacle) const {
  const auto* shield = obstacle.find<Bullet_AThood>();
  if (shield && shield->Reflex_BodySize >= BodySize && isOthers(shield->User_obj)) return true;
  if (const auto* stats = obstacle.find<RoleAttributes>()) {
    const bool isCarcass = stats->Hp < 1 && obstacle.tag() != Tag::Scene;
    return !isCarcass && !stats->IsImmune_Hit && !stats->IsHide && !stats->IsHideInWater &&
           stats->BodySize >= BodySize && stats->IsInSky == ToSky;
  }
  if (const auto* beam = obstacle.find<Bullet_Laser>()) {
    return beam->BodySize >= BodySize && beam->User_obj != User_obj && beam->ToSky == ToSky &&
           obstacle.tag() != object().tag();
  }
  return obstacle.tag() == Tag::Scene && BodySize <= 4 && !Penetrate && !ToSky;
}

bool Bullet_Laser::wearsDown(Object& shot) {
  const auto *own = object().find<Hit_Obj>(), *theirs = shot.find<Hit_Obj>();
  int* strength = strengthOf(shot);
  if (!own || !theirs || !strength || own->Tag_UserType == theirs->Tag_UserType || theirs->ToSky != ToSky) return false;
  if (hasPassed(Intercept_CD, own->Fixed_TimerMax)) *strength = clampCount(std::int64_t(*strength) - BodySize);
  return true;
}

void Bullet_Laser::reflect(Vec2 normal) {
  destroy(Effect_EndObj_Fire);
  const float rest = Range - Distance;
  if (Distance < 1 || rest <= 0) return destroy(Child_obj_Tag);
  if (!Child_obj_Tag && Child_obj) spawnReflection();
  if (!Child_obj_Tag) return;
  const Vec2 way = object().up();
  Child_obj_Tag->pose(Hit_Pos, heading({}, way - normal * (2 * dot(way, normal))));
  Child_obj_Tag->get<Bullet_Laser>().Range = rest;
}

// A reflected beam is nobody's: it hurts and pushes every side.
void Bullet_Laser::spawnReflection() {
  Object& beam = instantiate(*Child_obj, Hit_Pos, object().angle());
  Child_obj_Tag = beam;
  beam.parent(Effect_obj ? Effect_obj->parent() : nullptr);
  beam.get<Bullet_Laser>().IsStart = false;
  if (auto* carrier = beam.find<Hit_Obj>()) {
    carrier->User_obj = nullptr;
    carrier->Tag_UserType = Side::All;
    beam.tag(Tag::AllHit);
  }
  if (auto* push = beam.find<Bullet_DirectionalRepel>()) push->Name = Side::All;
}

void Bullet_Laser::stretch() {
  const auto ownLength = [this](const Object& part) { return Distance / std::max(std::abs(part.scale().y), 0.001f); };
  const auto draw = [&](const Ref<Object>& part) {
    auto* line = part ? part->find<Line>() : nullptr;
    if (!line) return;
    line->local = true;
    line->between({}, {0, ownLength(*part)});
  };
  draw(Effect_obj);
  for (const Ref<Object>& part : Other_Effect_obj) draw(part);

  auto* collider = object().find<Collider>();
  const float reach = ownLength(object());
  if (!collider || collider->box().x <= 0 || collider->box().y == reach + 0.1f) return;
  collider->offset({0, reach / 2});
  collider->box({collider->box().x, reach + 0.1f});
}

void Bullet_Laser::showMuzzleGlow(bool shown) {
  for (const Ref<Object>& glow : Effect_StartObj)
    if (glow) glow->activate(shown);
}

void Bullet_Laser::Instantiate_Effect_EndObj() {
  if (BodySize < 2 || Hit_Pos == Vec2{} || frameTime() == 0) return;
  const float angle = object().angle();
  if (hasPassed(Effect_EndObj_cd, 0.2f)) {
    Effect_EndObj_cd = float(randomInt(0, 15)) / 10;
    if (!Effect_EndObj) Effect_EndObj = load(sparkOfColour(Color));
    if (auto* spark = instantiate(*Effect_EndObj, Hit_Pos, angle).find<Effect_LaserHit>()) spark->BodySize = BodySize;
  }
  if (BodySize < 3) return;
  if (!Effect_EndObj_Fire) Effect_EndObj_Fire = spawnPrefab(sparkOfColour(Color) + "_Fire", Hit_Pos);
  Effect_EndObj_Fire->pose(Hit_Pos, angle);
}
