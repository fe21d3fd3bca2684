#include "areas/seas/Scene_Whart_SavePos.h"

#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "dialogue/Apc_NpcSay.h"
#include "engine/draw/art.h"
#include "vehicles/Berth.h"
#include "vehicles/Player_Ship.h"

COMPONENT(Scene_Whart_SavePos);

namespace {

constexpr float Ship_Near = 1, kMostAskew = 20;  // a moored ship's distance from the mark, and its degrees
constexpr float kApproach = 3;

const Player_Ship* sailedShip() {
  return Game::User_Num == kShip && Game::Player_obj ? Game::Player_obj->find<Player_Ship>() : nullptr;
}

}  // namespace

void Scene_Whart_SavePos::fields(Fields& f) {
  f("Abs_Pos", Abs_Pos);
  f("Abs_Rot", Abs_Rot);
  f("IsByUse", IsByUse);
  f("SavePos_obj", SavePos_obj);
  f("Top_obj", Top_obj);
  f("LightTop_obj", LightTop_obj);
  f("LightTop_all", LightTop_all);
  f("Light_obj", Light_obj);
  f("Light_all", Light_all);
}

void Scene_Whart_SavePos::validate(Problems& problems) {
  problems.require(object().find<Apc_NpcSay>(), "a berth needs an Apc_NpcSay");
  for (const auto* pictures : {&LightTop_all, &Light_all}) {
    problems.require(pictures->size() > kKeepOut, "a lamp needs three pictures");
    for (const std::string& picture : *pictures) Art::require(problems, picture);
  }
  const float angle = Abs_Pos != Vec2{} ? Abs_Rot : SavePos_obj->angle();
  problems.require(std::abs(angleBetween(0, angle)) >= kMostAskew, "a berth that points north refuses half its ships");
}

void Scene_Whart_SavePos::started() {
  if (Abs_Pos != Vec2{}) SavePos_obj->pose(Abs_Pos, Abs_Rot);
}

void Scene_Whart_SavePos::lateFrame() {
  const bool hasSailedOff = State == kMoored && !Ship_obj;
  if (Player_obj != Game::Player_obj || MyReTurn != ReTurn || hasSailedOff) scan();

  Apc_NpcSay& talk = object().get<Apc_NpcSay>();
  talk.enable(Game::User_Num != kShip);
  talk.thisSay_Num = conversation();
  // It can be tapped from anywhere within its reach, also by one who looks the other way.
  if (Game::IsUse_obj == object() || talk.IsStay_on) handOver();
  guide();
}

void Scene_Whart_SavePos::scan() {
  Player_obj = Game::Player_obj;
  MyReTurn = ReTurn;
  State = kFree;
  m_Ship_ID = 0;
  Ship_obj = nullptr;
  for (int id = 1; id < Game::kShipSlots && State == kFree; ++id) {
    const Ref<Object>& ship = Game::Player_Ship_all_Tag[id];
    if (isHomeOf(id))
      State = kTaken;
    else if (ship && Game::User_Num != kShip && Parking::ofShip(id).area() == Game::TagScene_ID && isLinedUp(*ship))
      State = kMoored;
    else
      continue;
    m_Ship_ID = id;
    Ship_obj = ship;
  }
  if (IsByUse) State = kTaken;
}

bool Scene_Whart_SavePos::isHomeOf(int ship) const {
  const Berth home = Berth::of(ship);
  const auto isAt = [&](Vec2 place, float angle) {
    return squaredLength(home.place - place) < 1e-10f && wrapAngle(home.angle) == wrapAngle(angle);
  };
  return home.area == Game::TagScene_ID && (isAt(SavePos_obj->place(), SavePos_obj->angle()) || isAt(Abs_Pos, Abs_Rot));
}

bool Scene_Whart_SavePos::isLinedUp(const Object& ship) const {
  return distance(ship.place(), SavePos_obj->place()) < Ship_Near &&
         std::abs(wrapAngle(ship.angle()) - wrapAngle(SavePos_obj->angle())) <= kMostAskew;
}

int Scene_Whart_SavePos::conversation() const {
  constexpr int kNoShip = 9087, kOffer = 9088, kSomeonesHome = 9089, kNotToBeHad = 9091;
  return State == kFree ? kNoShip : State == kMoored ? kOffer : IsByUse ? kNotToBeHad : kSomeonesHome;
}

void Scene_Whart_SavePos::handOver() const {
  Pos_X = SavePos_obj->place().x;
  Pos_Y = SavePos_obj->place().y;
  Rot_Z = wrapAngle(SavePos_obj->angle());
  if (m_Ship_ID == 0) return;
  Ship_ID = m_Ship_ID;
  Ship_Name = secure().getText(join("Ship", Ship_ID, "_Name"));
}

void Scene_Whart_SavePos::guide() {
  const Player_Ship* ship = sailedShip();
  const bool approaches = ship && distance(Game::Player_Pos, SavePos_obj->place()) <= kApproach;
  if (!approaches)
    LightID = kIdle;
  else if (State == kTaken)
    LightID = m_Ship_ID == ship->ID ? kWelcome : kKeepOut;
  else
    LightID = isLinedUp(ship->object()) ? kWelcome : kIdle;

  SavePos_obj->activate(approaches && LightID != kKeepOut);
  LightTop_obj->art = LightTop_all[LightID];
  Light_obj->art = Light_all[LightID];
}

void Scene_Whart_SavePos::step() {
  if (sailedShip() && distance(Game::Player_Pos, SavePos_obj->place()) <= kApproach)
    Tag_v3 = Game::Player_Pos;
  else if (hasPassed(Rot_timer, 3))
    Tag_v3 = object().place() + randomOffset(10);
  const float Rot_z = heading(Top_obj->place(), Tag_v3, Top_obj->angle());
  Top_obj->angle(turnToward(Top_obj->angle(), Rot_z, 3 * frameTime()));
}
