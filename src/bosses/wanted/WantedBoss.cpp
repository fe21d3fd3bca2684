#include "bosses/wanted/WantedBoss.h"

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/MainCamera.h"
#include "core/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"
#include "items/Game_TankWeapon.h"
#include "party/Game_Hunter.h"

namespace {
constexpr int kFirstPrizeRate = 100, kPrizeRate = 5;  // percent
}  // namespace

COMPONENT(WantedBoss);

void WantedBoss::Prize::fields(Fields& f) {
  f("Type", Type);
  f("ID", ID);
  f("materials", materials);
}

void WantedBoss::Line::fields(Fields& f) {
  f.required("text", text);
  f("SayObjID", SayObjID);
  f("spoken", spoken);
}

void WantedBoss::Phases::fields(Fields& f) {
  f.required("FY_box_fire", FY_box_fire);
  f.required("FY_box", FY_box);
  f.required("Baoqi_obj", Baoqi_obj);
  f.required("Behit_di", Behit_di);
  f.required("Behit_top", Behit_top);
}

void WantedBoss::Phases::pass() {
  if (ends(Firing_state, Firing_timer)) Waitting_state = true;
  if (ends(Waitting_state, Waitting_timer)) FYing_state = true;
  if (ends(FYing_state, FYing_timer)) Firing_state = Skill_state = true;
}

bool WantedBoss::Phases::ends(bool& phase, float& clock) {
  if (!phase || !hasPassed(clock, state_timer)) return false;
  phase = false;
  state_timer = float(randomInt(3, 8));
  return true;
}

void WantedBoss::Phases::showFighting(const Object& boss) {
  FY_box_fire->activate(Firing_state);
  FY_box->activate(FYing_state);
  Behit_di->play("Move_di");
  Behit_top->play(Firing_state ? "Hit_top" : FYing_state ? "FY_top" : "Wait_top");
  if (!Skill_state) return;
  Skill_state = false;
  ShakeCamera::SetZhendong(false, 6, 1);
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
  HeavyEnemy::fields(f);
  f("prize", prize);
  f("secondsAway", secondsAway);
  f("sighting", sighting);
  f("phases", phases);
}

// One without a home stands as it was put.
void WantedBoss::faceAtRandom() {
  if (leash != Leash::None) HeavyEnemy::faceAtRandom();
}

void WantedBoss::prepare() {
  HeavyEnemy::prepare();
  if (phases) phases->state_timer = float(randomInt(2, 7));
  const int* away = Game_EventTimer::named(timerKey());
  if (away && *away > 0 && stats().Reward_on) destroy(object());
}

void WantedBoss::GetRoleAttributes() {
  Rage_power = stats().Rage_power;
  HeavyEnemy::GetRoleAttributes();
}

// The first hit raises the alarm and makes it look round at once.
void WantedBoss::wasHit() {
  if (BeHit_InOut) return;
  Game::IsApcSkill_on = true;
  timer = 1;
}

void WantedBoss::showHelpless() {
  HeavyEnemy::showHelpless();
  if (phases) phases->showDead();
}

bool WantedBoss::losesSight() const {
  return toPlayer_V3 > float(See_Num) && (leash == Leash::None || toStart_V3 > toStart_V3_max);
}

void WantedBoss::everySecond() {
  if (Boss_on) ++Boss_KillTimer;
}

void WantedBoss::alive() {
  HeavyEnemy::alive();
  if (phases) phases->pass();
}

void WantedBoss::chase(Object& target) {
  Game::Boss_on = Boss_on = true;
  if (!NpcSay_on && stats().Reward_on) {
    NpcSay_on = true;
    introduce();
  }
  if (phases) phases->showFighting(object());
  fight(target);
}

void WantedBoss::introduce() {
  std::vector<std::string> Name, Icon, SayList;
  std::vector<int> SayObjID;
  for (const Line& line : sighting) {
    Name.push_back(line.spoken ? stats().Name : "");
    Icon.push_back(line.spoken ? stats().IconName : "");
    SayList.push_back(replaceAll(line.text, "{Name}", stats().Name));
    SayObjID.push_back(line.SayObjID);
  }
  UI_NpcSay::SayListOn(Name, Icon, SayList, int(SayList.size()), SayObjID);
  MainCamera::LookAtTagObj(object());
  showOverhead(load("Prefabs/Tip_Find_obj"));
}

void WantedBoss::rest() {
  if (phases) phases->showWaiting();
  if (leash == Leash::None || isHome()) return play("Wait");
  Rot_z = headingHome();
  run(homeTurnRate);
}

void WantedBoss::run(float rate) {
  if (stats().IsMechanics) return drive(rate);
  turn(rate);
  advance(Speed);
  if (!BeHitting) play("Run");
}

void WantedBoss::die() {
  UI_fire::Say_Defeat_on = true;
  Game::BulletTime_on = true;
  if (phases) phases->showDead();
  HeavyEnemy::die();
}

void WantedBoss::pay() {
  if (int* away = Game_EventTimer::named(timerKey())) *away = secondsAway;
  plain().setInt(timerKey(), secondsAway);

  const bool isFirstKill = plain().getInt(Kill + "_Kill") == 0;
  if (isFirstKill) plain().setInt(Kill + "_Kill", 1);
  const int materials = prize.materials + randomInt(0, Game_Hunter::Skill_AssistItemsGetNum);
  const int skin = randomInt(0, 5);
  Game_TankWeapon::GetWeapon(prize.Type, prize.ID, materials, isFirstKill ? kFirstPrizeRate : kPrizeRate, skin);

  Game::Boss_SetKillTimer(Kill, Boss_KillTimer);
  HeavyEnemy::pay();
}
