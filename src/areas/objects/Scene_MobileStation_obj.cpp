#include "areas/objects/Scene_MobileStation_obj.h"

#include "areas/objects/Fittings.h"
#include "combat/Effects.h"
#include "combat/fields/Bullet_Imprisonment.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "enemies/machines/Mines.h"
#include "vehicles/Player.h"
#include "vehicles/Player_RentTank.h"

COMPONENT(Scene_MobileStation_obj);

namespace {

constexpr std::size_t kMostAboard = 100;
constexpr float kDegreesPerSecond = 10;
constexpr float kDocked = 0.2f;  // as near must the mark be

// The vehicles that the player may leave on a platform.
struct ParkedTank {
  const char* aboard;  // 1 while it was last seen on a platform under way
  const char* vehicle;
  void (*save)(Vec2);
};
constexpr ParkedTank kOwn{"MobileStation_PlayerTankIsIn", "Tank", Game::ReTankPos_Save};
constexpr ParkedTank kRented{"MobileStation_PlayerRentTankIsIn", "RentTank", Game::ReRentTankPos_Save};

const ParkedTank* parkedTank(const Object& body) {
  return body.find<Player>() ? &kOwn : body.find<Player_RentTank>() ? &kRented : nullptr;
}

// A unit on the ground, by its bulk; a mine or a trap as it lies.
bool isLoad(const Contact& contact) {
  const Object& body = contact.object;
  if (body.parent() && body.parent()->findAbove<RoleAttributes>()) return false;  // somebody has hold of it
  if (body.find<LandMine>() || body.find<Bullet_Imprisonment>()) return true;
  const RoleAttributes* stats = statsOf(body);
  return stats && !stats->IsInSky && !contact.other.trigger() && body.find<Body>() && !body.find<Buff_EarthquakeUp>();
}

bool isPresent(const Object& body) { return body.isActive() && body.place().x < Game::kOutOfWorld; }

}  // namespace

void Scene_MobileStation_obj::fields(Fields& f) {
  f("IsMobileStation_obj", IsMobileStation_obj);
  f("Set_obj", Set_obj);
  f("Scene_obj", Scene_obj);
  f("Door_obj", Door_obj);
  f("Min_X", Min_X);
  f("Min_Y", Min_Y);
  f("Max_X", Max_X);
  f("Max_Y", Max_Y);
  f("MoveSpeed", MoveSpeed);
  f("Say_Stop_obj", Say_Stop_obj);
  f("Say_Running_obj", Say_Running_obj);
  f("MobileStation_obj", MobileStation_obj);
  f("IsCheck_Up_obj", IsCheck_Up_obj);
  f("IsCheck_Down_obj", IsCheck_Down_obj);
  f("IsCheck_Left_obj", IsCheck_Left_obj);
  f("IsCheck_Right_obj", IsCheck_Right_obj);
  f("IsOutdian_obj", IsOutdian_obj);
  f("IsOutdianStay_obj", IsOutdianStay_obj);
  f("Box_obj", Box_obj);
  f("Stay_an", Stay_an);
}

void Scene_MobileStation_obj::validate(Problems& problems) {
  const bool belongsToOne = IsOutdian_obj || watchedSide() != kNone;
  problems.require(IsMobileStation_obj + belongsToOne + IsOutdianStay_obj == 1,
                   "is a platform, a feeler, a mark or a dock");
  problems.require(belongsToOne == bool(MobileStation_obj), "a feeler and a mark name their MobileStation_obj");
  if (!IsMobileStation_obj) return requireTrigger(problems, object());
  problems.require(Set_obj.size() == kLevers, "Set_obj needs five levers: turn, up, down, left, right");
  problems.require(Scene_obj && Scene_obj->find<Collider>() && object().find<Body>(),
                   "needs a body, and a floor with a collider in Scene_obj");
  problems.require(Min_X < Max_X && Min_Y < Max_Y, "keeps its load between Min_X and Max_X, Min_Y and Max_Y");
}

void Scene_MobileStation_obj::started() {
  if (Box_obj) openBarrier(false);
  if (!IsMobileStation_obj) return;
  NowScene_obj = Game::Scene_TagObj;
  Scene_obj->get<Collider>().trigger(true);
  for (const ParkedTank& tank : {kOwn, kRented}) {
    const std::string parkedIn = Parking(tank.vehicle).area();
    const bool isDriven = parkedIn.empty();
    if (plain().getInt(tank.aboard) != 1 || !(isDriven || parkedIn == Game::TagScene_ID)) continue;
    plain().setInt(tank.aboard, 0);
    if (isDriven) continue;
    tank.save(object().place());
    Game::Game_AllReTurn();
  }
}

void Scene_MobileStation_obj::frame() {
  if (!IsMobileStation_obj) return;
  showIfSet(Door_obj, IsUse);
  if (IsUse) holdLoad();
}

// It stands beside its area rather than in it, and so outlives it: nobody may go down with the floor.
void Scene_MobileStation_obj::lateFrame() {
  if (!IsMobileStation_obj) return;
  object().parent(nullptr);
  if (!NowScene_obj || NowScene_obj != Game::Scene_TagObj) return Clear();
  if (!Game::ActionStop) steer();
  if (Say_Running_obj) Say_Running_obj->mute = !Running || Game::ActionStop;
}

// ---- the load ----

void Scene_MobileStation_obj::contactStay(const Contact& contact) {
  if (IsMobileStation_obj) {
    if (Scene_obj == contact.own.object() && isLoad(contact)) ToObj(contact.object);
  } else if (IsOutdianStay_obj) {
    receive(contact.object);
  } else if (const Lever side = watchedSide(); side != kNone && MobileStation_obj) {
    const std::string& tag = contact.object.tag();
    const bool edge = tag == Tag::Scene || (tag == Tag::SceneEdge && !contact.other.trigger());
    // A tank that was left on board while it lay at its other end stands in its way, and is taken aboard again.
    if (edge && !parkedTank(contact.object) && !MobileStation_obj->carries(contact.object))
      MobileStation_obj->blocked[side] = true;
  }
}

void Scene_MobileStation_obj::contactEnd(const Contact& contact) {
  if (const Lever side = watchedSide(); side != kNone && MobileStation_obj && isSceneTag(contact.object.tag()))
    MobileStation_obj->blocked[side] = false;
  if (!IsMobileStation_obj || IsUse || Scene_obj != contact.own.object() || !carries(contact.object)) return;
  if (isOverTheRail(contact.object)) return keepAboard(contact.object);
  if (const ParkedTank* tank = parkedTank(contact.object)) plain().setInt(tank->aboard, 0);
  release(contact.object);
}

void Scene_MobileStation_obj::ToObj(Object& body) {
  const bool isGrowing = object().scale() != Vec2{1, 1};
  if (isGrowing || NowScene_obj != Game::Scene_TagObj || Obj.size() >= kMostAboard || carries(body)) return;
  Obj.push_back(body);
  if (RoleAttributes* stats = statsOf(body)) stats->IsInMobileStation = true;
  body.parent(&object());
}

void Scene_MobileStation_obj::release(Object& body) {
  std::erase(Obj, body);
  if (RoleAttributes* stats = statsOf(body)) stats->IsInMobileStation = false;
  if (carries(body)) body.parent(nullptr);
}

void Scene_MobileStation_obj::Clear() {
  std::erase(Obj, nullptr);
  if (Obj.empty()) return destroy(object());
  for (const Ref<Object>& body : std::vector(Obj)) release(*body);
}

void Scene_MobileStation_obj::holdLoad() {
  std::erase(Obj, nullptr);
  for (const Ref<Object>& body : std::vector(Obj)) {
    if (!isPresent(*body)) {  // the hunter has climbed into his tank
      release(*body);
      continue;
    }
    if (RoleAttributes* stats = statsOf(body)) stats->SavePos = Game::Null_V3;
    keepAboard(*body);
  }
}

void Scene_MobileStation_obj::keepAboard(Object& body) const {
  const Vec2 place = body.localPlace(), kept{clamp(place.x, Min_X, Max_X), clamp(place.y, Min_Y, Max_Y)};
  if (kept != place) body.localPlace(kept);
}

// Whoever is thrown off anywhere but at the door would be left in the shaft.
bool Scene_MobileStation_obj::isOverTheRail(const Object& body) const {
  constexpr float kShaft = 8, kDoorway = 3;
  return Door_obj && distance(body.place(), object().place()) < kShaft &&
         distance(body.place(), Door_obj->place()) > kDoorway;
}

void Scene_MobileStation_obj::saveParkedTanks() {
  for (const Ref<Object>& body : Obj) {
    const ParkedTank* tank = body ? parkedTank(*body) : nullptr;
    if (!tank || body->get<RoleAttributes>().On) continue;
    tank->save(body->place());
    plain().setInt(tank->aboard, 1);
  }
}

// ---- the levers ----

void Scene_MobileStation_obj::steer() {
  if (engaged == kTurn)
    turn();
  else if (engaged != kNone)
    Set_obj[engaged]->on ? move() : stopLever();

  for (int next = kTurn; next < kLevers && engaged != kTurn; ++next) {
    if (next == engaged || !Set_obj[next]->on) continue;
    stopLever();
    engaged = Lever(next);
    After_Rot = 90 * std::round(object().angle() / 90 + 1);
  }
  const bool stops = Running && engaged == kNone;
  setRunning(engaged != kNone);
  if (stops || (Running && hasPassed(ReTurn_CD, 0.2f))) saveParkedTanks();
}

void Scene_MobileStation_obj::move() {
  if (blocked[engaged]) {
    stopLever();
    return Game::note("已抵达边缘");
  }
  const Vec2 up = object().up(), right = object().right();
  const Vec2 way = engaged == kUp ? up : engaged == kDown ? -up : engaged == kLeft ? -right : right;
  object().move(way * (MoveSpeed * frameTime()));
}

void Scene_MobileStation_obj::turn() {
  for (int other = kUp; other < kLevers; ++other)
    if (std::exchange(Set_obj[other]->on, false)) Game::note("运行中，无法操作");
  Set_obj[kTurn]->on = true;
  object().angle(turnToward(object().angle(), After_Rot, kDegreesPerSecond * frameTime()));
  if (std::abs(angleBetween(object().angle(), After_Rot)) < 0.01f) stopLever();
}

void Scene_MobileStation_obj::stopLever() {
  if (engaged != kNone) Set_obj[engaged]->on = false;
  engaged = kNone;
}

void Scene_MobileStation_obj::setRunning(bool running) {
  if (running != Running) spawnAt(Say_Stop_obj, object());
  Running = running;
  IsUse |= running;
}

// ---- its feelers and docks ----

Scene_MobileStation_obj::Lever Scene_MobileStation_obj::watchedSide() const {
  return IsCheck_Up_obj      ? kUp
         : IsCheck_Down_obj  ? kDown
         : IsCheck_Left_obj  ? kLeft
         : IsCheck_Right_obj ? kRight
                             : kNone;
}

void Scene_MobileStation_obj::receive(const Object& mark) {
  const auto* found = mark.find<Scene_MobileStation_obj>();
  if (!found || !found->IsOutdian_obj || !found->MobileStation_obj) return;
  Scene_MobileStation_obj& station = *found->MobileStation_obj;
  const bool docked = !station.Running && distance(mark.place(), object().place()) <= kDocked;
  if (docked && Box_obj->ownActive()) station.IsUse = false;
  if (!docked && !station.Running && !std::exchange(Stay_Ok_Tip, true)) Game::note("未正确停靠！");
  if (station.Running) Stay_Ok_Tip = false;
  if (docked == Box_obj->ownActive()) openBarrier(docked);
}

void Scene_MobileStation_obj::openBarrier(bool open) {
  Box_obj->activate(!open);
  playState(Stay_an, open ? "toon" : "tooff");
}
