#include "combat/shots/Bullet_Arrow.h"

#include "combat/Effects.h"
#include "combat/fields/Bullet_DirectionalRepel.h"
#include "combat/hit/Buff_TagValue.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Shots.h"
#include "core/Pacing.h"

COMPONENT(Bullet_Arrow);

void Bullet_Arrow::fields(Fields& f) {
  f("User_obj", User_obj);
  f("Name", Name);
  f("Speed", Speed);
  f("Range", Range);
  f("ToSky", ToSky);
  f("TagValue_Max", TagValue_Max);
  f("Baozha_obj", Baozha_obj);
  f("Get_effect_obj", Get_effect_obj);
  f("DestroyByGetTag_obj", DestroyByGetTag_obj);
}

void Bullet_Arrow::Input(Ref<Object> user, const std::string& kind, bool toSky, float range) {
  User_obj = user;
  Name = kind;
  ToSky = toSky;
  Range = range;
}

void Bullet_Arrow::started() {
  Start_pos = object().place();
  launch(object(), Speed);
}

void Bullet_Arrow::contactBegin(const Contact& contact) { contactStay(contact); }

void Bullet_Arrow::contactStay(const Contact& contact) {
  Object& target = contact.object;
  const std::string& tag = target.tag();
  if (!CanGet_on || Hit_on || User_obj == target) return;
  const auto* stats = target.find<RoleAttributes>();
  if (stats && stats->IsInSky != ToSky) return;
  const bool isCarcass = stats && stats->Hp < 1;  // it has the edge's tag
  const bool isEdge = tag == Tag::SceneEdge && !contact.other.trigger() && !isCarcass;
  if (isUnitTag(tag) || tag == Tag::Scene || isEdge) stickIn(target);
}

void Bullet_Arrow::stickIn(Object& target) {
  Object& self = object();
  Tag_obj = target;
  CanGet_on = false;
  auto* tally = target.find<Buff_TagValue>();
  ++(tally ? *tally : target.add<Buff_TagValue>()).TagValue[Name];

  v3 = rideOn(self, target);
  if (auto* collider = self.find<Collider>()) destroy(*collider);
  if (auto* push = self.find<Bullet_DirectionalRepel>()) destroy(*push);
  destroy(DestroyByGetTag_obj);
  spawnAt(Get_effect_obj, self);
}

void Bullet_Arrow::step() {
  if (!Tag_obj) {
    if (hasPassed(DestroyTimer, 2) || Hit_on || distance(Start_pos, object().place()) >= Range) destroy(object());
    return;
  }
  if (hasPassed(timer, 1)) slowTarget();
  if (!hasPassed(DestroyTimer, 20)) return;
  if (auto* tally = Tag_obj->find<Buff_TagValue>(); tally && tally->TagValue[Name] > 0) --tally->TagValue[Name];
  explode();
}

void Bullet_Arrow::slowTarget() {
  auto* stats = Tag_obj->find<RoleAttributes>();
  if (!stats || stats->IsMechanics || stats->BodySize > 2) return;
  auto* tally = Tag_obj->find<Buff_TagValue>();
  const int arrows = tally ? tally->TagValue[Name] : 1;
  stats->Debuff_Move((stats->BodySize <= 1 ? 0.3f : 0.1f) * float(arrows), 1.5f, false, false, Name, 0);
}

void Bullet_Arrow::lateFrame() {
  auto* tally = Tag_obj ? Tag_obj->find<Buff_TagValue>() : nullptr;
  if (!tally) return;
  object().localPlace(v3);
  if (tally->TagValue[Name] < TagValue_Max) return;
  tally->spent = true;
  explode();
}

void Bullet_Arrow::explode() {
  spawnAt(Baozha_obj, object());
  destroy(object());
}
