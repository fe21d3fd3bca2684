/*
 * Works three machines by the step: a walker that charges, a flyer that circles and sends out
 * guards, and the guard itself. In a fight each sets its heading Rot_z, moves and aims its turret,
 * then works its weapons; the two elites fire theirs through workInBursts(). Backing off is done
 * with a negative speed, so the flags that choose the direction must be cleared before a peaceful
 * walk.
 */
#include "bosses/EliteMachines.h"

#include "core/Game.h"
#include "core/randomOffset.h"

namespace {

constexpr float kRunsBeyond = 6, kTooNear = 3, kJetSeconds = 1, kThinksEvery = 3;
constexpr float kLungeWithin = 3, kLungeCone = 30, kLungeSpeed = 10;
constexpr float kLungeSeconds = 1, kRecoverySeconds = 5, kWarningSeconds = 1;

constexpr float kFlies = 2, kBacksOff = 1.5f, kBackingSeconds = 3, kSideSeconds = 5;
constexpr float kCellSeconds = 0.1f;

}  // namespace

COMPONENT(EliteMachine);
COMPONENT(Npc_NrHeavyMecha);
COMPONENT(Npc_NrHoneycombDefenseMachine);
COMPONENT(Npc_FlightGuard);

void EliteMachine::fields(Fields& f) {
  Boss::fields(f);
  f("wall", wall);
  f("turret", turret);
}

void EliteMachine::validate(Problems& problems) {
  Boss::validate(problems);
  problems.require(turret.Paotai_rot && wander, "it needs a turret and a way to wander");
}

void EliteMachine::alive() {
  Boss::alive();
  wall.keepUp(object());
}

void EliteMachine::rest() {
  Boss::rest();
  turret.rest(*this);
}

// Only one clock runs at a time, that of the burst or that of the wait. A burst whose lasts is 0
// would never be on, and the weapon would never fire. With seconds 8 the warning starts at 7 s,
// provided the target is within reach.
void EliteMachine::workInBursts(Gun& weapon, Skill& burst) {
  if (burst.on) {
    weapon.keepFiring(shooter());
    burst.ends();
  } else {
    begins(burst);
    weapon.warn(burst.timer >= burst.seconds - kWarningSeconds && toTag_V3 <= burst.reach);
  }
}

// ---- the heavy mecha ----

void Npc_NrHeavyMecha::fields(Fields& f) {
  EliteMachine::fields(f);
  f("gatlings", gatlings);
  f("rockets", rockets);
  f("salvo", salvo);
  f("barrage", barrage);
  f("ram", ram);
  f("ramMark", ramMark);
  f("Run_obj", Run_obj);
}

void Npc_NrHeavyMecha::validate(Problems& problems) {
  EliteMachine::validate(problems);
  problems.require(ramMark && Run_obj, "it needs a ramMark and a Run_obj");
  requireStates(problems, "Npc_an", Npc_an, {"Fly", "Hit"});
}

void Npc_NrHeavyMecha::fight(Object& target) {
  Rot_z = headingTo(Tag_V3);
  if (!Firing) approach(toTag_V3 - float(target.get<RoleAttributes>().BodySize));

  // Breaks the burst off. The next one has to wait its time again, from the head start drawn when
  // this one began.
  if (toTag_V3 > salvo.reach) salvo.on = false;
  workInBursts(gatlings, salvo);
  workInBursts(rockets, barrage);
  workRam();
}

void Npc_NrHeavyMecha::approach(float gap) {
  // Held at 1 s as long as the gap is 6 or more, so the jets burn for one more second once it has
  // come closer.
  Run_timer = gap >= kRunsBeyond ? kJetSeconds : Run_timer - frameTime();
  const bool isRunning = Run_timer > 0;
  Run_obj->activate(isRunning);
  play(isRunning ? "Fly" : "Run");
  if (!isRunning && hasPassed(RD_timer, kThinksEvery)) {
    // Gives 0 or 1, so it thinks again after 3 or 2 s; until then it keeps its direction even if
    // the gap changes.
    RD_timer = float(randomInt(0, 2));
    Speed_RD = gap < kTooNear;
  }
  advance(isRunning ? 2 * Speed : Speed_RD ? -Speed : Speed);
  turn(turnRate);
  turret.aim(*this);
}

// For a second out of every six.
void Npc_NrHeavyMecha::workRam() {
  const bool isNear = toTag_V3 <= 2 * kLungeWithin;
  ramMark->activate(isNear && (Skill_3_on || Skill_3_timer >= kRecoverySeconds - kWarningSeconds));
  // Shots that are still out bar a second lunge; the end of the window switches them off.
  const bool isOut = ram.shots->isActive();
  if (Skill_3_on && !isOut && toTag_V3 <= kLungeWithin && pointsAtTarget(*turret.Paotai_rot, kLungeCone))
    return lunge();
  if (!hasPassed(Skill_3_timer, Skill_3_on ? kLungeSeconds : kRecoverySeconds)) return;
  Skill_3_on = !Skill_3_on;
  if (!Skill_3_on) ram.shots->activate(false);
}

void Npc_NrHeavyMecha::lunge() {
  Npc_an->restart("Hit");
  // The turret's direction allowed the lunge, but dart() follows the body's, so the body has to be
  // turned first. Firing then keeps approach() from moving it.
  object().angle(Rot_z);
  turret.Paotai_rot->angle(Rot_z);
  beginFiring();
  dart(object().up() * kLungeSpeed);
  ram.arm(shooter()).activate(true);
}

void Npc_NrHeavyMecha::holdFire() {
  gatlings.cease();
  rockets.cease();
  for (const Ref<Object>& part : {Ref<Object>(ram.shots), ramMark, Run_obj}) part->activate(false);
}

// It stops dead at what it was after.
void Npc_NrHeavyMecha::bumped(Object& other) {
  EliteMachine::bumped(other);
  if (Skill_3_on && Tag_obj == other) object().get<Body>().velocity = {};
}

// ---- the honeycomb ----

void Npc_NrHoneycombDefenseMachine::fields(Fields& f) {
  EliteMachine::fields(f);
  f("gun", gun);
  f("salvo", salvo);
  f("swarm", swarm);
}

void Npc_NrHoneycombDefenseMachine::refreshSpeed() { Speed = MoveSpeed_rate * (RD_on ? -kBacksOff : kFlies); }

void Npc_NrHoneycombDefenseMachine::alive() {
  EliteMachine::alive();
  if (hasPassed(Rot_timer, kSideSeconds)) Rot_temp = 1 - Rot_temp;
  // This clock runs only while it backs off. A retreat lasts 3 s, or 2 when the one before left a
  // head start of 1.
  if (!RD_on || !hasPassed(RD_on_timer, kBackingSeconds)) return;
  RD_on = false;
  RD_on_timer = float(randomInt(0, 2));
}

void Npc_NrHoneycombDefenseMachine::fight(Object&) {
  const bool isNear = toTag_V3 <= float(See_Num / 2);
  RD_on |= isNear;
  Rot_z = headingTo(Tag_V3) + aside(isNear ? 60 : 30);
  turn(turnRate);
  advance(Speed);
  turret.aim(*this);

  gun.Penetrate = !Game::InSide_on;
  workInBursts(gun, salvo);
  // Nothing in fight() ends the swarm. Once on, it goes on replacing lost guards, one at a time
  // and about 0.1 s apart.
  if (!swarm.on) begins(swarm);
  if (swarm.on && hasPassed(Skill_2_cd, kCellSeconds)) sendGuard();
}

// One for the first cell whose guard is gone. It is worth nothing.
void Npc_NrHoneycombDefenseMachine::sendGuard() {
  for (Ref<Object>& guard : Skill_2_obj) {
    if (guard) continue;
    guard = instantiate(load("Npc_FlightGuard"), object().place() + randomOffset(5, 0.1f), object().angle());
    guard->get<RoleAttributes>().Reward_on = false;
    return;
  }
}

void Npc_NrHoneycombDefenseMachine::rest() {
  // Otherwise refreshSpeed() would keep Speed negative, and a wander that takes a share of Speed
  // would go backwards.
  RD_on = false;
  EliteMachine::rest();
}

// ---- a guard ----

void Npc_FlightGuard::fields(Fields& f) {
  Enemy::fields(f);
  f("footwork", footwork);
  f("turret", turret);
  f("gun", gun);
}

void Npc_FlightGuard::GetRoleAttributes() {
  Enemy::GetRoleAttributes();
  if (stats().State_Inaction) stats().Hp = 0;
}

void Npc_FlightGuard::refreshSpeed() { Speed = MoveSpeed_rate * (footwork.RD_on ? -footwork.backSpeed : Speed_temp); }

void Npc_FlightGuard::alive() {
  Enemy::alive();
  footwork.pass(Rot_temp);
}

// walks() divides its steps: while it is true flit() moves the guard and the gun is not worked,
// while it is false the guard hangs still and shoots. The turret aims in both.
void Npc_FlightGuard::chase(Object&) {
  Rot_z = headingTo(Tag_V3) + aside(footwork.keepDistance(toTag_V3, See_Num));
  flit();
  turret.aim(*this);
  gun.Penetrate = !Game::InSide_on;
  gun.warn(footwork.isAboutToShoot());
  if (!footwork.walks()) work(gun);
}

void Npc_FlightGuard::rest() {
  if (!isHome()) {
    Rot_z = headingTo(Start_v3);
    footwork.RD_on = false;
    flit();
  }
  turret.rest(*this);
}

void Npc_FlightGuard::flit() {
  if (!footwork.walks()) return;
  turn(turnRate);
  advance(Speed);
}
