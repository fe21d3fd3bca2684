#include "combat/hit/Buff_EarthquakeUp.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"

COMPONENT(Buff_EarthquakeUp);

namespace {

constexpr float kUsualMass = 20;

float massOf(const Body& body) { return std::max(body.mass, 0.0001f); }

Vec2 stepToward(Vec2 scale, Vec2 goal, float by) {
  return {moveToward(scale.x, goal.x, by), moveToward(scale.y, goal.y, by)};
}

}  // namespace

void Buff_EarthquakeUp::fields(Fields& f) {
  f("rateMax", rateMax);
  f("timerMax", timerMax);
  f("massValue", massValue);
  f("IsStartMax", IsStartMax);
  f("IsKeepMax", IsKeepMax);
  f("Speed", Speed);
  f("IsJump", IsJump);
  f("V3_lock_on", V3_lock_on);
  f("Rot_lock_on", Rot_lock_on);
  f("Shadow_PosY", Shadow_PosY);
  f("Shadow_Sprite", Shadow_Sprite);
}

void Buff_EarthquakeUp::Input(const Leap& leap) {
  rateMax = leap.peak;
  timerMax = leap.rise;
  V3_lock_on = leap.keepsPlace;
  Rot_lock_on = leap.keepsHeading;
  IsStartMax = leap.startsAtPeak;
  massValue = leap.mass > 0 ? leap.mass : kUsualMass;
}

void Buff_EarthquakeUp::started() {
  Object& self = object();
  const Body* body = self.find<Body>();
  const auto* stats = self.find<RoleAttributes>();
  V3_lock = self.place();
  Rot_z = self.localAngle();
  if (rateMax <= 0) rateMax = 1.2f;
  if (massValue <= 0) massValue = kUsualMass;
  if (timerMax <= 0 && body) timerMax = clamp(massValue / massOf(*body), 0.1f, 1);
  if (stats && !stats->IsBoss) {
    BeHit_BeForeTagHp = stats->Hp;
    if (body) BeHit_StopDown_Max = clamp(toInt(1000 / massOf(*body)), 0, 3);
  }

  // Light bodies fly higher.
  const float byMass = body ? clamp(kUsualMass / massOf(*body) + 1, 1, rateMax) : 1;
  startScale = scaleNow = self.localScale();
  peakScale = startScale * (IsStartMax || IsJump ? rateMax : byMass);
  Color_a = IsStartMax ? 0.02f : 0.2f;
  if (IsStartMax) {
    timer = timerMax;
    self.localScale(scaleNow = peakScale);
    if (Shadow_PosY <= 0) Shadow_PosY = 2;
    zoomCamera(rateMax * 0.5f, 1e9f);
  }

  if (Sprite* chosen = (Shadow_Sprite ? *Shadow_Sprite : self).find<Sprite>()) {
    Shadow(*chosen);
  } else if (stats) {
    if (stats->Sprite_Shadow) Shadow(*stats->Sprite_Shadow);
    if (stats->Sprite_Shadow_other) castShadow(*stats->Sprite_Shadow_other, Shadow_Sprite_other, Shadow_obj_tag_other);
  }
}

void Buff_EarthquakeUp::Shadow(Sprite& picture) { castShadow(picture, Shadow_Sprite, Shadow_obj_tag); }

void Buff_EarthquakeUp::castShadow(Sprite& picture, Ref<Object>& source, Ref<Object>& shadow) {
  source = picture.object();
  if (shadow) return;
  shadow = spawnPrefab("EarthquakeUp_Shadow_obj", object().place());
  shadow->localScale(source->scale());
  shadow->parent(&object());
}

void Buff_EarthquakeUp::frame() {
  if (auto* stats = object().find<RoleAttributes>(); stats && Shadow_obj_tag) stats->Debuff_TankNoDown_on = true;
}

void Buff_EarthquakeUp::step() {
  if (timer < timerMax) timer += frameTime();
}

void Buff_EarthquakeUp::lateFrame() {
  Object& self = object();
  self.localScale(scaleNow);
  if (timer < timerMax) {
    rise();
  } else if (!IsKeepMax && BeHit_StopDown < 1) {
    fall();
  }
  if (V3_lock_on) self.place(V3_lock);
  if (Rot_lock_on) self.localAngle(Rot_z);
  placeShadow(Shadow_obj_tag, Shadow_Sprite);
  placeShadow(Shadow_obj_tag_other, Shadow_Sprite_other);
  hangWhenHit();
}

void Buff_EarthquakeUp::placeShadow(const Ref<Object>& shadow, const Ref<Object>& source) {
  const Sprite* picture = shadow && source ? source->find<Sprite>() : nullptr;
  if (!picture) return;
  shadow->pose(source->place() - Vec2{0, Shadow_PosY}, source->angle());
  shadow->depth(1);
  Sprite& shade = shadow->get<Sprite>();
  shade.showSameAs(*picture);
  shade.colour = {0, 0, 0, clamp(Color_a, 0.03f, 0.3f)};
}

void Buff_EarthquakeUp::zoomCamera(float goal, float by) {
  if (Game::Player_obj != object()) return;
  float& zoom = MainCamera::MC_temp_EarthquakeUp;
  zoom = Game::Pet_UseSee_on ? 0 : moveToward(zoom, goal, by);
}

void Buff_EarthquakeUp::rise() {
  const float time = frameTime();
  Color_a -= 0.5f * time;
  scaleNow = stepToward(scaleNow, peakScale, Speed * time);
  Shadow_PosY = moveToward(Shadow_PosY, 0.6f, time);
  zoomCamera(rateMax * 0.5f, time);
}

void Buff_EarthquakeUp::fall() {
  // Without a rise time the shadow is back at once.
  const float closer = timerMax > 0 ? 3 / timerMax * frameTime() : 1e9f;
  const bool wasDown = scaleNow == startScale;
  Color_a += closer * 0.5f;
  scaleNow = stepToward(scaleNow, startScale, Speed * frameTime());
  Shadow_PosY = moveToward(Shadow_PosY, 0, closer);
  zoomCamera(0, closer);
  if (wasDown && Shadow_PosY <= 0) land();
}

void Buff_EarthquakeUp::land() {
  const Object& self = object();
  destroy(*this);
  const auto* stats = self.find<RoleAttributes>();
  if (!stats) return;
  const int size = stats->BodySize;
  spawnPrefab(size <= 1 ? "baozha3D_FeiChen_S" : size == 2 ? "baozha3D_FeiChen_M" : "baozha3D_FeiChen_B", self.place());
  if (const Body* body = self.find<Body>(); body && body->mass >= 50 && Game::Player_obj == self)
    ShakeCamera::tremble(clamp(12000 / body->mass, 30, 100), 0.5f);
}

// A stream of hits juggles a light unit.
void Buff_EarthquakeUp::hangWhenHit() {
  if (BeHit_StopDown > 0) --BeHit_StopDown;
  const auto* stats = BeHit_StopDown_Max >= 1 ? object().find<RoleAttributes>() : nullptr;
  if (stats && std::exchange(BeHit_BeForeTagHp, stats->Hp) != stats->Hp) BeHit_StopDown = BeHit_StopDown_Max;
}

// Also when somebody takes it away in mid-air.
void Buff_EarthquakeUp::destroyed() {
  if (hasStarted()) object().localScale(startScale);
  destroy(Shadow_obj_tag);
  destroy(Shadow_obj_tag_other);
  if (Game::Player_obj == object()) MainCamera::MC_temp_EarthquakeUp = 0;
}
