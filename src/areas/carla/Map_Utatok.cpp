// The sand ship as one meets it in the desert. Its decks are in Map_Utatok_Decks.cpp.
#include "areas/carla/Map_Utatok.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "combat/Effects.h"
#include "combat/aim/Find_FollowTagObj.h"
#include "combat/aim/Sides.h"
#include "combat/fields/Bullet_Gravity.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/Vocabulary.h"
#include "enemies/Npc_all.h"
#include "hud/UI_fire.h"
#include "units/Storey.h"

COMPONENT(Map_Utatok);

namespace {

constexpr const char* kCard = "Items_UtatokID";
constexpr const char* kWayOut = "OutDian_Scene_Utatok1F_To_CarlaDesert4";

constexpr float kSpeed = 0.5f, kTurnRate = 10, kCone = 10;
constexpr int kLeg = 4;        // a course is up to so many times four units away
constexpr float kArrival = 2;  // also the radius that must be free of obstacles
constexpr float kCheckSeconds = 3, kChangeSeconds = 1.5f, kHaltSeconds = 30, kLongestWay = 30;
constexpr float kRiseSeconds = 2;  // from the first sight of it
constexpr Vec2 kPlough{0, 7};      // the tip of its bow
constexpr Vec2 kMiddle{0, -4};
constexpr float kReach = 12;                                     // from there to its ends
constexpr float kGivingWay = 6;                                  // how fast the sand carries units off it
constexpr float kSummons = 20, kDocking = 14, kOutOfReach = 60;  // from the player

bool isObstacle(const Object& thing) { return isSceneTag(thing.tag()) || thing.tag() == Tag::Water; }

const script::Flags flags{
    {"Utatok_Use_on", &Map_Utatok::Use_on},
    {"Utatok_Link_on", &Map_Utatok::Link_on},
    {"Utatok_Apc_Show", &Map_Utatok::Apc_Show},
};
const script::Questions questions{
    {"aboardUtatok", {}, [](const script::Call&) { return Game::TagScene_ID.starts_with("Scene_Utatok"); }},
};

}  // namespace

void Map_Utatok::fields(Fields& f) {
  f("Num", Num);
  shipFields(f);
  deckFields(f);
}

void Map_Utatok::validate(Problems& problems) {
  problems.require(Num >= Ship && Num <= DuelDeck, "its Num is 1 to 4");
  Num == Ship ? validateShip(problems) : validateDeck(problems);
}

void Map_Utatok::started() {
  Apc_Show = false;
  Num == Ship ? launch() : enterDeck();
}

void Map_Utatok::step() {
  if (Num != Ship) return;
  const Vec2 before = object().place();
  if (!Game::ActionStop && !Stop_Can) sail();
  treads->play(object().place() == before ? "Wait" : "Run");
}

void Map_Utatok::lateFrame() {
  if (Num != Ship) return watchDeck();
  answerCall();
  if (!Game::ActionStop) {
    workDoor();
    surfaceOrDive();
    showHeight();
    const bool isUpOrRising = Town_obj->ownActive() != isChanging;
    if (isUpOrRising) makeWay();
    if (isUpOrRising && risen < 0.4f) keepInView();
    keepLink();
    recallEscort();
  }
  if (stage() == Hunted && !Npc_Come) sendHunters();
  if (isWaiting()) waitForGuest();
  Tip_obj->activate(stage() > LastAsGuest);
}

void Map_Utatok::shipFields(Fields& f) {
  f("X_min", X_min);
  f("X_max", X_max);
  f("Y_min", Y_min);
  f("Y_max", Y_max);
  f("Town_obj", Town_obj);
  f("Wake_obj", Wake_obj);
  f("treads", treads);
  f("Town_Collider", Town_Collider);
  f("Stop_Smoke_obj", Stop_Smoke_obj);
  f("Sneak_Effect_obj", Sneak_Effect_obj);
  f("Door_on_obj", Door_on_obj);
  f("Door_off_obj", Door_off_obj);
  f("Door_OutDian", Door_OutDian);
  f("posts", posts);
  f("SandStorm_obj", SandStorm_obj);
  f("Line_Tag", Line_Tag);
  f("Tip_obj", Tip_obj);
}

void Map_Utatok::validateShip(Problems& problems) {
  problems.require(Town_obj && !Town_Collider.empty() && Sneak_Effect_obj,
                   "the ship needs its town, and its burst of sand");
  requireStates(problems, "Town_obj", Town_obj ? Town_obj->find<Animator>() : nullptr, {"Rise", "Wait", "Sink"});
  requireStates(problems, "Wake_obj", Wake_obj ? Wake_obj->find<Animator>() : nullptr, {"Swell"});
  requireStates(problems, "treads", treads, {"Run", "Wait"});
  problems.require(Door_on_obj && Door_off_obj && Door_OutDian, "the ship needs its gangway");
  problems.require(posts.size() == 2, "the ship lends two tanks, and needs as many posts");
  problems.require(Stop_Smoke_obj && Tip_obj, "the ship needs its smoke, and its mark on the map");
  problems.require(Line_Tag && Line_Tag->object().find<RoleAttributes>(),
                   "the ship needs a line, with stats for the HUD");
  problems.require(SandStorm_obj && SandStorm_obj->find<Hit_Obj>() && SandStorm_obj->find<Bullet_Gravity>(),
                   "the ship needs a storm that hurts and pulls");
  problems.require(X_min < X_max && Y_min < Y_max, "the ship needs a desert");
}

// It goes on from where it was last seen.
void Map_Utatok::launch() {
  object().pose({plain().getFloat("Utatok_Pos_x", 50), plain().getFloat("Utatok_Pos_y", 17)},
                plain().getFloat("Utatok_Rot_z", 70));
  TagPos = Game::Null_V3;
  Use_on = Link_on = false;
  raiseStorm();
  if (Game::TagOutDian_ID == kWayOut) {
    Stop = Stop_Can = Door_open = true;
    Sneak_on = false;
    Check_timer = 20;
    risen = 1;
    Utatok_Show();
    Town_obj->get<Animator>().play("Wait");
    Game::Player_obj->pose(Door_OutDian->place(), object().angle());
    Game::rollOff(object().angle());
  } else {
    Utatok_Sneak();
  }
  if (!isWaiting()) return;
  Stop = Door_open = true;
  Sneak_on = false;
}

// It spares whoever holds the card, unless the town hunts him.
void Map_Utatok::raiseStorm() {
  const std::string& side = stage() == Hunted ? Side::Npc : secure().getInt(kCard) > 0 ? Side::Apc : Side::All;
  SandStorm_obj->get<Hit_Obj>().Input(object(), side, {}, true, 300, 30, false, false, true, 0);
  SandStorm_obj->get<Bullet_Gravity>().Name = side;
}

// ---- under way ----

void Map_Utatok::sail() {
  if (Link_on && toPlayer() <= kSummons) TagPos = Game::Player_Pos;
  if (TagPos != Game::Null_V3 && distance(object().place(), TagPos) > kArrival)
    driveOn();
  else if (hasPassed(Check_timer, 1))
    chooseCourse();
}

void Map_Utatok::driveOn() {
  Rot_z = heading(object().place(), TagPos, Rot_z);
  object().angle(turnToward(object().angle(), Rot_z, kTurnRate * frameTime()));
  if (!isWithinAngle(object().up(), TagPos - object().place(), kCone)) return;
  object().move(object().up() * (kSpeed * frameTime()));
  if (!hasPassed(Check_timer, kLongestWay)) return;
  MoveSave();
  TagPos = Game::Null_V3;
}

void Map_Utatok::chooseCourse() {
  MoveSave();
  const Vec2 point = object().place() + randomOffset(kLeg, 4);
  TagPos = {clamp(point.x, X_min, X_max), clamp(point.y, Y_min, Y_max)};
  if (!isClear(TagPos) || !isReachable(TagPos)) TagPos = Game::Null_V3;
  if (Apc_Come && oneIn(300)) Apc_Come = false;
}

bool Map_Utatok::isClear(Vec2 place) const {
  return std::ranges::none_of(overlapCircle(place, kArrival, {.ignore = &object()}),
                              [](const Collider* thing) { return isObstacle(thing->object()); });
}

bool Map_Utatok::isReachable(Vec2 place) const {
  return std::ranges::none_of(castRayAll(object().place(), place, {.ignore = &object()}),
                              [](const RayHit& hit) { return isObstacle(*hit.object); });
}

void Map_Utatok::MoveSave() const {
  const Vec2 place = object().place(), wayOut = Door_OutDian->place();
  plain().setFloat("Utatok_Pos_x", place.x);
  plain().setFloat("Utatok_Pos_y", place.y);
  plain().setFloat("Utatok_Rot_z", object().angle());
  plain().setFloat("Utatok_Door_OutDian_x", wayOut.x);
  plain().setFloat("Utatok_Door_OutDian_y", wayOut.y);
}

// ---- halting, and the door ----

// It stays under way until it has found clear ground.
void Map_Utatok::workDoor() {
  Stop_Smoke_obj->activate(Stop && !Stop_Can);
  if (Stop && Stop_Can) return stand();
  Save = false;
  showDoor(false);
  if (Stop)
    Stop_Can_Check();
  else
    Stop_Can = false;
}

void Map_Utatok::Stop_Can_Check() {
  if (!hasPassed(Stop_Can_Check_timer, kCheckSeconds)) return;
  const bool stood = std::exchange(Stop_Can, isClear(object().place()));
  if (!stood) Check_timer = 0;  // what is left of its way does not shorten the halt
}

void Map_Utatok::stand() {
  if (!std::exchange(Save, true)) MoveSave();
  showDoor(Door_open);
  if (Npc_MeskoTank_obj || Npc_ElonTank_obj) Check_timer = 0;  // it leaves nobody behind
  if (hasPassed(Check_timer, kHaltSeconds)) moveOn();
}

void Map_Utatok::showDoor(bool open) {
  Door_off_obj->activate(!open);
  if (Door_on_obj->ownActive() == open) return;
  Door_on_obj->activate(open);
  UI_fire::Say_opendoor_on = true;
  if (!open) return;
  ShakeCamera::tremble(100);
  spawnPrefab("baozha3D_FeiChen_M", Door_on_obj->place(), object().angle());
}

void Map_Utatok::moveOn() {
  Stop = Stop_Can = Door_open = false;
  Sneak_on = true;
  Npc_Come = false;  // whoever they let get away is hunted again
  churn();
  if (Link_on) disconnect();
}

// The whole ship stirs.
void Map_Utatok::churn() const {
  ShakeCamera::tremble(100);
  spawnPrefab("baozha3D_FeiChen_B", object().toWorld(kPlough));
}

// ---- under the sand and out of it ----

void Map_Utatok::surfaceOrDive() {
  const bool isUp = Town_obj->ownActive();
  if (isChanging) {
    if (!hasPassed(timer, kChangeSeconds)) return;
    isChanging = false;
    isUp ? Utatok_Sneak() : Utatok_Show();
  } else if (isUp == Sneak_on) {
    isChanging = true;
    instantiate(*Sneak_Effect_obj, object().place(), object().angle(), &object());
    (isUp ? Town_obj : Wake_obj)->get<Animator>().play(isUp ? "Sink" : "Swell");
  }
}

void Map_Utatok::Utatok_Show() { setSolid(true); }

void Map_Utatok::Utatok_Sneak() { setSolid(false); }

void Map_Utatok::setSolid(bool up) {
  Town_obj->activate(up);
  Wake_obj->activate(!up);
  object().tag(up ? Tag::Scene : Tag::SceneEdge);
  for (const Ref<Collider>& wall : Town_Collider) {
    wall->object().tag(object().tag());
    wall->trigger(!up);
  }
}

// Its storeys grow out of the sand, and shrink back into it.
void Map_Utatok::showHeight() {
  const bool sinks = isChanging || !Town_obj->ownActive();
  risen = moveToward(risen, sinks ? 0 : 1, frameTime() / (sinks ? kChangeSeconds : kRiseSeconds));
  Town_obj->eachBelow<Storey>([this](Storey& storey) { storey.risen = risen; });
}

// Nobody who has called it, or beaten its hunters, misses how it comes up.
void Map_Utatok::keepInView() {
  const bool isAwaited = stage() == Hunted || (Link_on && !Game::IsFire);
  if (!isAwaited) return;
  if (MainCamera::Tag_obj == object())
    MainCamera::Look_tag_timer = 0;
  else
    MainCamera::LookAtTagObj(object());
}

// Whoever is where the town stands, or is about to, is carried off: over the nearer side, or out of the gangway.
void Map_Utatok::makeWay() {
  for (const Collider* thing : overlapCircle(object().toWorld(kMiddle), kReach, {.ignore = &object()})) {
    Object& unit = thing->object();
    if (!unit.find<RoleAttributes>() || unit.layer() == Layer::Sky) continue;
    const Vec2 place = unit.place();
    const auto holds = [place](const Ref<Collider>& wall) { return wall->contains(place); };
    if (Door_off_obj->ownActive() && Door_off_obj->get<Collider>().contains(place))
      unit.move(object().up() * (kGivingWay * frameTime()));
    else if (std::ranges::any_of(Town_Collider, holds))
      unit.move(object().right() * (std::copysign(kGivingWay, object().toLocal(place).x) * frameTime()));
  }
}

// ---- the player's card ----

float Map_Utatok::toPlayer() const { return distance(object().place(), Game::Player_Pos); }

void Map_Utatok::answerCall() {
  if (!Use_on || std::exchange(Link_on, true) || std::exchange(Tip_otherPos, true)) return;
  UI_fire::Tip_otherPos(Line_Tag->object(), "乌塔托克", true, kOutOfReach);
}

void Map_Utatok::keepLink() {
  Ref<Object>& end = Line_Tag->EndTag_obj;
  if (!Link_on) return void(end = nullptr);
  if (toPlayer() >= kOutOfReach) return disconnect();
  Sneak_on = false;
  if (!end && Game::Player_obj) {
    Game::note("成功连接乌塔托克！");
    if (Stop) Check_timer = 0;  // if it halts just now, it waits anew for him who has called it
    if (!Game::IsFire) MainCamera::LookAtTagObj(object());
  }
  end = Game::Player_obj;
  dock();
  if (Door_on_obj->isActive() && Game::IsFire && !std::exchange(Apc_Come, true)) sendEscort();
}

void Map_Utatok::dock() {
  const bool isBeforeBow =
      toPlayer() <= kDocking && isWithinAngle(object().up(), Game::Player_Pos - object().place(), kCone);
  if (!isBeforeBow || (Stop && Door_open)) return;
  Stop = Door_open = true;
  churn();
}

void Map_Utatok::disconnect() {
  Line_Tag->EndTag_obj = nullptr;
  Link_on = Use_on = false;
  Game::note("乌塔托克断开了连接！");
}

// ---- its hunters ----

// Two of them side by side, who stay with the ship.
void Map_Utatok::send(const UnitSlot& unit, Ref<Object>& tank, Vec2 place, const Object& post) const {
  if (tank) return;
  tank = instantiate(*unit, place, object().angle());
  tank->get<Find_FollowTagObj>().FollowTagObj = post;
  spawnPrefab("baozha3D_FeiChen_B", place);
}

void Map_Utatok::sendEscort() {
  send(Npc_all::Apc_MeskoTank_1, Apc_MeskoTank_obj, Door_on_obj->toWorld({-1, 0}), *posts[0]);
  send(Npc_all::Apc_ElonTank_1, Apc_ElonTank_obj, Door_on_obj->toWorld({1, 0}), *posts[1]);
}

void Map_Utatok::recallEscort() {
  if (Stop && (Game::IsFire || toPlayer() < kSummons)) return;
  destroy(Apc_MeskoTank_obj);
  destroy(Apc_ElonTank_obj);
}

void Map_Utatok::sendHunters() {
  if (!hasPassed(Check_NpcPos_timer, kCheckSeconds) || !isClear(object().place())) return;
  Npc_Come = true;
  huntersHaveSpoken = false;
  send(Npc_all::Npc_MeskoTank, Npc_MeskoTank_obj, object().toWorld({-1, 0}), object());
  send(Npc_all::Npc_ElonTank, Npc_ElonTank_obj, object().toWorld({1, 0}), object());
}

// As long as the player is its guest, it stays where he left it.
void Map_Utatok::waitForGuest() {
  Stop_Can_Check();
  if (!Stop_Can) return;
  Check_timer = 0;
  Stop = Door_open = true;
  Sneak_on = false;
}
