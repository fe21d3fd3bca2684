#include "combat/shots/Bullet_Track.h"

#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Box.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Shots.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "core/view/Markers.h"
#include "hud/UI_fire.h"

COMPONENT(Bullet_Track);

namespace {
constexpr float kUsualTurnRate = 500;
}

void Bullet_Track::fields(Fields& f) {
  f("Tag_obj", Tag_obj);
  f("Tag_v3", Tag_v3);
  f("Tag_UserType", Tag_UserType);
  f("ToSky", ToSky);
  f("Penetrate", Penetrate);
  f("IsIntercept", IsIntercept);
  f("Bullet_Hp", Bullet_Hp);
  f("speed_Start", speed_Start);
  f("Speed", Speed);
  f("Wait_Timer", Wait_Timer);
  f("WaitStop_on", WaitStop_on);
  f("Dead_timer", Dead_timer);
  f("Dead_Range", Dead_Range);
  f("RotSpeed", RotSpeed);
  f("RotUp_on", RotUp_on);
  f("Track_on", Track_on);
  f("Track_timer", Track_timer);
  f("Rot_on", Rot_on);
  f("Rot_temp", Rot_temp);
  f("Rot_CD", Rot_CD);
  f("Volley_on", Volley_on);
  f("Volley_pos_max", Volley_pos_max);
  f("IsStateToThrow", IsStateToThrow);
  f("IsStateToThrow_ToStartRange", IsStateToThrow_ToStartRange);
  f("IsStateToThrow_UpSpeed", IsStateToThrow_UpSpeed);
  f("IsStateToThrow_ToTagRange", IsStateToThrow_ToTagRange);
  f("IsStateToThrow_DownSpeed", IsStateToThrow_DownSpeed);
  f("IsStateToThrow_DownEffect", IsStateToThrow_DownEffect);
  f("Effect_baozha", Effect_baozha);
  f("icon", icon);
  f("Track_AddOtherHit_obj", Track_AddOtherHit_obj);
  f("Track_AddOtherHit_value", Track_AddOtherHit_value);
}

void Bullet_Track::Input(Ref<Object> target, const std::string& side, bool toSky, bool penetrate, int strength,
                         float launchSpeed, float speed, float turnRate, bool tracks, bool swerves, int firstSwerve,
                         float swervePeriod, bool volley, float wait, float life) {
  if (target) Tag_obj = target;
  Tag_UserType = side;
  tagShot(object(), side);
  ToSky = toSky;
  Penetrate = toSky || penetrate;
  if (toSky) ToSky_Effect = false;
  if (strength >= 10) Bullet_Hp = strength;
  speed_Start = launchSpeed;
  Speed = speed;
  RotSpeed = turnRate == 0 ? kUsualTurnRate : turnRate;
  Track_on = tracks;
  Rot_on = swerves;
  Rot_temp = firstSwerve;
  Rot_CD = swervePeriod;
  Volley_on = volley;
  Wait_Timer = wait;
  Dead_timer = life;
}

void Bullet_Track::started() {
  if (Tag_obj) Tag_v3 = Tag_obj->place();
  if (RotSpeed == 0) RotSpeed = kUsualTurnRate;
  if (Volley_on) {
    if (Volley_pos_max < 1) Volley_pos_max = 4000;
    const auto offset = [this] { return float(randomInt(-Volley_pos_max, Volley_pos_max)) / 1000; };
    Volley_pos = {offset(), offset()};
    if (hasPoint()) Tag_v3 += Volley_pos;
  }
  Start_Pos = object().place();
  rot_z = object().angle();
  Hit_on = false;
  Track_timer_on = Track_timer > 0;
}

bool Bullet_Track::hasPoint() const { return Tag_obj || Tag_v3 != Vec2{}; }

float Bullet_Track::distanceToPoint() const { return hasPoint() ? distance(object().place(), Tag_v3) : 1e9f; }

void Bullet_Track::lateFrame() {
  if (Game::InTown) destroy(object());
  if (UI_fire::UI_open || frameTime() == 0) return;
  if (Hit_on) {
    if (!std::exchange(on, true)) explode();
    return burstFlak();
  }

  if (Track_on) track();
  if (Wait_Timer > 0) Wait_Timer -= frameTime();
  if (Wait_Timer <= 0) fly();
  age();
  if (!Tag_obj) IsIntercept = false;
}

void Bullet_Track::track() {
  if (Tag_obj && Tag_obj->isActive()) Tag_v3 = Tag_obj->place() + Volley_pos;
  if (RotUp_on) RotSpeed += 10;
  if (!Track_timer_on) return;
  Track_timer -= frameTime();
  if (Track_timer <= 0) Track_timer_on = Track_on = false;
}

void Bullet_Track::fly() {
  chooseHeading();
  chooseSpeed();
  if (IsStateToThrow) {
    lob();
  } else {
    if (ToSky && !std::exchange(ToSky_Effect, true) && !object().find<Buff_EarthquakeUp>()) climb();
    if (auto* arc = object().find<Buff_EarthquakeUp>(); arc && Dead_Range != 0 && Speed > 0)
      arc->timerMax = Dead_Range / Speed * 0.5f;
  }
  if (Track_on || Rot_on) turn();

  // It must not step over the point at which it is to go off.
  const Vec2 place = object().place(), way = object().up() * (FlySpeed * frameTime());
  const float along = squaredLength(way) > 0 ? dot(Tag_v3 - place, way) / squaredLength(way) : 0;
  const bool arrives = hasPoint() && along > 0 && along < 1 && distance(place + way * along, Tag_v3) <= kAtPoint;
  object().move(arrives ? way * along : way);
}

void Bullet_Track::chooseHeading() {
  const Object& self = object();
  const float straight = hasPoint() ? heading(self.place(), Tag_v3, self.angle()) : self.angle();
  if (!Rot_on) {
    rot_z = straight;
  } else if (hasPassed(Rot_timer, Rot_CD)) {
    rot_z = straight + (Rot_temp == 0 ? 30 : -30);
    Rot_temp = Rot_temp == 0 ? 1 : 0;
  }
}

void Bullet_Track::chooseSpeed() {
  FlySpeed = speed_Start > 0 ? speed_Start : Speed;
  speed_tab_timer += frameTime();
  if (speed_tab_timer > 0.0501f) speed_Start = 0;

  if (!WaitStop_on) return;
  WaitStop_Timer += frameTime();
  if (WaitStop_Timer < 0.4f) return;
  FlySpeed = 0;
  if (!hasPassed(WaitStoping_Timer, 0.5f)) return;
  WaitStop_on = false;
  WaitStop_Timer = 0;
}

Buff_EarthquakeUp& Bullet_Track::takeOff(float peak) {
  auto& arc = object().add<Buff_EarthquakeUp>();
  arc.Input({.peak = peak, .rise = 0.2f});
  arc.IsJump = true;  // a missile has no body whose weight could hold it down
  if (Sprite* picture = icon ? icon->find<Sprite>() : nullptr) arc.Shadow(*picture);
  return arc;
}

void Bullet_Track::lob() {
  auto* arc = object().find<Buff_EarthquakeUp>();
  if (!arc && !IsStateToThrow_ToUp && distance(object().place(), Start_Pos) >= IsStateToThrow_ToStartRange) {
    IsStateToThrow_ToUp = true;
    arc = &takeOff(2);
    arc->IsKeepMax = true;
    arc->Speed = 10;
    FlySpeed = IsStateToThrow_UpSpeed;
  }
  if (arc && !IsStateToThrow_ToDown && distanceToPoint() <= IsStateToThrow_ToTagRange) {
    IsStateToThrow_ToDown = true;
    arc->IsKeepMax = false;
    arc->Speed = 10;
    FlySpeed = IsStateToThrow_DownSpeed;
    spawnAt(IsStateToThrow_DownEffect, object());
  }
}

// It stays up for a flyer, and comes down again on anybody else.
void Bullet_Track::climb() {
  Buff_EarthquakeUp& arc = takeOff(1.2f);
  auto* carrier = object().find<Hit_Obj>();
  const auto* target = statsOf(Tag_obj);
  if (target && target->IsInSky) {
    arc.timerMax = Dead_timer;
    if (auto* line = object().find<Line_SetTag>()) {
      line->StartTag_obj = object();
      line->EndTag_obj = Tag_obj;
    }
    if (carrier && !Track_AddOtherHit_obj) armFlak(*carrier);
  } else if (target && carrier) {
    carrier->ToSky = carrier->Start_ToSky = false;
  }

  if (!Game::InSide_on) return;
  ToSky = Penetrate = false;
  if (carrier) carrier->ToSky = carrier->Penetrate = false;
}

void Bullet_Track::armFlak(const Hit_Obj& carrier) {
  Track_AddOtherHit_obj = ownTemplate(load("Track_AddOtherHit_obj"), *this);
  Track_AddOtherHit_obj->get<Bullet_Box>().Name = carrier.Tag_UserType;
  Track_AddOtherHit_obj->get<Hit_Obj>().Input(carrier.User_obj, carrier.Tag_UserType, nullptr, true,
                                              carrier.Atk_Value / 15, 30, false, true, true, 0);
  Track_AddOtherHit_value = randomInt(2, 4) + carrier.Atk_Value / 400;
}

void Bullet_Track::turn() {
  if (distanceToPoint() <= 0.5f) IsToPosMin = true;
  object().angle(IsToPosMin && RotUp_on ? rot_z : turnToward(object().angle(), rot_z, RotSpeed * frameTime()));
}

void Bullet_Track::age() {
  const bool spent = hasPassed(timer, Dead_timer) || Bullet_Hp < 1 || (!IsIntercept && distanceToPoint() <= kAtPoint) ||
                     (Dead_Range != 0 && distance(object().place(), Start_Pos) > Dead_Range);
  if (!spent) return;
  timer = 0;
  Bullet_Hp = 0;
  Hit_on = true;
  if (auto* carrier = object().find<Hit_Obj>()) carrier->Penetrate = false;
}

// It stays on unseen for a while, so that its smoke can drift away.
void Bullet_Track::explode() {
  Object& self = object();
  spawnAt(Effect_baozha, self);
  self.tag(Tag::Untagged);
  if (icon) icon->activate(false);
  if (const auto* arc = self.find<Buff_EarthquakeUp>(); arc && arc->Shadow_obj_tag)
    arc->Shadow_obj_tag->activate(false);
  destroy(self, 1.5f);
}

void Bullet_Track::burstFlak() {
  if (!Track_AddOtherHit_obj || Track_AddOtherHit_value <= 0) return;
  Track_AddOtherHit_cd += frameTime();
  if (Track_AddOtherHit_cd < 0.1f) return;
  const Vec2 offset = randomOffset(150);
  instantiate(*Track_AddOtherHit_obj, object().place() + offset / 100, object().angle());
  --Track_AddOtherHit_value;
}

void Bullet_Track::contactBegin(const Contact& contact) { contactStay(contact); }

void Bullet_Track::contactStay(const Contact& contact) {
  Object& other = contact.object;
  if (other.tag() == Tag::Land) return;
  if (isHarmfulShot(sideOfShot(object().tag()), other.tag()) && TagValue.add(other) && canMeet(other)) duel(other);
  // A camouflaged shooter passes for scenery.
  if (isWallFor(other, Penetrate || ToSky) && shooterOf(object()) != &other) Hit_on = true;
}

bool Bullet_Track::canMeet(const Object& other) const {
  const auto *own = object().find<Hit_Obj>(), *theirs = other.find<Hit_Obj>();
  if (!own || !theirs) return true;
  if (!theirs->User_obj || own->IsInWater != theirs->IsInWater || own->ToSky != theirs->ToSky) return false;
  return own->ToSky || !(object().find<Buff_EarthquakeUp>() || other.find<Buff_EarthquakeUp>());
}

void Bullet_Track::duel(Object& other) {
  int* strength = strengthOf(other);
  if (!strength) return;
  if (const auto* shell = other.find<Bullet_Fly>(); !shell || !shell->IsAir) tradeStrength(Bullet_Hp, *strength);
  if (IsIntercept) Hit_on = true;
}

void Bullet_Track::Reflex() {
  timer = 0;
  Track_on = false;
  Tag_obj = nullptr;
  object().turn(float(randomInt(160, 200)));
  rot_z = object().angle();
  Speed *= 0.5f;
  Dead_timer *= 0.25f;
  Rot_on = true;
  RotSpeed = kUsualTurnRate;
  Rot_temp = 0;
  Rot_CD = 0.1f;
}
