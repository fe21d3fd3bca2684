/*
 * Adds the course of a boss fight to an Enemy. While it is engaged, chase() sets the flag for its
 * kind of fight, introduces it once and hands each step to fight(), for which begins() runs the
 * clocks of the skills. act() notices when the engagement has ended and calls standDown().
 * Otherwise rest() lets it wander, wait or walk home.
 */
#include "bosses/Boss.h"

#include <algorithm>
#include <utility>

#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"

COMPONENT(Boss);

void Boss::Line::fields(Fields& f) {
  f.required("text", text);
  f("SayObjID", SayObjID);
  f("spoken", spoken);
}

void Boss::fields(Fields& f) {
  Enemy::fields(f);
  f("sighting", sighting);
  f("cry", cry);
  f("announcedByTip", announcedByTip);
  f("roar", roar, {"none", "beast", "machine"});
  f("lookWithin", lookWithin);
  f("alwaysAnnounced", alwaysAnnounced);
  f("homeTurnRate", homeTurnRate);
  f("homeCone", homeCone);
  f("wander", wander);
  f("firingSeconds", firingSeconds);
  f("hardDefence", hardDefence);
}

// One that neither has a home nor wanders stands as it was put.
void Boss::faceAtRandom() {
  if (leash != Leash::None || wander) Enemy::faceAtRandom();
}

void Boss::prepared() {
  Enemy::prepared();
  NpcSay_on = false;
  if (staysAway()) destroy(object());
}

void Boss::GetRoleAttributes() {
  Rage_power = stats().Rage_power;
  Enemy::GetRoleAttributes();
}

// The first hit raises the alarm and makes it look round at once.
void Boss::wasHit() {
  if (BeHit_InOut) return;
  Game::IsApcSkill_on = true;
  timer = 1;
}

void Boss::alive() {
  Enemy::alive();
  expire(Firing, Firing_timer, firingSeconds);
}

bool Boss::losesSight() const {
  // One with a leash must be both out of sight range and too far from home before it gives up;
  // without a leash the distance to the player alone decides.
  return toPlayer_V3 > float(See_Num) && (leash == Leash::None || toStart_V3 > toStart_V3_max);
}

void Boss::act() {
  // The exchange is evaluated only while it is not engaged, so the flag that chase() set lasts
  // through the fight and is cleared in the first step after it. That makes standDown() run once.
  if (!isEngaged() && std::exchange(IsFire, false)) standDown();
  Enemy::act();
}

void Boss::beTarget(bool isTarget) {
  object().tag(isTarget ? Tag::Npc : Tag::Scene);
  stats().CanLock = isTarget;
}

// Stores the present flag and answers yes only when it has risen: for off, on, on, off, on it says
// no, yes, no, no, yes.
bool Boss::hearsAlarm() { return !std::exchange(heardAlarm, Game::IsApcSkill_on) && heardAlarm; }

// The flag is cleared even when the draw fails, so one danger gets one draw and not one per step.
bool Boss::startles() { return std::exchange(stats().IsFindDanger, false) && oneIn(2); }

void Boss::chase(Object& target) {
  Boss_on = IsFire = true;
  (stats().IsRare ? Game::RareFight_on : stats().IsElite ? Game::EliteFight_on : Game::Boss_on) = true;
  // If somebody is speaking, the introduction is put off to a later step, since NpcSay_on stays
  // false; the fight goes on regardless.
  const bool isHeard = !UI_NpcSay::NpcSay_on;  // nobody is speaking
  if (!NpcSay_on && isHeard && (alwaysAnnounced || stats().Reward_on)) {
    NpcSay_on = true;
    introduce();
  }
  fight(target);
}

void Boss::introduce() {
  if (announcedByTip)
    shout(stats().Name + "出现了");
  else
    say(sighting);
  if (roar != Roar::None) (roar == Roar::Beast ? UI_fire::Say_BioPaoxiao_on : UI_fire::Say_MachinePaoxiao_on) = true;
  if (distance(Game::Player_Pos, object().place()) < lookWithin) MainCamera::LookAtTagObj(object());
  showOverhead(load("Prefabs/Tip_Find_obj"));
}

void Boss::say(const std::vector<Line>& lines) const {
  if (lines.empty()) return;
  // The four lists share their indices, so an unspoken line gets an empty name and icon rather
  // than no entry.
  std::vector<std::string> Name, Icon, SayList;
  std::vector<int> SayObjID;
  for (const Line& line : lines) {
    Name.push_back(line.spoken ? stats().Name : "");
    Icon.push_back(line.spoken ? stats().IconName : "");
    SayList.push_back(replaceAll(replaceAll(line.text, "{Name}", stats().Name), "{cry}", cry));
    SayObjID.push_back(line.SayObjID);
  }
  UI_NpcSay::SayListOn(Name, Icon, SayList, int(SayList.size()), SayObjID);
}

void Boss::rest() {
  // The middle is where it stands now, so without bounds its range drifts along with it.
  if (wander) return roam(*wander, object().place());
  if (leash == Leash::None || isHome()) return play("Wait");
  Rot_z = headingHome();
  if (!isWithinAngle(object().up(), Start_v3 - object().place(), homeCone)) return turn(homeTurnRate);
  run(homeTurnRate);
}

void Boss::roam(Wander& habit, Vec2 middle) {
  habit.pass(middle);
  const Vec2 way = habit.run_on_tag - object().place();
  if (length(way) <= habit.arrival) return habit.restless ? habit.giveUp() : play("Wait");
  if (stats().IsMechanics && stats().Debuff_Engine_on) return play("Wait");

  Rot_z = headingTo(habit.run_on_tag) + swerve();
  turn(habit.turnRate);
  if (Firing) return;
  play(movingState);
  if (isWithinAngle(object().up(), way, habit.cone)) advance(habit.bySpeed ? habit.speed * Speed : habit.speed);
}

void Boss::bumped(Object& other) {
  if (wander && wander->shies && (other.tag() == Tag::Scene || other.tag() == Tag::Npc || other.tag() == Tag::Apc))
    wander->giveUp();
}

void Boss::run(float rate) {
  if (stats().IsMechanics) return drive(rate);
  turn(rate);
  advance(Speed);
  if (!BeHitting) play("Run");
}

void Boss::beginFiring(float headStart) {
  Firing = true;
  Firing_timer = headStart;
}

bool Boss::begins(Skill& skill, bool wanted) {
  if (skill.on) return false;
  skill.timer += frameTime();
  // The clock has already advanced, so a skill that is overdue begins in the first step that meets
  // the other conditions. With seconds 4, overRage 6 and lessRage 1 the wait is 9 s at Rage_power
  // 1 and 5 s at 2.
  if (!wanted || skill.timer < skill.wait(Rage_power) || toTag_V3 < skill.from || toTag_V3 > skill.reach) return false;
  if (skill.cone < 180 && !pointsAtTarget(object(), skill.cone)) return false;
  if (skill.needsClearLine && !isLineClear(object().place(), Tag_V3)) return false;
  skill.begin();
  return true;
}

bool Boss::isLineClear(Vec2 from, Vec2 to, const Object* besides) const {
  return std::ranges::none_of(castRayAll(from, to, {.ignore = &object()}), [=](const RayHit& hit) {
    return hit.object != besides && (isSceneTag(hit.object->tag()) || hit.object->tag() == Tag::Water);
  });
}

void Boss::harden(bool isHard) {
  RoleAttributes& own = stats();
  // Only the first call stores Def_value, so hardening twice does not lose the soft one: 20 with a
  // hardDefence of 80 becomes 80, stays 80, and returns to 20.
  if (!softDefence) softDefence = own.Def_value;
  own.Def_value = isHard ? hardDefence : *softDefence;
  own.Immune_Debuff_Dizzy = own.Immune_Debuff_Emp = own.Immune_Debuff_Ice = isHard;
}

void Boss::die() {
  if (stats().IsElite) return Enemy::die();  // without ceremony
  // The first of a pair to fall still gets the slow motion, but not this.
  if (fallsLast()) UI_fire::Say_Defeat_on = true;
  Game::BulletTime_on = true;
  Enemy::die();
}
