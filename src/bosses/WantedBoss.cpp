#include "bosses/WantedBoss.h"

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/MainCamera.h"
#include "core/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"
#include "items/Game_TankWeapon.h"
#include "party/Game_Hunter.h"

namespace {
constexpr int kSecondsAway = 3600;
constexpr int kFirstPrizeRate = 100, kPrizeRate = 5;  // percent
}  // namespace

COMPONENT(WantedBoss);

void WantedBoss::Prize::fields(Fields& f) {
  f("Type", Type);
  f("ID", ID);
}

void WantedBoss::Phases::fields(Fields& f) {
  f("FY_box_fire", FY_box_fire);
  f("FY_box", FY_box);
  f("Baoqi_obj", Baoqi_obj);
  f("Behit_top", Behit_top);
}

void WantedBoss::Phases::pass() {
  for (const Phase phase : {Fire, Wait, Defend}) {
    if (now != phase || !hasPassed(clock, state_timer)) continue;
    now = phase == Defend ? Fire : Phase(phase + 1);
    state_timer = float(randomInt(3, 8));
    if (now == Fire) Skill_state = true;
  }
}

void WantedBoss::Phases::show(const Object& boss) {
  FY_box_fire->activate(now == Fire);
  FY_box->activate(now == Defend);
  Behit_top->play(now == Fire ? "Hit_top" : now == Wait ? "Wait_top" : "FY_top");
  if (!Skill_state) return;
  Skill_state = false;
  ShakeCamera::SetZhendong(false, 6, 1);
  instantiate(*Baoqi_obj, boss.place(), boss.angle());
}

void WantedBoss::Phases::showDead() {
  FY_box_fire->activate(false);
  FY_box->activate(false);
  Behit_top->play("Dead_top");
}

void WantedBoss::fields(Fields& f) {
  Enemy::fields(f);
  f("prize", prize);
  f("roar", roar);
  f("phases", phases);
}

void WantedBoss::prepare() {
  if (phases) phases->state_timer = float(randomInt(2, 7));
  const int* away = Game_EventTimer::named(timerKey());
  if (away && *away > 0 && stats().Reward_on) destroy(object());
}

void WantedBoss::GetRoleAttributes() {
  Rage_power = stats().Rage_power;
  Enemy::GetRoleAttributes();
}

// The first hit raises the alarm and makes it look round at once.
void WantedBoss::wasHit() {
  if (BeHit_InOut) return;
  Game::IsApcSkill_on = true;
  timer = 1;
}

void WantedBoss::showHelpless() {
  Enemy::showHelpless();
  if (phases) phases->showDead();
}

bool WantedBoss::losesSight() const {
  return toPlayer_V3 > float(See_Num) && (leash == Leash::None || toStart_V3 > toStart_V3_max);
}

void WantedBoss::everySecond() {
  if (Boss_on) ++Boss_KillTimer;
}

void WantedBoss::alive() {
  if (phases) phases->pass();
}

void WantedBoss::chase(Object& target) {
  Game::Boss_on = Boss_on = true;
  if (!NpcSay_on && stats().Reward_on) {
    NpcSay_on = true;
    introduce();
  }
  if (phases) phases->show(object());
  fight(target);
}

void WantedBoss::introduce() {
  const std::string& Name = stats().Name;
  UI_NpcSay::SayListOn({"", "", Name}, {"", "", stats().IconName}, {"（前方大型生物）", "（" + Name + "出现了）", roar},
                       3, {7, 0, 4});
  MainCamera::LookAtTagObj(object());
  showOverhead(load("Prefabs/Tip_Find_obj"));
}

void WantedBoss::rest() {
  if (phases) phases->Behit_top->play("Wait_top");
  if (leash == Leash::None || isHome()) return play("Wait");
  Rot_z = headingTo(Start_v3);
  run();
}

void WantedBoss::run() {
  turn(turnRate);
  advance(Speed);
  if (!BeHitting) play("Run");
}

void WantedBoss::die() {
  UI_fire::Say_Defeat_on = true;
  Game::BulletTime_on = true;
  if (phases) phases->showDead();
  Enemy::die();
}

void WantedBoss::pay() {
  if (int* away = Game_EventTimer::named(timerKey())) *away = kSecondsAway;
  plain().setInt(timerKey(), kSecondsAway);

  const bool isFirstKill = plain().getInt(Kill + "_Kill") == 0;
  if (isFirstKill) plain().setInt(Kill + "_Kill", 1);
  const int materials = randomInt(1, Game_Hunter::Skill_AssistItemsGetNum + 1);
  const int skin = randomInt(0, 5);
  Game_TankWeapon::GetWeapon(prize.Type, prize.ID, materials, isFirstKill ? kFirstPrizeRate : kPrizeRate, skin);

  Game::Boss_SetKillTimer(Kill, Boss_KillTimer);
  Enemy::pay();
}
