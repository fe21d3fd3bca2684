#include "party/companions/Companion.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

namespace {

constexpr float kSkillCooldown = 60;
constexpr float kLeash = 20;       // further from the player than this, he makes straight for him
constexpr float kLeftBehind = 10;  // and than this, nobody waits for him
constexpr float kAtOrderPoint = 0.1f, kArrivalGap = 0.3f;

}  // namespace

Companion::Companion() {
  setsUpWhenShown = true;
  removal = Removal::Never;
  deathTag = Tag::Apc;
}

void Companion::Sight::fields(Fields& f) {
  f("usual", usual);
  f("boss", boss);
  f("usualOnFoot", usualOnFoot);
  f("bossOnFoot", bossOnFoot);
}

void Companion::fields(Fields& f) {
  Fighter::fields(f);
  f("sight", sight);
  f("turret", turret);
  f("regeneration", regeneration);
  f("firingPause", firingPause);
  f("skillTip", skillTip);
  f("refusalTip", refusalTip);
  f("answersInSafeZone", answersInSafeZone);
}

void Companion::prepare() {
  Firing = false;
  Firing_timer = sinceArrival = 0;
  TeamMoveTag_obj = nullptr;
}

void Companion::prepared() {
  RoleAttributes& own = stats();
  own.Hp = std::min(plain().getInt(healthKey(), own.Hp_max), own.Hp_max);
}

void Companion::disabled() {
  if (hasStarted()) cleanUp();
}

// ---- every frame ----

void Companion::everySecond() {
  Fighter::everySecond();
  toPlayer_V3 = distance(object().place(), Game::Player_Pos);
  const int onFoot = Game::Tank_Or_Human != 1 ? 0 : Game::Boss_on ? sight.bossOnFoot : sight.usualOnFoot;
  See_Num = Game::IsSceneHit_on ? 0 : onFoot > 0 ? onFoot : Game::Boss_on ? sight.boss : sight.usual;

  RoleAttributes& own = stats();
  if (own.Hp < 1) return;
  own.Hp = std::min(own.Hp + own.Hp_max / regeneration, own.Hp_max);
  plain().setInt(healthKey(), own.Hp);
}

void Companion::alive() {
  RoleAttributes& own = stats();
  if (Game::IsFire) WaitBack_v3 = Game::Zero_V3;  // the next call may come from somewhere else
  if (own.Skill_Use && !own.State_Inaction) {
    if (!Game::IsFire)
      comeBack();
    else if (!Game::Safe_on || answersInSafeZone)
      answerCall();
  }
  chooseLeader();
  if (firingPause > 0) expire(Firing, Firing_timer, firingPause);
  timers();
  TeamSkill_cd = std::max(TeamSkill_cd - frameTime(), 0.f);
  own.Skill_Ready = showsReady();
}

void Companion::comeBack() {
  if (WaitBack_v3 == Game::Zero_V3) {
    Game::note("跟上", 1);
    WaitBack_v3 = Game::Player_Pos + randomOffset(10) / 10;
    return willComeBack();
  }
  if (!hasPassed(WaitBack_timer, 1)) return;
  toPlayer_V3 = 0;
  stats().Skill_Use = false;
  object().pose(std::exchange(WaitBack_v3, Game::Zero_V3), Game::Player_obj ? Game::Player_obj->angle() : 0);
}

void Companion::answerCall() {
  stats().Skill_Use = false;
  if (mayUseSkill())
    useSkill();
  else
    refuseSkill();
}

void Companion::useSkill() {
  announceSkill();
  if (!skillTip.empty()) say(skillTip);
  teamSkill();
  TeamSkill_cd = kSkillCooldown;
}

void Companion::refuseSkill() const { say(join(refusalTip, " [", withDecimals(TeamSkill_cd, 1), "s]")); }

bool Companion::goesAlong() const { return !hasOrder() && !stats().IsUsing && toPlayer_V3 < kLeftBehind; }

// They go in single file, by their slots. Whoever stays behind with an order or a job does not keep the others there.
void Companion::chooseLeader() {
  TeamMoveTag_obj = Game::Player_obj;
  if (Game::IsFire || toPlayer_V3 > kLeash) return;
  for (int slot = 1, TeamID = Game_Team::slotOf(stats().ApcID); slot < TeamID; ++slot) {
    const auto* ahead = Game_Team::Apc[slot] ? Game_Team::Apc[slot]->find<Companion>() : nullptr;
    if (ahead && ahead->hasStarted() && ahead->goesAlong()) TeamMoveTag_obj = Game_Team::Apc[slot];
  }
}

// ---- every step ----

bool Companion::isEngaged() const {
  return Game::IsFire && !Game::Safe_on && toPlayer_V3 <= float(Game::ApcTeamSeeOut) && Fighter::isEngaged();
}

void Companion::act() {
  if (stats().IsUsing || !stats().On)
    atWork();
  else
    goAbout();
}

void Companion::goAbout() {
  if (!isEngaged()) return rest();
  // Whoever was sent at an enemy goes for it from now on, and not for the place where it stood.
  if (object().get<Find_TagObj>().Team_Tag_obj) stats().MovePos = {};
  Tag_V3 = Tag_obj->place();
  MovePos = hasOrder() ? stats().MovePos : Tag_V3;
  Rot_z = headingTo(isAtPost() ? Tag_V3 : MovePos);  // or a gun in his hull would never bear
  chase(*Tag_obj);
}

void Companion::rest() {
  if (!TeamMoveTag_obj) return wait();
  const Vec2 TeamMoveTag_v3 = hasOrder() ? stats().MovePos : TeamMoveTag_obj->place();
  const float way = distance(object().place(), TeamMoveTag_v3);
  if (hasOrder() ? way < kAtOrderPoint || isSpotTaken() : way < followingDistance() || hasCaughtUp()) return wait();
  Rot_z = headingPastPlayer(object(), hasOrder() ? TeamMoveTag_v3 : footprints.next(object(), TeamMoveTag_v3));
  keepUp(way);
}

// There he neither jostles for his place in the file nor treads against a long hull.
bool Companion::hasCaughtUp() const {
  return distance(object().place(), Game::Player_Pos) < followingDistance() || isAtPlayersSide(object());
}

// While the team sorts itself out after an arrival he keeps out of touch, or the use button would speak to him.
void Companion::always() {
  sinceArrival += frameTime();
  giveWay(sinceArrival < 4 ? kArrivalGap : 0);
}

// ---- helpers ----

// Or he would tread against the rock, or whoever stands there, for good.
bool Companion::isSpotTaken() const {
  Query solids = wallsFor(object());
  solids.layers |= 1u << Layer::SmallUnit | 1u << Layer::LargeUnit;
  const Vec2 place = object().place(), spot = stats().MovePos;
  const float armsLength = object().get<Collider>().radius() + kAtOrderPoint;
  const auto obstacle = castRay(place, moveToward(place, spot, armsLength), solids);
  return obstacle && obstacle->collider->contains(spot);
}

// Beside the spot will do, or two who are sent to the same one would jostle for it and never turn to the enemy.
bool Companion::isAtPost() const {
  if (!hasOrder()) return false;
  return distance(object().place(), stats().MovePos) < 1.5f * object().get<Collider>().radius() || isSpotTaken();
}

float Companion::orderPace() const {
  return hasOrder() ? std::min(distance(object().place(), stats().MovePos), 1.f) : 1;
}

void Companion::turnPastPlayer(float rate) {
  const float course = headingPastPlayer(object(), Rot_z, distance(object().place(), MovePos));
  object().angle(turnToward(object().angle(), course, rate * frameTime()));
}

bool Companion::isDue(float& clock, float seconds, bool may) {
  clock += frameTime();
  if (clock < seconds || !may) return false;
  clock = 0;
  return true;
}

void Companion::pause(float from) {
  Firing = true;
  Firing_timer = from;
}

bool Companion::canStrike(const Object& touched) const {
  if (Firing || !Game::IsFire || Game::Dead || stats().State_Inaction || stats().IsUsing) return false;
  return Tag_obj == touched && pointsAtTarget(object(), 30);
}

void Companion::say(const std::string& text) const { UI_fire::Tip(UI_fire::Color_White, text, object().place(), 2); }

void Companion::sayDefeat(const std::string& text) const {
  say(text);
  MainCamera::LookAtSpeaker(object());
  UI_NpcSay::SayUnasked(stats().Name, stats().IconName, text);
}

Vec2 Companion::roamingPoint(int reach) {
  if (hasPassed(timer_run, 5)) run_V3 = Game::Player_Pos + randomOffset(reach);
  return run_V3;
}
