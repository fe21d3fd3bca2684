/*
 * Adds the timed fight, the prize and the absence to a boss, and for some bosses a round of
 * firing, waiting and cover. alive() moves that round on, while chase(), rest() and die() only
 * show it, so the phases change even when nobody is being chased. The seconds counted in
 * everySecond() are handed over in pay().
 */
#include "bosses/wanted/WantedBoss.h"

#include "core/Game.h"
#include "core/view/ShakeCamera.h"

COMPONENT(WantedBoss);

void WantedBoss::Phases::fields(Fields& f) {
  f.required("FY_box_fire", FY_box_fire);
  f.required("FY_box", FY_box);
  f.required("Baoqi_obj", Baoqi_obj);
  f.required("Behit_di", Behit_di);
  f.required("Behit_top", Behit_top);
}

void WantedBoss::Phases::pass() {
  // Each phase that ends switches on the next, and leaving cover also makes a burst due.
  if (ends(Firing_state, Firing_timer)) Waitting_state = true;
  if (ends(Waitting_state, Waitting_timer)) FYing_state = true;
  if (ends(FYing_state, FYing_timer)) Firing_state = Skill_state = true;
}

bool WantedBoss::Phases::ends(bool& phase, float& clock) {
  // The phase is tested first, so only the clock of the running phase advances.
  if (!phase || !hasPassed(clock, state_timer)) return false;
  phase = false;
  // All three phases share this length, which is drawn anew as 3 to 7 s whenever one ends.
  state_timer = float(randomInt(3, 8));
  return true;
}

void WantedBoss::Phases::showFighting(const Object& boss) {
  FY_box_fire->activate(Firing_state);
  FY_box->activate(FYing_state);
  Behit_di->play("Move_di");
  Behit_top->play(Firing_state ? "Hit_top" : FYing_state ? "FY_top" : "Wait_top");
  // pass() sets this flag and only a chase clears it, so a burst that falls due without a target
  // waits for the next chase, and several such bursts become one.
  if (!Skill_state) return;
  Skill_state = false;
  ShakeCamera::quake();
  instantiate(*Baoqi_obj, boss.place(), boss.angle());
}

void WantedBoss::Phases::showWaiting() {
  Behit_di->play("Wait_di");
  Behit_top->play("Wait_top");
}

void WantedBoss::Phases::showDead() {
  FY_box_fire->activate(false);
  FY_box->activate(false);
  Behit_di->play("Dead_di");
  Behit_top->play("Dead_top");
}

void WantedBoss::fields(Fields& f) {
  Boss::fields(f);
  f("prize", prize);
  f("away", away);
  f("alwaysStaysAway", alwaysStaysAway);
  f("phases", phases);
}

void WantedBoss::validate(Problems& problems) {
  Boss::validate(problems);
  away.requireTimer(problems, Kill);
  const auto* own = object().find<RoleAttributes>();
  problems.require(!own || !own->Dead_obj, "Dead_obj would replace it before it has paid");
  if (!phases) return;
  problems.require(phases->FY_box_fire && phases->FY_box && phases->Baoqi_obj,
                   "phases need FY_box_fire, FY_box and Baoqi_obj");
  requireStates(problems, "Behit_di", phases->Behit_di, {"Wait_di", "Move_di", "Dead_di"});
  requireStates(problems, "Behit_top", phases->Behit_top, {"Wait_top", "Hit_top", "FY_top", "Dead_top"});
}

void WantedBoss::prepare() {
  if (phases) phases->state_timer = float(randomInt(2, 7));
}

void WantedBoss::showHelpless() {
  Boss::showHelpless();
  if (phases) phases->showDead();
}

void WantedBoss::everySecond() {
  Boss::everySecond();
  if (Boss_on) ++Boss_KillTimer;
}

void WantedBoss::alive() {
  Boss::alive();
  if (phases) phases->pass();
}

void WantedBoss::chase(Object& target) {
  if (phases) phases->showFighting(object());
  Boss::chase(target);
}

void WantedBoss::rest() {
  if (phases) phases->showWaiting();
  Boss::rest();
}

void WantedBoss::die() {
  if (phases) phases->showDead();
  Boss::die();
}

void WantedBoss::pay() {
  // The absence, the prize and the kill time are settled only when fallsLast() holds; the base's
  // payment follows in either case. staysAway() later asks for the absence under the same Kill.
  if (fallsLast()) {
    away.begin(Kill);
    prize.give(Kill);
    Game::Boss_SetKillTimer(Kill, Boss_KillTimer);
  }
  Boss::pay();
}
