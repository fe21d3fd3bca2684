/*
 * Gives a beast its size and speed at birth, then moves it by setting the heading Rot_z, turning
 * and advancing. chase heads for the target, while rest goes home or, without a leash, wanders
 * between random points. Contact with the target starts a bite, which sets Firing; until alive
 * clears that flag after the cooldown, isBusy holds the feet still though the body goes on
 * turning. A hit sets on, which ends the peace of a neutral one.
 */
#include "enemies/creatures/Creature.h"

#include "combat/hit/Buff_EarthquakeUp.h"
#include "core/Game.h"

namespace {
constexpr float kBiteCone = 30;
}  // namespace

COMPONENT(Creature);

Creature::Size Creature::Size::of(int roll, int middleFrom) {
  // 95 is tested first, so a middleFrom of 95 or more leaves no level 2. With 60, a roll of 59
  // gives level 1, 60 level 2 and 95 level 3.
  return roll >= 95 ? Size{3, 1.6f} : roll >= middleFrom ? Size{2, 1.3f} : Size{1, 1};
}

void Creature::Pace::fields(Fields& f) {
  f("from", from);
  f("below", below);
  f("per", per);
}

void Creature::Stroll::fields(Fields& f) {
  f("speed", speed);
  f("bySpeed", bySpeed);
  f("turnRate", turnRate);
  f("arrival", arrival);
  f("reach", reach);
  f("shies", shies);
  f("restless", restless);
  f("state", state);
}

void Creature::fields(Fields& f) {
  Enemy::fields(f);
  f("Hit_obj", teeth.shots);
  f("Atk", teeth.Atk);
  f("Crit", teeth.Crit);
  f("debuffs", teeth.payload.debuffs);
  f("suffix", teeth.payload.suffix);
  f("cooldown", cooldown);
  f("Hitdian", Hitdian);
  f("middleSizeFrom", middleSizeFrom);
  f("pace", pace);
  f("stroll", stroll);
  f("neutral", neutral);
  f("on", on);
  f("timer_run", timer_run);
}

void Creature::validate(Problems& problems) {
  Enemy::validate(problems);
  if (Npc_an && leash == Leash::None) requireStates(problems, "Npc_an", Npc_an, {stroll.state.c_str()});
  if (!teeth.shots) return;
  problems.require(bool(Hitdian), "a bite needs a Hitdian");
}

void Creature::prepare() {
  if (neutral) stats().IsNeutral = true;  // before the party's first look round
  if (middleSizeFrom > 0) rollSize();
  // Needs the Biology_Rate that rollSize has just set: a draw of 15 with per 10 at rate 1.6 gives
  // 2.4.
  if (pace) Speed_temp = Biology_Rate * (float(randomInt(pace->from, pace->below)) / pace->per);
}

void Creature::rollSize() {
  Biology_temp = randomInt(0, 100);
  const Size size = Size::of(Biology_temp, middleSizeFrom);
  Biology_Lv = size.level;
  Biology_Rate = size.rate;

  object().localScale(object().localScale() * Biology_Rate);
  // Mass grows by level, not by rate: the largest is scaled by 1.6 but weighs three times as much.
  object().get<Body>().mass *= float(Biology_Lv);
  for (int* number : {&teeth.Atk, &Exp, &Gold, &See_Num, &stats().Hp_max, &stats().Def_value})
    *number = toInt(float(*number) * Biology_Rate);
  // A bySize rate shrinks as the body grows: 160 becomes 100 at level 3.
  for (Drop& drop : drops)
    if (drop.bySize) drop.rate = toInt(float(drop.rate) / Biology_Rate);
}

void Creature::GetRoleAttributes() {
  Enemy::GetRoleAttributes();
  if (neutral) stats().IsNeutral = !on;
}

void Creature::alive() {
  Enemy::alive();
  expire(Firing, Firing_timer, cooldown);
}

void Creature::chase(Object&) {
  Rot_z = headingTo(Tag_V3);
  runOn();
}

void Creature::rest() {
  if (leash == Leash::None) return wander();
  if (isHome()) return play("Wait");
  Rot_z = headingTo(Start_v3);
  runOn();
}

void Creature::runOn() {
  turn(turnRate);
  if (isBusy()) return;
  play("Run");
  advance(Speed);
}

void Creature::wander() {
  if (distance(object().place(), run_on_tag) > stroll.arrival)
    amble(run_on_tag);
  else if (stroll.restless)
    timer_run = kStrollSeconds;
  else
    play("Wait");
  // The count also runs on the way, so a point it cannot reach is given up after ten seconds.
  if (hasPassed(timer_run, kStrollSeconds)) choosePoint();
}

void Creature::amble(Vec2 point) {
  Rot_z = headingTo(point);
  turn(stroll.turnRate);
  if (isBusy()) return;
  play(stroll.state);
  advance(stroll.bySpeed ? stroll.speed * Speed : stroll.speed);
}

void Creature::choosePoint() {
  timer_run = 0;
  run_on_tag = object().place();
  run_on_tag.x += float(randomInt(-stroll.reach, stroll.reach));
  run_on_tag.y += float(randomInt(-stroll.reach, stroll.reach));
}

void Creature::hop(float peak, float riseSeconds, bool isJump) {
  if (object().find<Buff_EarthquakeUp>()) return;
  auto& flight = object().add<Buff_EarthquakeUp>();
  flight.rateMax = peak;
  flight.timerMax = riseSeconds;
  flight.IsJump = isJump;
}

void Creature::bumped(Object& other) {
  const std::string& tag = other.tag();
  // A full timer makes the next wander choose a new point instead of pushing on against the
  // obstacle.
  if (stroll.shies && (tag == Tag::Scene || tag == Tag::Npc || tag == Tag::Apc)) timer_run = kStrollSeconds;
}

void Creature::touching(Object& other) {
  if (Tag_obj != other || !teeth.shots || isBusy() || isPeaceful() || Game::Dead || stats().State_Inaction) return;
  if (pointsAtTarget(object(), kBiteCone)) bite();
}

void Creature::bite() {
  Firing = true;
  teeth.release(shooter(), *Hitdian);
}
