#include "party/companions/FootCompanion.h"

#include "areas/objects/Scene_Catch_obj.h"
#include "core/Game.h"
#include "party/Game_Team.h"

COMPONENT(FootCompanion);

void FootCompanion::fields(Fields& f) {
  Companion::fields(f);
  f("safeSpeed", safeSpeed);
  f("sideSeconds", sideSeconds);
  f("carriedLines", carriedLines);
}

void FootCompanion::validate(Problems& problems) {
  Companion::validate(problems);
  requireStates(problems, "Npc_an", Npc_an, {"Stand", "Move"});
}

std::string FootCompanion::healthKey() const { return Game_Team::key(stats().ID, "Hp"); }

void FootCompanion::showHelpless() {
  Companion::showHelpless();
  Wait_on = false;
}

void FootCompanion::everySecond() {
  Companion::everySecond();
  if (auto* handle = object().find<Scene_Catch_obj>(); handle && !stats().State_Inaction)
    handle->BeCatchSay = carriedLines;
}

void FootCompanion::refreshSpeed() { Speed = MoveSpeed_rate * (Game::Safe_on ? safeSpeed : Speed_temp); }

void FootCompanion::alive() {
  if (sideSeconds > 0 && hasPassed(Rot_timer, sideSeconds)) Rot_temp = 1 - Rot_temp;
  Companion::alive();
}

// He does not walk off a roof: only somebody who is stunned falls.
void FootCompanion::always() {
  Companion::always();
  if (!stats().State_Inaction) footing.jumps(*this, headingTo(Game::Player_Pos));
}

void FootCompanion::die() {
  Companion::die();
  sayDefeat("撤退！");  // first: whoever is dismissed is taken out of the world
  Game_Team::dismiss(stats().ID);
  Game_Team::Feel(stats().ID, -5);
  object().activate(false);
}

void FootCompanion::chase(Object&) {
  fight();
  Wait_on = false;
}

void FootCompanion::walkInFight(const std::string& state, float pace) {
  if (isHeld()) return;
  if (pace > 0)
    turnPastPlayer(turnRate);
  else
    turn(turnRate);
  if (isAtPost()) return play("Wait");
  play(state);
  advance(Speed * pace * orderPace());
}

float FootCompanion::circlingAngle() const {
  return isWithinSightBy(4) ? 0 : isWithinSightBy(3) ? 100 : isWithinSightBy(2) ? 60 : 30;
}

void FootCompanion::roam() {
  if (isHeld()) return;
  MovePos = hasOrder() ? stats().MovePos : roamingPoint(4);
  if (distance(object().place(), MovePos) <= 0.5f) {
    play("Wait");
    return roamAnew();
  }
  Rot_z = headingTo(MovePos);
  walkInFight("Run");
}

void FootCompanion::keepUp(float way) {
  if (!isHeldFollowing()) {
    turn(1000);
    advance(Speed * (hasOrder() ? orderPace() : clamp(way - 0.5f, 0.2f, 3)));
    play(Game::Safe_on ? "Move" : "Run");
    stopWaiting();
  }
  turret.turn(*this, Rot_z, turret.rate);
}

void FootCompanion::wait() {
  if (Wait_on) return;
  Wait_on = hasPassed(Wait_cd, 1);
  const std::string& state = Npc_an->state();
  const bool treadsOnTheSpot = (state == "Run" || state == "Move") && Wait_cd > 0.15f;
  if (Wait_on || treadsOnTheSpot) play(idlePose());
}

std::string FootCompanion::idlePose() const { return Game::Safe_on ? "Stand" : "Wait"; }

void FootCompanion::stopWaiting() {
  Wait_on = false;
  Wait_cd = 0;
}
