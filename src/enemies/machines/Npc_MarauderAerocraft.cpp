#include "enemies/machines/Npc_MarauderAerocraft.h"

#include "combat/Effects.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "core/view/Markers.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"

namespace {

constexpr float kComesFrom = 30;  // on either axis
constexpr float kThere = 0.6f, kHoversWithin = 5, kDustSeconds = 0.3f;
constexpr float kHomeSpeed = 1.2f;
constexpr float kFallSeconds = 2;  // the next one lets the player see this one fall

}  // namespace

COMPONENT(Npc_MarauderAerocraft);

Npc_MarauderAerocraft& Npc_MarauderAerocraft::sendFor(const Object& cargo, float angle) {
  const auto side = [] { return oneIn(2) ? kComesFrom : -kComesFrom; };
  const Vec2 offset{side(), side()};
  Object& copy = instantiate(load("Npc_MarauderAerocraft"), cargo.place() + offset, angle);
  auto& aerocraft = copy.get<Npc_MarauderAerocraft>();
  aerocraft.Set_ToPos_obj = cargo;
  return aerocraft;
}

void Npc_MarauderAerocraft::fields(Fields& f) {
  Enemy::fields(f);
  f("mount", mount);
  f("gun", gun);
  f("hook", hook);
  f("Qusan_obj", Qusan_obj);
  f("Set_ToPos_obj", Set_ToPos_obj);
}

void Npc_MarauderAerocraft::validate(Problems& problems) {
  Enemy::validate(problems);
  problems.require(mount.Paotai_rot && hook, "it needs a mount and a hook");
}

void Npc_MarauderAerocraft::prepared() {
  Set_StartPos = object().place();
  isOnErrand = bool(Set_ToPos_obj);
}

void Npc_MarauderAerocraft::report(const std::string& news) const {
  UI_NpcSay::SayOn("（" + news + "）");
  MainCamera::LookAtTag(object().place());
}

void Npc_MarauderAerocraft::alive() {
  Enemy::alive();
  untilShow -= frameTime();
  if (!Set_ToPos_obj || untilShow > 0 || std::exchange(Show, true)) return;
  report(stats().Name + "出现了");
}

void Npc_MarauderAerocraft::act() {
  if (isOnErrand && !Set_ToPos_obj) return leave();
  Enemy::act();
  if (!isOnErrand) return;
  flyTo(Set_ToPos_obj->place(), clamp(toLoad() * 0.2f, 0.1f, 2));
  if (toLoad() <= kHoversWithin) hover();
  if (toLoad() <= kThere) pickUp();
}

void Npc_MarauderAerocraft::chase(Object&) {
  const Object& eye = *mount.Paotai_rot;
  mount.turn(*this, heading(eye.place(), Tag_V3, eye.angle()), mount.rate);
  gun.warn(true);
  if (!gun.bearsOn(Tag_V3 - eye.place())) return;
  gun.cool();
  if (gun.isLoaded()) gun.fire(shooter());
}

void Npc_MarauderAerocraft::flyTo(Vec2 point, float speed) {
  Rot_z = headingTo(point);
  turn(turnRate);
  advance(MoveSpeed_rate * speed);
}

void Npc_MarauderAerocraft::hover() {
  hook->EndTag_obj = Set_ToPos_obj;
  hook->object().activate(true);
  if (hasPassed(Qusan_cd, kDustSeconds)) spawnAt(Qusan_obj, object());
}

void Npc_MarauderAerocraft::pickUp() {
  const Ref<Object> cargo = std::exchange(Set_ToPos_obj, nullptr);
  if (const RoleAttributes* passenger = statsOf(cargo))
    report(passenger->Name + "被带上了" + stats().Name);
  else
    MainCamera::LookAtTag(object().place());
  Game::BulletTime_on = true;
  Game::BulletTime = 0.01f;
  UI_fire::Say_closedoor_on = true;
  destroy(cargo);
}

void Npc_MarauderAerocraft::leave() {
  holdFire();
  hook->object().activate(false);
  flyTo(Set_StartPos, kHomeSpeed);
  mount.rest(*this);
  if (distance(object().place(), Set_StartPos) > kThere) return;
  report(stats().Name + "已离开");
  destroy(object());
}

void Npc_MarauderAerocraft::die() {
  Enemy::die();
  if (Set_ToPos_obj) sendFor(*Set_ToPos_obj, object().angle()).untilShow = kFallSeconds;
}
