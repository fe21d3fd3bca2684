// What the ant queen does to whoever comes near, and to whoever does not. One skill runs at a time; the first that is
// due begins, a second after the last one ended.
#include <algorithm>

#include "bosses/nest/AntGeneral.h"
#include "bosses/nest/Npc_Boss_CarlaAntQueen.h"
#include "combat/Effects.h"
#include "combat/shots/Bullet_Fly.h"
#include "core/randomOffset.h"
#include "core/view/ShakeCamera.h"
#include "hud/UI_fire.h"

namespace {

constexpr float kLungeFrom = 0.5f;
constexpr int kLeastFramesForPower = 30;
constexpr float kCrouchSeconds = 3;
constexpr float kStoneSeconds = 0.05f;
constexpr int kStoneReach = 15;
constexpr float kRaiseSeconds = 1;  // her claws are down for so long after a slam
constexpr float kDropSeconds = 0.2f;
constexpr float kDroolSeconds = 1.5f;
constexpr float kLeapTurnRate = 100, kThere = 0.5f;
constexpr float kGuardFrom = 10, kFlankFrom = 5, kFlank = 50;

}  // namespace

bool Npc_Boss_CarlaAntQueen::isBusy() {
  return std::ranges::any_of(skills(), [](const Skill* skill) { return skill->on; });
}

void Npc_Boss_CarlaAntQueen::workSkills() {
  using Queen = Npc_Boss_CarlaAntQueen;
  const auto work = [this](Skill& skill, void (Queen::*start)(), void (Queen::*goOn)(), bool isKnown = true) {
    if (skill.on) {
      beginFiring();
      (this->*goOn)();
    } else if (begins(skill, isKnown && !Firing && !isBusy())) {
      lowerGuard();
      (this->*start)();
    }
  };
  work(claws, &Queen::raiseClaw, &Queen::lunge);
  work(volley, &Queen::aimVolley, &Queen::holdVolley);
  work(quake, &Queen::crouch, &Queen::shakeNest);
  work(slams, &Queen::beginSlams, &Queen::pound);
  work(spray, &Queen::beginSpray, &Queen::spit, State_on);
  work(leap, &Queen::aimLeap, &Queen::fly, State_on);
  drool->activate(State_on && !isBusy() && spray.timer >= spray.seconds - kDroolSeconds && toTag_V3 < spray.reach);
}

// A skill that is broken off has waited as long as it ran.
void Npc_Boss_CarlaAntQueen::CloseSkill() {
  for (Skill* skill : skills()) {
    if (!std::exchange(skill->on, false)) continue;
    skill->timer = skill->age;
    playHands("Hand_Wait");
  }
  lowerGuard();
  glow(false);
  for (const Claw* claw : {&left, &right}) {
    claw->lane->activate(false);
    for (const Ref<Object>& muzzle : claw->muzzles) muzzle->at("Aim").activate(false);
  }
  for (const Ref<Object>& part : {quakeMark, innerQuake.shots, outerQuake.shots, Skill5_Effect_obj, drool, blade.shots})
    part->activate(false);
  destroy(warning);
}

// ---- the claws ----

void Npc_Boss_CarlaAntQueen::raiseClaw() {
  struckSide = TagObj_state;
  Claw& claw = struckSide == Where::Left ? left : right;
  claw.an->play(join("Hand_ToHit", combo + 1));
  claw.lane->activate(true);
}

void Npc_Boss_CarlaAntQueen::lunge() {
  if (claws.age >= kLungeFrom && !Skill1_Jump && (toTag_V3 > 2 || oneIn(3))) {
    Skill1_Jump = true;
    if (hasRoomAhead()) object().get<Body>().velocity += object().up() * (State_on ? 4.f : 2.f);
  }
  if (claws.ends()) strike();
}

void Npc_Boss_CarlaAntQueen::strike() {
  Claw& claw = struckSide == Where::Left ? left : right;
  ShakeCamera::tremble(10);
  claw.lane->activate(false);
  claw.an->restart(join("Hand_Hit", combo + 1));
  blows[combo].release(shooter(), *claw.reach).parent(&object());
  if (combo < 2 && struckSide != Where::Ahead) wave.release(shooter(), *claw.muzzles.front());
  combo = (combo + 1) % blows.size();
}

// ---- the volley ----

void Npc_Boss_CarlaAntQueen::aimVolley() {
  struckSide = TagObj_state;
  eachClaw(struckSide, [](const Claw& claw) {
    claw.an->play("Hand_ToHit3");
    claw.lane->activate(true);
  });
  isPowered = oneIn(3) && UI_fire::m_FPS > kLeastFramesForPower;
  if (!isPowered) {
    volley.age = volley.timer;
    return;
  }
  glow(true, struckSide);
  eachClaw(struckSide, [&](const Claw& claw) {
    for (std::size_t row = 0; row < rows(); ++row) claw.muzzles[row]->at("Aim").activate(true);
  });
}

void Npc_Boss_CarlaAntQueen::holdVolley() {
  if (volley.ends()) fireVolley();
}

// The later thorns of a row are slower and fall short, so that it stretches along its line.
void Npc_Boss_CarlaAntQueen::fireVolley() {
  ShakeCamera::tremble(10);
  const int thorns = !isPowered ? 1 : State_on ? 3 : 6;
  CloseSkill();
  eachClaw(struckSide, [&](const Claw& claw) {
    claw.an->restart("Hand_Hit3");
    volleyBlow.release(shooter(), *claw.reach);
    for (std::size_t row = 0; row < rows(); ++row) {
      const Object& muzzle = *claw.muzzles[row];
      spawnAt(thornFlash, muzzle);
      for (int j = 0; j < thorns; ++j) {
        auto& flying = thorn.release(shooter(), muzzle).get<Bullet_Fly>();
        flying.Speed -= float(3 * j);
        flying.Range -= float(2 * j);
      }
    }
  });
}

// ---- the quake ----

void Npc_Boss_CarlaAntQueen::crouch() { quakeMark->activate(true); }

void Npc_Boss_CarlaAntQueen::shakeNest() {
  const bool isOver = quake.ends();
  if (!isOver && quake.age < kCrouchSeconds) return playHands("Hand_Defense");

  ShakeCamera::quake(20);
  playHands("Hand_ToHit1");
  if (!innerQuake.shots->ownActive()) {
    shout("离开……这里……啊！");
    Shooter ground = shooter();
    ground.attackUp = 0;
    innerQuake.arm(ground).activate(true);
    outerQuake.arm(ground).activate(true);
  }
  if (State_on && hasPassed(Skill3_cd, kStoneSeconds)) dropStone();
  if (!isOver) return;
  CloseSkill();
  playHands("Hand_Wait");
}

void Npc_Boss_CarlaAntQueen::dropStone() {
  Skill3_cd = float(randomInt(0, 4)) * 0.01f;
  Object& stone = (oneIn(3) ? lightStone : heavyStone).release(shooter(), object());
  stone.pose(object().place() + randomOffset(kStoneReach), 0);
}

// ---- the slams ----

void Npc_Boss_CarlaAntQueen::beginSlams() {
  slamsDone = 0;
  slams.age = kRaiseSeconds;
  warning = spawnAt(slam[0].mark, *front);
}

void Npc_Boss_CarlaAntQueen::pound() {
  if (warning) {
    warning->place(front->place());
    slams.age += frameTime();
    const bool areUp = slams.age >= kRaiseSeconds;
    if (areUp) playHands("Hand_ToHit3");
    return glow(areUp);
  }
  slams.age = 0;
  ShakeCamera::tremble();
  playHands("Hand_Hit3");
  slam[slamsDone].blow.release(sparingNobody(), *front);
  if (++slamsDone < slam.size()) {
    warning = spawnAt(slam[slamsDone].mark, *front);
    return;
  }
  slams.on = false;
  CloseSkill();
}

// ---- the acid ----

void Npc_Boss_CarlaAntQueen::beginSpray() { Skill5_cd = 0; }

void Npc_Boss_CarlaAntQueen::spit() {
  Skill5_Effect_obj->activate(true);
  if (hasPassed(Skill5_cd, kDropSeconds)) acid.release(shooter(), *Skill5_Hitdian);
  if (spray.ends()) Skill5_Effect_obj->activate(false);
}

// Her torn end drips for as long as she lives.
void Npc_Boss_CarlaAntQueen::leak() {
  if (State_Tail_on || !hasPassed(State_TailHit_timer, kDropSeconds)) return;
  Shooter end = shooter();
  end.attackUp = 0;  // it only corrodes
  drip.release(end, *State_TailHit_hitdian[std::size_t(randomInt(0, int(State_TailHit_hitdian.size())))]);
}

// ---- the leap ----

// She looks for a way only when she wants to leap, and waits as long again if there is none.
void Npc_Boss_CarlaAntQueen::aimLeap() {
  const Vec2 place = object().place(), end = place + normalized(Tag_V3 - place) * toTag_V3;
  if (castRay(place, end, {.ignore = &object()})) Skill6_HitInfoScene_Can = isLineClear(place, end);
  if (!Skill6_HitInfoScene_Can) {
    leap.on = false;
    leap.timer = 0;
    return;
  }
  flight = Flight::Aiming;
  Skill6_TagPos = Tag_V3;
  warning = instantiate(*landing[0].mark, Skill6_TagPos);
  showWay(*leapPath, place, Skill6_TagPos, object().angle());
}

void Npc_Boss_CarlaAntQueen::fly() {
  leap.age += frameTime();
  if (flight == Flight::Landed) return settle();

  Rot_z = headingTo(Skill6_TagPos);
  turn(kLeapTurnRate);
  if (warning) return playHands("Hand_ToHit3");
  if (std::exchange(flight, Flight::Flying) == Flight::Aiming) {
    ShakeCamera::tremble(12);
    spawnAt(dust, object());
    blade.arm(shooter()).activate(true);
  }
  if (distance(object().place(), Skill6_TagPos) <= kThere) return land();
  object().place(mix(object().place(), Skill6_TagPos, frameTime() * 8));
}

void Npc_Boss_CarlaAntQueen::land() {
  flight = Flight::Landed;
  blade.shots->activate(false);
  object().pose(Skill6_TagPos, Rot_z);
  playHands("Hand_Hit3");
  spawnAt(dust, object());
  ShakeCamera::tremble(12);
  landing[0].blow.release(sparingNobody(), object());
  warning = spawnAt(landing[1].mark, object());
}

// The ground heaves once more after her.
void Npc_Boss_CarlaAntQueen::settle() {
  object().place(Skill6_TagPos);
  if (warning) return;
  landing[1].blow.release(shooter(), object());
  ShakeCamera::tremble(12);
  leap.on = false;
  leap.timer = oneIn(2) ? leap.seconds : float(randomInt(0, leap.headStart));
}

// ---- the guard ----

// It goes up against whoever is far off or at her side, and whatever she does takes it down.
void Npc_Boss_CarlaAntQueen::guard() {
  if (Firing || isBusy()) return lowerGuard();
  if (!Defense_on) Defense_on = toTag_V3 >= kGuardFrom || (toTag_V3 >= kFlankFrom && !pointsAtTarget(object(), kFlank));
  if (!Defense_on) return;
  for (const Claw* claw : {&left, &right}) claw->shield->activate(true);
  playHands("Hand_Defense");
}

// Before a claw is raised, or nobody would see it coming.
void Npc_Boss_CarlaAntQueen::lowerGuard() {
  if (!std::exchange(Defense_on, false)) return;
  for (const Claw* claw : {&left, &right}) claw->shield->activate(false);
  playHands("Hand_Wait");
}

// ---- all of them ----

void Npc_Boss_CarlaAntQueen::playHands(const std::string& state, Where side) {
  eachClaw(side, [&](const Claw& claw) { claw.an->play(state); });
}

void Npc_Boss_CarlaAntQueen::glow(bool isOn, Where side) {
  Power_obj->activate(isOn);
  eachClaw(side, [&](const Claw& claw) { claw.glow->activate(isOn); });
}

Shooter Npc_Boss_CarlaAntQueen::sparingNobody() const {
  Shooter all = shooter();
  all.side = Side::All;
  return all;
}
