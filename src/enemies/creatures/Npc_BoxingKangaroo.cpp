/*
 * Drives a hopping boxer whose hunt, stroll and punches share a little state: Hit_value picks the
 * fist, Hit_power sets the pace and weight of the blows, and Firing holds off the next hop of a
 * chase while a punch lasts. In a chase near its target, a hop backwards arms Skill_on, and a
 * later hop spends it on a dash punch. With IsTask set, the saved quest stage also decides when it
 * leaves, what the hunter may wield and what its death brings about.
 */
#include "enemies/creatures/Npc_BoxingKangaroo.h"

#include <utility>

#include "combat/hit/Buff_EarthquakeUp.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/Vocabulary.h"
#include "events/Arena.h"
#include "hero/Player_1.h"
#include "items/Human_Weapon_all.h"

COMPONENT(Npc_BoxingKangaroo);

namespace {

constexpr int kQuest = 55, kAttacks = 3, kParted = 4, kSpars = 6, kBeaten = 7;
constexpr int kTired = 40, kStrong = 18;
constexpr float kFar = 5;

int stage() { return plain().getInt(FeederTask_all::sideKey(kQuest)); }
void setStage(int stage) { plain().setInt(FeederTask_all::sideKey(kQuest), stage); }

void callKen(const script::Call&) {
  instantiate(load("Npc_BoxingKangaroo"), arena::kOpponent).get<Npc_BoxingKangaroo>().IsTask = true;
}
const script::Effects effects{{"callKen", {}, callKen}};

void giveHunter(int weapon, bool mayUseOthers) {
  Player_1::Human_Weapon_Num = weapon;
  Player_1::Hit_can = Player_1::SecondaryWeapon_can = mayUseOthers;
  Human_Weapon_all::ReTurn = true;
}

}  // namespace

void Npc_BoxingKangaroo::fields(Fields& f) {
  Creature::fields(f);
  f("Skill_Hitdian", Skill_Hitdian);
  f("powerPunch", powerPunch);
  f("dash", dash);
}

void Npc_BoxingKangaroo::validate(Problems& problems) {
  Creature::validate(problems);
  problems.require(Skill_Hitdian.size() == 2, "it has two fists");
  requireStates(problems, "Npc_an", Npc_an, {"Hit1", "Hit2"});
}

void Npc_BoxingKangaroo::GetRoleAttributes() {
  if (IsTask) stats().Reward_on = false;
  Creature::GetRoleAttributes();
}

void Npc_BoxingKangaroo::everySecond() {
  Creature::everySecond();
  if (Hit_power > 0) --Hit_power;
}

void Npc_BoxingKangaroo::alive() {
  // At no power this is 1, at 18 it is 0.64, and at 42, the most that bite() can build up, 0.16,
  // so it stays above zero.
  cooldown = 1 - 0.02f * float(Hit_power);
  Creature::alive();
  if (IsTask) keepToTheRules();
}

// In the street it loses interest at half of its strength; in the ring nothing but gloves will do.
void Npc_BoxingKangaroo::keepToTheRules() {
  if (stage() == kAttacks && stats().Hp <= stats().Hp_max / 2) {
    setStage(kParted);
    destroy(object());
  }
  if (stage() != kSpars) return;
  isSparring = true;
  if (Player_1::Human_Weapon_Num != Player_1::kGloves) giveHunter(Player_1::kGloves, false);
}

void Npc_BoxingKangaroo::die() {
  // Settled first, because the stage moves on to kBeaten below and the test would then fail.
  const bool endsTheBout = IsTask && stage() == kSpars;
  if (endsTheBout) removal = Removal::AtOnce;
  Creature::die();
  if (!endsTheBout) return;
  setStage(kBeaten);
  arena::leave();
}

// However the bout ends, the hunter gets his own weapons back, and his companions.
void Npc_BoxingKangaroo::destroyed() {
  // Only one that has been in the ring changes anything here, and only once.
  if (!std::exchange(isSparring, false)) return;
  // A saved 0 becomes weapon 1, and a number above kWeapons becomes kWeapons.
  giveHunter(clamp(plain().getInt("Human_Weapon_Num", 1), 1, Player_1::kWeapons), true);
  arena::callOff();
}

bool Npc_BoxingKangaroo::isAirborne() const { return object().find<Buff_EarthquakeUp>(); }

// Asking also winds the clock, so a second call in the same frame would bring the hop sooner.
bool Npc_BoxingKangaroo::isReadyToHop() {
  Jump_timer += frameTime();
  return Jump_timer >= 1 && !isAirborne();
}

void Npc_BoxingKangaroo::hopWith(Vec2 impulse) {
  Npc_an->restart("Run");
  hop(1.1f, 0.2f, true);
  object().get<Body>().velocity += impulse;
}

void Npc_BoxingKangaroo::chase(Object&) {
  Rot_z = headingTo(Tag_V3);
  if (Firing) return;
  turn(turnRate);
  if (!isReadyToHop()) return;
  // A random head start of at most half a second keeps the hops uneven.
  Jump_timer = 0.1f * float(randomInt(0, 5));

  const Vec2 ahead = object().up() * Speed;
  if (toTag_V3 >= kFar && BeHitting && oneIn(3)) return hopWith(object().right() * (oneIn(2) ? Speed : -Speed));
  if (toTag_V3 >= kFar) return hopWith(ahead * 2);
  // If the target gets kFar away after the hop backwards, the dash stays prepared until a hop
  // starts nearer.
  if (std::exchange(Skill_on, false)) return dashPunch();
  if (!oneIn(4)) return hopWith(ahead);
  Skill_on = true;
  hopWith(ahead * -0.5f);
  stats().Canying_on = true;
}

void Npc_BoxingKangaroo::dashPunch() {
  hopWith(object().up() * (3 * Speed));
  stats().Canying_on = true;
  Firing_timer = 0;
  // The release must come before swing(), which passes Hit_value on to the other fist.
  dash.release(shooter(), *Skill_Hitdian[Hit_value]).parent(&object());
  swing();
}

void Npc_BoxingKangaroo::rest() {
  Hit_power = 0;
  if (distance(object().place(), run_on_tag) <= 1) {
    // Filling the clock makes the check below choose a new point at once; a point it can't reach
    // is given up when the time runs out.
    timer_run = kStrollSeconds;
  } else {
    Rot_z = headingTo(run_on_tag);
    turn(turnRate);
    if (!isBusy() && isReadyToHop()) {
      Jump_timer = 0;
      hopWith(object().up() * Speed);
    }
  }
  if (hasPassed(timer_run, kStrollSeconds)) choosePoint();
}

void Npc_BoxingKangaroo::touching(Object& other) {
  if (!isAirborne()) Creature::touching(other);
}

void Npc_BoxingKangaroo::bite() {
  // Power is read before it grows: with no decay between blows, the tenth punch finds 18 and is
  // the first strong one.
  Attack& punch = Hit_power >= kStrong ? powerPunch : teeth;
  if (Hit_power <= kTired) Hit_power += 2;
  punch.release(shooter(), *Skill_Hitdian[Hit_value]);
  swing();
}

void Npc_BoxingKangaroo::swing() {
  Firing = true;
  shout("欧啦", 0);
  Npc_an->restart(Hit_value == 1 ? "Hit2" : "Hit1");
  Hit_value = 1 - Hit_value;
}
