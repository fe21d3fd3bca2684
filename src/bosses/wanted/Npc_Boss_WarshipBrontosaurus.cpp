/*
 * Runs a walking boss that ignores its attackers until `on` is set, and then makes one attack at a
 * time. alive() passes `on` to the eyes and turrets, while act() moves the body as long as `move`
 * is Plod. fight() chooses a move and works it off over as many steps as it needs, after which
 * ReTurn_Skill() brings back Plod. The feet follow the clock Chongji_CD, which plod() drives and
 * stride() only reads.
 */
#include "bosses/wanted/Npc_Boss_WarshipBrontosaurus.h"

#include <algorithm>
#include <utility>

#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "units/Npc_autoFire.h"

namespace {

constexpr int kProvokedOneIn = 10, kHitsOverlooked = 99;
constexpr float kProvokingHealth = 0.7f, kAttackPerRage = 0.2f;
constexpr float kWaypointSeconds = 30, kStepSeconds = 3, kStepWarning = 1.2f;
constexpr int kStones = 10, kShells = 20;
constexpr float kStoneSeconds = 2, kMarkingEvery = 10, kBarrageDelay = 3, kShellSeconds = 0.5f, kTailEvery = 5;
constexpr float kWreckBurstSeconds = 4;

// `below` itself is not drawn, so tenths(0, 15) gives 0 to 1.4. The results go into clocks as a
// head start, which shortens the next wait by a random amount.
float tenths(int from, int below) { return float(randomInt(from, below)) / 10; }

}  // namespace

COMPONENT(Npc_Boss_WarshipBrontosaurus);

void Npc_Boss_WarshipBrontosaurus::fields(Fields& f) {
  WantedBoss::fields(f);
  f("passing", passing);
  f("Move_Tag_obj", Move_Tag_obj);
  f("Paitai_obj", Paitai_obj);
  f("Jiaodian", Jiaodian);
  f("wei_an_obj", wei_an_obj);
  f("provokedLook", provokedLook);
  f("call", call);
  f("stoneRain", stoneRain);
  f("Say_obj", Say_obj);
  f("Skill_1_obj", Skill_1_obj);
  f("Skill_2_bullet", Skill_2_bullet);
  f("footfall", footfall);
  f("stone", stone);
  f("shell", shell);
  f("bomb", bomb);
}

void Npc_Boss_WarshipBrontosaurus::validate(Problems& problems) {
  WantedBoss::validate(problems);
  problems.require(provokedLook && Say_obj && Skill_1_obj && Skill_2_bullet,
                   "it needs its eyes, call, rockfall and flare");
  requireStates(problems, "Npc_an", Npc_an, {"di_all_wait", "di_all_skill"});
  problems.require(!Move_Tag_obj.empty() && Jiaodian.size() == 4 && !wei_an_obj.empty(),
                   "it needs waypoints, four feet and a tail");
  for (const Ref<Object>& foot : Jiaodian) problems.require(foot && foot->child("Mark"), "a foot has no child Mark");
  for (int joint = 1; const Ref<Animator>& tail : wei_an_obj) {
    const std::string name = join("wei_", joint++);
    requireStates(problems, "wei_an_obj", tail, {(name + "_left").c_str(), (name + "_right").c_str()});
  }
}

void Npc_Boss_WarshipBrontosaurus::prepared() {
  WantedBoss::prepared();
  Start_rot = object().angle();
  stats().IsNeutral = !on;
  // Remembered before stride() first shifts the feet. It sets every place from these, so its
  // offsets do not add up from step to step.
  for (const Ref<Object>& foot : Jiaodian) footholds.push_back(foot->localPlace());
  ReTurn_Skill();
  object().place(anyWaypoint());
}

Vec2 Npc_Boss_WarshipBrontosaurus::anyWaypoint() const {
  return Start_v3 + Move_Tag_obj[std::size_t(randomInt(0, int(Move_Tag_obj.size())))];
}

void Npc_Boss_WarshipBrontosaurus::ReTurn_Skill() {
  move = Move::Plod;
  Skill_1_obj->activate(false);
  Skill_2_timer = Skill_3_timer = 0;
  Skill_5_on = false;
  // A start of 0 to 9 s is set against the 5 s of kTailEvery, so from 5 upward the tail is due at
  // the next check.
  Skill_5_timer = float(randomInt(0, 10));
}

// ---- every frame ----

void Npc_Boss_WarshipBrontosaurus::GetRoleAttributes() {
  WantedBoss::GetRoleAttributes();
  AtkRateUp += Rage_power * kAttackPerRage;
  HitTag = Side::All;
}

void Npc_Boss_WarshipBrontosaurus::wasHit() {
  WantedBoss::wasHit();
  // The terms are tried in order, so FindValue counts only hits that fail the one-in-ten roll. The
  // hundredth of those provokes it, and so does a hit that leaves it at 70% health or less.
  on = on || oneIn(kProvokedOneIn) || ++FindValue > kHitsOverlooked ||
       float(stats().Hp) <= kProvokingHealth * float(stats().Hp_max);
}

void Npc_Boss_WarshipBrontosaurus::alive() {
  WantedBoss::alive();
  stats().IsNeutral = !on;
  provokedLook->activate(on);
  if (Game::InTown) object().pose(Start_v3, Start_rot);
  for (const Ref<Npc_autoFire>& turret : Paitai_obj) turret->Stop = !on || stats().Debuff_Auto_on;
}

void Npc_Boss_WarshipBrontosaurus::die() {
  for (const Ref<Npc_autoFire>& turret : Paitai_obj) {
    turret->Stop = true;
    turret->Look_on = false;
  }
  ReTurn_Skill();
  provokedLook->activate(false);
  for (const Ref<Animator>& tail : wei_an_obj) tail->speed = 0;
  for (const Ref<Object>& foot : Jiaodian) foot->at("Mark").activate(false);
  WantedBoss::die();
}

void Npc_Boss_WarshipBrontosaurus::whileDead() {
  if (Dead_timer >= kWreckBurstSeconds) return;
  Dead_timer += frameTime();
  if (!hasPassed(Dead_on_cd, 0.4f)) return;
  // A head start of 0 or 0.1 s puts the bursts 0.3 to 0.4 s apart.
  Dead_on_cd = tenths(0, 2);
  instantiate(*Effect_dead, object().place() + randomOffset(40, 0.1f));
  ShakeCamera::quake();
}

// ---- every step ----

void Npc_Boss_WarshipBrontosaurus::act() {
  if (hasPassed(call.timer, call.seconds)) {
    call.begin();
    instantiate(*Say_obj, object().place());
  }
  if (move == Move::Plod) plod();
  WantedBoss::act();
}

void Npc_Boss_WarshipBrontosaurus::rest() {
  // The base's isEngaged() is asked because this class's own is false until it is provoked. The
  // exchange stands last, so that wasPassed is set only when the lines are said.
  if (on || !WantedBoss::isEngaged() || std::exchange(wasPassed, true)) return;
  say(passing);
  MainCamera::LookAtTagObj(object());
}

void Npc_Boss_WarshipBrontosaurus::plod() {
  if (distance(object().place(), run_on_tag) <= 0.5f) {
    play("di_all_wait");
    // Without this, a step broken off late would leave its feet in mid-air and their marks lit
    // while it waits.
    Chongji_CD = 0;
  } else {
    Rot_z = headingTo(run_on_tag);
    turn(turnRate);
    advance(Speed_temp);
    play(movingState);
    if (hasPassed(Chongji_CD, kStepSeconds)) {
      ShakeCamera::tremble();
      // The diagonal pairs are feet 0 with 2 and 1 with 3. The lifted pair must land before
      // Chongji_temp is turned over to the other.
      for (const std::size_t foot : {Chongji_temp, Chongji_temp + 2}) drop(footfall, Jiaodian[foot]->place());
      Chongji_temp = 1 - Chongji_temp;
    }
  }
  stride();
  if (hasPassed(timer_run, kWaypointSeconds)) run_on_tag = anyWaypoint();
}

// Two feet swing forward, and warn of where they will come down, while the other two keep their place on the ground.
void Npc_Boss_WarshipBrontosaurus::stride() {
  // At Speed_temp 2 a step covers 6: the lifted pair goes from -3 to 3, and the other from 3 to
  // -3, which cancels the body's advance.
  const float share = Chongji_CD / kStepSeconds, swing = (share - 0.5f) * Speed_temp * kStepSeconds;
  for (std::size_t i = 0; i < Jiaodian.size(); ++i) {
    const bool isLifted = i % 2 == Chongji_temp;
    Object& foot = *Jiaodian[i];
    foot.localPlace(footholds[i] + Vec2{0, isLifted ? swing : -swing});
    // The foot grows until share is 10/11, to a scale of about 1.18, and drops back to 1 in the
    // short rest of the step.
    foot.localScale(isLifted ? 1 + 0.2f * std::min(share, 10 * (1 - share)) : 1);
    foot.at("Mark").activate(isLifted && move == Move::Plod && Chongji_CD > kStepSeconds - kStepWarning);
  }
}

// These are separate ifs in this order, so a chosen move starts in the same step, and a marking
// can run straight on to its first bomb.
void Npc_Boss_WarshipBrontosaurus::fight(Object&) {
  if (move == Move::Plod) chooseMove();
  if (hearsAlarm() && oneIn(2)) stoneRain.timer += 100;
  if (move == Move::StoneRain) rainStones();
  if (move == Move::Marking) mark();
  if (move == Move::Barrage) fireBarrage();
  if (move == Move::Bombardment) bombard();
  swingTail();
}

void Npc_Boss_WarshipBrontosaurus::chooseMove() {
  if (begins(stoneRain)) {
    move = Move::StoneRain;
    Skill_1_obj->place(object().place());
    Skill_1_obj->activate(true);
  } else if (hasPassed(Skill_2_timer, kMarkingEvery)) {
    move = Move::Marking;
  }
  // plod() does not run during an attack, so the feet are set once more under the new `move`. This
  // puts out their marks, which would otherwise stay lit throughout.
  stride();
}

void Npc_Boss_WarshipBrontosaurus::rainStones() {
  play("di_all_skill");
  if (!hasPassed(Skill_1_cd, kStoneSeconds)) return;
  // The next stone follows after 0.6 to 2 s.
  Skill_1_cd = tenths(0, 15);
  drop(stone, Skill_1_obj->place());
  ShakeCamera::tremble();
  drop(footfall, Jiaodian[0]->place());
  drop(footfall, Jiaodian[1]->place());
  if (++Skill_1_stoneMax < kStones) return;
  Skill_1_stoneMax = 0;
  play("di_all_wait");
  ReTurn_Skill();
}

void Npc_Boss_WarshipBrontosaurus::mark() {
  // It stays in Marking and tries again at the next step until the target has a place.
  if (Tag_V3 == Game::Null_V3 || Tag_V3 == Game::Zero_V3) return;
  instantiate(*Skill_2_bullet, Tag_V3);
  Skill_3_bulletV3 = Tag_V3;
  Skill_4_bulletV3 = Game::Player_Pos;
  // Has to come before the new move is set, since it sets Plod; it also zeroes the clock of the
  // barrage's delay.
  ReTurn_Skill();
  move = oneIn(4) ? Move::Barrage : Move::Bombardment;
  shotsLeft = move == Move::Barrage ? kShells : randomInt(6, 8);
}

void Npc_Boss_WarshipBrontosaurus::fireBarrage() {
  Skill_3_timer += frameTime();
  // The clock between shells stands still until the delay is over.
  if (Skill_3_timer < kBarrageDelay || !hasPassed(Skill_3_cd, kShellSeconds)) return;
  Skill_3_cd = tenths(1, 5);
  drop(shell, Skill_3_bulletV3 + randomOffset(30, 0.1f));
  if (--shotsLeft == 0) ReTurn_Skill();
}

void Npc_Boss_WarshipBrontosaurus::bombard() {
  drop(bomb, Skill_4_bulletV3 + randomOffset(60, 0.1f));
  if (--shotsLeft == 0) ReTurn_Skill();
}

void Npc_Boss_WarshipBrontosaurus::swingTail() {
  if (!Skill_5_on && move == Move::Plod) Skill_5_on = hasPassed(Skill_5_timer, kTailEvery);
  // A swing that is due waits until the first joint has played to its end; that joint speaks for
  // all, as they are restarted together.
  if (!Skill_5_on || wei_an_obj.front()->progress() < 1) return;
  Skill_5_on = false;
  const char* side = oneIn(2) ? "_left" : "_right";
  for (int joint = 1; const Ref<Animator>& tail : wei_an_obj) tail->restart(join("wei_", joint++, side));
}
