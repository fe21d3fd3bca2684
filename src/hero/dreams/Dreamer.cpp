#include "hero/dreams/Dreamer.h"

#include "core/Game.h"
#include "core/Pacing.h"
#include "hud/Steering.h"
#include "units/Fighter.h"

COMPONENT(Dreamer);

namespace {
constexpr int kWakingInFear = 100104;
}

void Dreamer::fields(Fields& f) {
  Walker::fields(f);
  f("Player_an", Player_an);
  f("See_Num", See_Num);
}

void Dreamer::validate(Problems& problems) {
  requireStates(problems, "Player_an", Player_an, {"Wait", "Run", "Catch", "CatchMove", "Dead"});
  problems.require(Player_obj && Player_obj->find<Animator>(), "Player_obj needs an animator for BeHit");
}

void Dreamer::started() {
  Dead = Firing = false;
  applyStats(stats());
  object().get<Find_TagObj>().Input(Side::Npc, 40);
}

bool Dreamer::canAct() const { return !Game::ActionStop && !Dead && isControlled() && !stats().State_Inaction; }

void Dreamer::step() {
  if (!canAct()) return;
  trackTarget();
  act();
  if (InTown_on) return;
  walkToTappedSpot();
  walkByKeys();
}

void Dreamer::frame() {
  if (canAct() && !InTown_on) walkByStick();
}

// Also while the world is paused: he may bleed to death over a menu.
void Dreamer::lateFrame() {
  if (!isControlled()) return leaveWorld();
  showVitals();
  if (areHandsFull()) Running_Joystick = false;
  if (isPanelOpen()) Game::Running_OnClick = false;
  object().tag(Tag::Player);
  if (!Dead) {
    GetRoleAttributes();
    lookOut();
    endFinishedWalk();
    followTown();
    setSpeeds();
    expire(Firing, Firing_timer, 0.3f);
    upkeep();
    if (stats().Hp < 1) die();
  }
  stayAlert();
  Game::SeeValue = See_Num;
}

void Dreamer::GetRoleAttributes() {
  RoleAttributes& own = stats();
  object().get<Find_TagObj>().See_Num = See_Num;
  if (std::exchange(own.BeHit_On, false)) {
    if (!own.State_Inaction) Player_obj->get<Animator>().restart("BeHit");
    dropDisguise();
    wasHit();
  }
  if (own.State_Inaction) Player_an->play("Dead");
  Game::Player_State_Inaction = own.State_Inaction;
}

void Dreamer::setSpeeds() {
  Rot_Speed = 1000;
  const bool isFree = !Game::Safe_on && !Game::IsScene_Catch_on;
  const bool isBurdened = Game::IsScene_Catch_on && Game::IsScene_Catch_obj && !isHeldByCatcher();
  MoveSpeed = stats().MoveSpeed_rate * (isBurdened ? paceWithLoad() * paceUnderLoad(0.5f, 1) : pace(isFree));
}

void Dreamer::animate() {
  const bool moves = isWalking();
  if (Game::IsScene_Catch_on)
    Player_an->play(moves && !isHeldByCatcher() ? "CatchMove" : "Catch");
  else
    Player_an->play(moves ? movingPose() : "Wait");
  if (!moves && !Game::IsScene_Catch_on) straighten();
}

void Dreamer::die() {
  Dead = true;
  Game::BulletTime_on = true;
  Player_an->play("Dead");
  UI_NpcSay::Say(kWakingInFear);
}
