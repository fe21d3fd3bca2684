#include "core/behaviours/Rotators.h"

#include <algorithm>

#include "combat/aim/Sides.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "hud/UI_fire.h"

COMPONENT(RotAte);
COMPONENT(RotOther);
COMPONENT(RotZero);
COMPONENT(V3_Rot_toTag);
COMPONENT(V3_Rot_toTagPointer);
COMPONENT(Sectorise_Pos);

void RotAte::fields(Fields& f) {
  f("Speed", Speed);
  f("Is3DRot", Is3DRot);
  f("IsAddTorque", IsAddTorque);
}

void RotAte::started() {
  fullHeight = object().localScale().y;
  if (Body* body = object().find<Body>(); body && IsAddTorque)
    body->addTorqueImpulse(Speed * (oneIn(2) ? 0.5f : -0.5f));
}

void RotAte::lateFrame() {
  if (Game::ActionStop || (IsAddTorque && !Is3DRot)) return;
  object().turn(Speed * frameTime());
  if (!Is3DRot) return;
  // Seen from above, a flat thing that tumbles grows thin and wide again.
  tumble = wrapAngle(tumble + Speed * frameTime());
  const float share = std::cos(tumble * kRadiansPerDegree);
  object().localScale(
      Vec2{object().localScale().x, fullHeight * std::copysign(std::max(std::abs(share), 0.05f), share)});
}

void RotOther::fields(Fields& f) {
  f("Rot_min", Rot_min);
  f("Rot_max", Rot_max);
  f("Rot_Tag", Rot_Tag);
  f("Rot_Speed", Rot_Speed);
  f("Pos_Tag", Pos_Tag);
}

void RotOther::started() {
  if (Rot_Tag == 0) Rot_Tag = oneIn(2) ? Rot_min : Rot_max;
}

void RotOther::lateFrame() {
  if (!Pos_Tag) return;
  // Angles count from -180 here, so that a swing through 0 does not leap from z = 0 to its far side.
  const float Rot_Tag_local = HalfAngle::of(angleBetween(0, Pos_Tag->angle())).z;
  HalfAngle rotation = HalfAngle::of(angleBetween(0, object().angle()));
  constexpr float kNearly = 1e-4f;  // it only creeps toward the limit that it has begun with
  if (rotation.z <= Rot_min + Rot_Tag_local + kNearly) Rot_Tag = 0.3f;
  if (rotation.z >= Rot_max + Rot_Tag_local - kNearly) Rot_Tag = -0.3f;
  rotation.z = moveToward(rotation.z, Rot_Tag + Rot_Tag_local, Rot_Speed * frameTime());
  object().pose(Pos_Tag->place(), rotation.angle());
}

void RotZero::fields(Fields& f) {
  f("RotByStartRot", RotByStartRot);
  f("RotByMianCameraRot", RotByMianCameraRot);
}

void RotZero::created() { RotStart = object().angle(); }

void RotZero::Set() {
  if (!UI_fire::UI_open) object().angle(RotByStartRot ? RotStart : RotByMianCameraRot ? MainCamera::MianCamera_Rot : 0);
}

void V3_Rot_toTag::fields(Fields& f) {
  f("Tag", Tag);
  f("Num", Num);
  f("IsUpdate", IsUpdate);
  f("ByTagNull_Destroy", ByTagNull_Destroy);
}

void V3_Rot_toTag::frame() {
  if (IsUpdate) copyPose();
}

void V3_Rot_toTag::lateFrame() {
  if (!IsUpdate) copyPose();
}

void V3_Rot_toTag::copyPose() {
  if (!Tag) {
    if (ByTagNull_Destroy) destroy(object());
    return;
  }
  if (Num == kPlaceAndAngle || Num == kPlace) object().place(Tag->place());
  if (Num == kPlaceAndAngle || Num == kAngle) object().angle(Tag->angle());
}

void V3_Rot_toTagPointer::fields(Fields& f) { f("Name", Name); }

void V3_Rot_toTagPointer::lateFrame() {
  if (!Tag_obj) Tag_distance = kNobody;
}

void V3_Rot_toTagPointer::contactStay(const Contact& other) {
  if (!hasPassed(ReTurnCD, 1)) return;
  const std::string& tag = other.object.tag();
  const bool opponent = (Name == Side::Apc && tag == Tag::Npc) || (Name == Side::Npc && isPartyTag(tag));
  const float way = distance(object().place(), other.object.place());
  if (!opponent || way >= Tag_distance) return;
  Tag_obj = other.object;
  Tag_distance = way;
}

void Sectorise_Pos::fields(Fields& f) {
  f("Pos", Pos);
  f("Pos_Distance", Pos_Distance);
  f("Pos_ReTurnCsys", Pos_ReTurnCsys);
}

void Sectorise_Pos::frame() {
  if (hasPassed(ReTurnCD, 1) && distance(object().place(), Pos) > Pos_Distance) object().place(Pos_ReTurnCsys);
}
