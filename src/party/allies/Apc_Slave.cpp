#include "party/allies/Apc_Slave.h"

#include <algorithm>

#include "core/Game.h"
#include "core/randomOffset.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/UseTarget.h"
#include "party/Game_Hunter.h"
#include "party/Game_Team.h"

COMPONENT(Apc_Slave);

namespace {

constexpr float kCatchesUpFrom = 50;
constexpr float kBlowSeconds = 0.2f, kBoardingSeconds = 0.2f;

std::string nameOf(const std::string& id) { return plain().getText(id + "_Name"); }

// He is his own master again, wherever his way leads him.
void release(const std::string& id) {
  plain().setText(id + "_Name", "");
  plain().setInt(id + "_Have", 0);
}

const script::Effects effects{{"letGo", {script::Kind::Person}, [](const script::Call& c) {
                                 const std::string& id = Game_Team::Team_ApcID[c.row(0)];
                                 release(id);
                                 Game_Hunter::HunterGaE(clamp(plain().getInt(Game_Team::key(id, "Hp")) / 200, 1, 30));
                               }}};

}  // namespace

void Apc_Slave::fields(Fields& f) {
  Escort::fields(f);
  f("Hit_obj1", Hit_obj1);
  f("Hit_obj2", Hit_obj2);
  f("Hitdian", Hitdian);
  f("Dead_obj", Dead_obj);
}

void Apc_Slave::validate(Problems& problems) {
  Escort::validate(problems);
  requireStates(problems, "Npc_an", Npc_an, {"Hit", "Move", "Stand"});
  problems.require(Hitdian && Dead_obj && Dead_obj->find<Apc_NpcSay>(), "it needs Hitdian, and a Dead_obj that talks");
}

void Apc_Slave::prepared() {
  RoleAttributes& own = stats();
  own.Hp = std::min(plain().getInt(Game_Team::key(id(), "Hp"), own.Hp_max), own.Hp_max);
}

// While the player travels alone, dreams or has taken him aboard, he is out of the world.
void Apc_Slave::frame() {
  InTank_on = InTank_on && playerIsVehicle();
  const bool isAway = Game::User_OnlyOne || Game::IsInDream_on || InTank_on;
  if (std::exchange(IsDisable, isAway) != isAway) {
    NowScene_obj = nullptr;
    toPlayer_V3 = 0;  // or he would have to catch up at once
    stats().IsInvincible = isAway;
  }
  if (isAway)
    object().place(Game::Null_V3);
  else if (NowScene_obj != Game::Scene_TagObj)
    joinPlayer();
}

// Whoever comes ashore is still on his ship by Player_Pos.
void Apc_Slave::joinPlayer() {
  if (Game::Scene_TagObj_PlayerOutdian == Game::Null_V3 || UI_fire::ToNextScene_heidi_on || Game::InShip_on) return;
  NowScene_obj = Game::Scene_TagObj;
  sinceJoining = 0;
  object().place(Game::Player_obj->place() + randomOffset(5, 0.1f));
}

void Apc_Slave::everySecond() {
  Escort::everySecond();
  See_Num = sightInFight();
  InTank = plain().getInt(Game_Team::key(id(), "inTank")) == 1;
  if (nameOf(id()).empty()) {
    release(id());
    return destroy(object());
  }
  RoleAttributes& own = stats();
  if (own.Hp < 1) return;
  own.Hp = std::min(own.Hp + own.Hp_max / 1000, own.Hp_max);
  plain().setInt(Game_Team::key(id(), "Hp"), own.Hp);
}

void Apc_Slave::refreshSpeed() { Speed = MoveSpeed_rate * (Game::Safe_on ? 0.8f : Speed_temp); }

void Apc_Slave::alive() {
  expire(Firing, Firing_timer, kBlowSeconds);
  if (IsDisable || Game::IsFire || toPlayer_V3 < kCatchesUpFrom || stats().State_Inaction) return;
  toPlayer_V3 = 0;
  Game::note("跟上", 1);
  object().place(Game::Player_Pos + Vec2{0.1f, 0.1f});
}

bool Apc_Slave::wantsAboard() const { return InTank && playerIsVehicle(); }

void Apc_Slave::act() {
  if (!IsDisable) Escort::act();
}

// After an arrival he keeps out of touch, or the use button would speak to him instead of opening a door.
void Apc_Slave::always() {
  sinceJoining += frameTime();
  giveWay(sinceJoining < 4 ? 0.3f : 0);
}

bool Apc_Slave::isEngaged() const {
  return Game::IsFire && !Game::Safe_on && Escort::isEngaged() &&
         distance(object().place(), Game::Player_Pos) <= float(See_Num);
}

void Apc_Slave::chase(Object& target) {
  Rot_z = headingPastPlayer(object(), wantsAboard() ? Game::Player_Pos : target.place());
  stride();
}

void Apc_Slave::rest() {
  const float way = distance(object().place(), Game::Player_Pos);
  const bool hasCaughtUp = way <= (Game::Safe_on ? 0.5f : 1) || isAtPlayersSide(object());
  if (hasCaughtUp && !wantsAboard()) return idle(Game::Safe_on ? "Stand" : "Wait");
  Rot_z = headingPastPlayer(object(), footprints.next(object(), Game::Player_Pos));
  stride(Game::Safe_on ? "Move" : movingState, clamp(way - 0.5f, 0.2f, 3));
}

void Apc_Slave::touching(Object& other) {
  if (IsDisable || Game::Dead || stats().State_Inaction) return;
  if (Game::IsFire && Tag_obj == other && !Firing && pointsAtTarget(object(), 30)) strike();
  if (wantsAboard() && Game::Player_obj == other && hasPassed(inTank_timer, kBoardingSeconds)) board();
}

void Apc_Slave::strike() {
  Firing = true;
  Npc_an->restart("Hit");
  (oneIn(5) ? Hit_obj2 : Hit_obj1).release(shooter(), *Hitdian);
}

void Apc_Slave::board() {
  UI_fire::Tip(UI_fire::Color_White, "来了", object().place(), 1);
  UI_fire::Say_opendoor_on = true;
  InTank_on = true;
}

void Apc_Slave::die() {
  const std::string name = nameOf(id());
  sayGroan();
  UI_All::TipAfterFight(UI_All::Color_Red + "失去了 " + name);
  Object& remains = instantiate(*Dead_obj, object().place(), object().angle());
  remains.get<Apc_NpcSay>().PasserbySay_Roll = {"（" + name + "的尸体）"};
  release(id());
  plain().setInt(Game_Team::key(id(), "Hp"), 0);
  sink();
}
