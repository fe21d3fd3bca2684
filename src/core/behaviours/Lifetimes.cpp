#include "core/behaviours/Lifetimes.h"

#include <algorithm>

#include "areas/objects/Scene_CanHit_obj.h"
#include "combat/aim/Sides.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "events/Map_Kharga_RaceCar.h"
#include "hud/UI_fire.h"

COMPONENT(DestroyByInTown);
COMPONENT(DestroyTimer);
COMPONENT(DestroyAdd);
COMPONENT(DestroyAdd2);
COMPONENT(DestroyByStay);
COMPONENT(Auto_Destroy);
COMPONENT(Auto_Instantiate);
COMPONENT(InNight_Scene);

namespace {

constexpr float kCheckEvery = 0.1f;

void leaveBehind(const Ref<Object>& what, const Object& where) {
  if (what) instantiate(*what, where.place(), where.angle());
}

}  // namespace

void DestroyByInTown::fields(Fields& f) {
  f("Num", Num);
  f("IsGC_on", IsGC_on);
  f("DestroyByScene_ID", DestroyByScene_ID);
  f("Roll", Roll);
  f("IsInGameRoll", IsInGameRoll);
  f("Game_Roll_min", Game_Roll_min);
  f("Game_Roll_max", Game_Roll_max);
  f("StartTag_obj", StartTag_obj);
}

void DestroyByInTown::started() {
  NowScene_obj = Game::Scene_TagObj;
  if (DestroyByScene_ID) NowScene_ID = Game::TagScene_ID;
  StartTag_on = bool(StartTag_obj);

  const bool unlucky = Roll != 0 && !oneIn(Roll);
  const bool wrongNight = IsInGameRoll && (Game::RollValue < Game_Roll_min || Game::RollValue > Game_Roll_max);
  if (unlucky || wrongNight || isSweptAway()) destroy(object());
}

// A frame rate of 0 is one that nobody has measured yet.
bool DestroyByInTown::isSweptAway() const {
  return Num == kDebris && IsGC_on && (Game::GC_ReTurn_on || (UI_fire::m_FPS > 0 && UI_fire::m_FPS < 40));
}

bool DestroyByInTown::hasOutlivedItsPlace() const {
  if (DestroyByScene_ID) return !Game::TagScene_ID.empty() && Game::TagScene_ID != NowScene_ID;

  if (IsInTown && !Game::InTown) return true;
  if (Num == kRaceOnly && !Map_Kharga_RaceCar::state.isRunning()) return true;
  if (Num == kDebris && (Game::TagScene_ID == "Scene_InTrain" || isSweptAway())) return true;
  return !Game::Scene_TagObj || Game::Scene_TagObj != NowScene_obj || (StartTag_on && !StartTag_obj);
}

void DestroyByInTown::lateFrame() {
  // A change is noted in every frame: a town's page may stop the time before the next check is due.
  if (Game::InTown) IsInTown = true;
  if (!hasPassed(timer_cd, kCheckEvery) || !hasOutlivedItsPlace()) return;
  if (NowScene_obj == object())
    closeArea(object());
  else
    destroy(object());
}

void DestroyByInTown::contactBegin(const Contact& other) {
  if (DestroyByScene_ID) return;
  const std::string& tag = other.object.tag();
  const bool stranded = Num == kWaterOnly && tag == Tag::Land;
  const bool sunk =
      Num == kDebris && (tag == Tag::Water || tag == Tag::AirFall || (tag == Tag::SceneEdge && other.other.trigger()));
  if (stranded || sunk) destroy(object());
}

void DestroyTimer::fields(Fields& f) {
  f("timer", timer);
  f("Num", Num);
}

void DestroyTimer::started() { destroy(object(), timer); }

void DestroyTimer::frame() {
  if (hasPassed(timer_cd, kCheckEvery) && Game::InTown && Num == 0) destroy(object());
}

void DestroyAdd::fields(Fields& f) {
  f("timer", timer);
  f("Add_obj", Add_obj);
  f("Rot_ByAdd_obj", Rot_ByAdd_obj);
}

void DestroyAdd::started() {
  destroy(object(), timer);
  if (!Add_obj) return;
  HalfAngle rotation = HalfAngle::of(object().angle());
  if (Rot_ByAdd_obj) rotation.z = HalfAngle::of(Add_obj->angle()).z;
  instantiate(*Add_obj, object().place(), rotation.angle(), object().parent());
}

void DestroyAdd::frame() {
  if (Game::InTown || Game::PlayGame_on) destroy(object());
}

void DestroyAdd2::fields(Fields& f) {
  f("Rot_By", Rot_By);
  f("IsParent", IsParent);
  f("timer", timer);
  f("IsRollTimer", IsRollTimer);
  f("Add_obj", Add_obj);
  f("IsDestroyByOnDisable", IsDestroyByOnDisable);
}

void DestroyAdd2::started() {
  if (Rot_By == 1) Rot_temp = HalfAngle{float(randomInt(-100, 100)) / 100, HalfAngle::of(object().angle()).w}.angle();
  if (IsRollTimer && timer > 0) timer = timer * 0.1f * float(randomInt(1, 10));
}

void DestroyAdd2::frame() {
  if (Game::InTown || Game::PlayGame_on) destroy(object());
}

void DestroyAdd2::lateFrame() {
  if (!hasPassed(on, timer)) return;
  if (Add_obj) makeCopy();
  destroy(object());
}

// Below a scaled parent the copy still has the size of its template.
void DestroyAdd2::makeCopy() {
  Object& copy = instantiate(*Add_obj, object().place(), Rot_By == 1 ? Rot_temp : object().angle());
  if (!IsParent) return;
  copy.parent(object().parent());
  Add_TagObj = copy;
}

void DestroyAdd2::disabled() {
  if (IsDestroyByOnDisable) destroy(object());
}

void DestroyByStay::fields(Fields& f) {
  f("User_obj", User_obj);
  f("Tag_UserType", Tag_UserType);
  f("Stay_value", Stay_value);
  f("reduce_ByExit", reduce_ByExit);
  f("Stay_timer", Stay_timer);
  f("Add_obj", Add_obj);
  f("DestroyTimer", DestroyTimer);
}

bool DestroyByStay::counts(const Object& visitor) const {
  if (User_obj == visitor) return false;
  const bool all = Tag_UserType == Side::All;
  return (isPartyTag(visitor.tag()) && (all || Tag_UserType == Side::Apc)) ||
         (visitor.tag() == Tag::Npc && (all || Tag_UserType == Side::Npc));
}

void DestroyByStay::contactBegin(const Contact& other) {
  if (!counts(other.object) || Stay_value <= 0 || std::ranges::count(TagValue, Ref<Object>(other.object))) return;
  TagValue.push_back(other.object);
  if (!reduce_ByExit) --Stay_value;
}

void DestroyByStay::contactStay(const Contact& other) {
  if (counts(other.object)) IsStay = true;
}

void DestroyByStay::contactEnd(const Contact& other) {
  if (!counts(other.object) || !IsStay || std::erase(TagValue, Ref<Object>(other.object)) == 0) return;
  IsStay = false;
  if (reduce_ByExit) --Stay_value;
}

void DestroyByStay::step() {
  if (IsStay && Stay_timer > 0) Stay_timer -= frameTime();
}

void DestroyByStay::lateFrame() {
  if (Stay_value > 0 || Stay_timer > 0 || std::exchange(IsDestroy, true)) return;
  leaveBehind(Add_obj, object());
  destroy(object(), DestroyTimer);
}

void Auto_Destroy::fields(Fields& f) {
  f("TagObj", TagObj);
  f("Type", Type);
  f("Effect_obj", Effect_obj);
}

void Auto_Destroy::contactStay(const Contact& other) {
  Object& prey = other.object;
  if (!TagObj || prey.isDoomed()) return;
  const Body* body = prey.find<Body>();
  const bool loose = prey.find<Scene_CanHit_obj>() && body && body->kind == Body::Kind::Dynamic && body->mass <= 50;
  if (prey.name != TagObj->name && !(Type == 1 && loose)) return;
  leaveBehind(Effect_obj, prey);
  destroy(prey);
  ++Destroy_value;
}

void Auto_Instantiate::fields(Fields& f) {
  f("TagObj", TagObj);
  f("Instantiate_timer", Instantiate_timer);
  f("Instantiate_DelayTimer", Instantiate_DelayTimer);
  f("On", On);
}

void Auto_Instantiate::step() {
  if (!TagObj || Game::ActionStop || !hasPassed(timer, On ? Instantiate_timer : Instantiate_DelayTimer)) return;
  if (!std::exchange(On, true)) return;
  leaveBehind(TagObj, object());
  ++Instantiate_value;
}

void InNight_Scene::fields(Fields& f) { f("Destroy_ByInNight", Destroy_ByInNight); }

void InNight_Scene::started() {
  if (Game::InNight_on == Destroy_ByInNight) destroy(object());
}

void InNight_Scene::lateFrame() {
  if (UI_fire::tip_on && Game::InNight_on == Destroy_ByInNight) destroy(object());
}
