#include "combat/shots/Bullet_SkyTrack.h"

#include "combat/aim/Find_TagObj.h"
#include "core/Pacing.h"

COMPONENT(Bullet_SkyTrack);

namespace {
constexpr float kCraterPeriod = 0.3f;
}

void Bullet_SkyTrack::fields(Fields& f) {
  f("On", On);
  f("UFO", UFO);
  f("Speed", Speed);
  f("hit_cd", hit_cd);
  f("IsVolley", IsVolley);
  f("IsFocus", IsFocus);
  f("Focus_value", Focus_value);
  f("dankeng", dankeng);
  f("add_obj", add_obj);
}

void Bullet_SkyTrack::enabled() {
  if (IsFocus) Focus_value = 1;
}

void Bullet_SkyTrack::started() {
  if (Speed == 0) Speed = 3;
  if (hit_cd == 0) hit_cd = kCraterPeriod;
}

void Bullet_SkyTrack::step() {
  Object& self = object();
  if (!UFO) return self.activate(false);
  const auto* finder = UFO->find<Find_TagObj>();
  if (!finder || !finder->Tag_obj) return;
  Tag_obj = finder->Tag_obj;

  const Vec2 point = Tag_obj->place() + (IsVolley ? wander() : Vec2{});
  if (hasPassed(hit_cd, kCraterPeriod)) leaveCrater();
  if (!On) return;
  self.face(point);
  self.move(self.up() * (Speed * frameTime()));
}

Vec2 Bullet_SkyTrack::wander() {
  if (hasPassed(csys_temp_timer, 1)) {
    csys_temp = randomInt(-500, 500);
    if (IsFocus) Focus_value -= 0.1f;
  }
  Focus_value = clamp(Focus_value, 0, 1);
  return Vec2{1, 1} * (Focus_value * float(csys_temp) / 100);
}

void Bullet_SkyTrack::leaveCrater() {
  HalfAngle turned = HalfAngle::of(object().angle());
  turned.z = float(randomInt(-100, 100)) / 100;
  if (dankeng) instantiate(*dankeng, object().place(), turned.angle());
  if (add_obj) instantiate(*add_obj, object().place());
}
