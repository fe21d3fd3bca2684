#include "bosses/Boss.h"

#include "core/Game.h"
#include "core/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"

COMPONENT(Boss);

void Boss::Line::fields(Fields& f) {
  f.required("text", text);
  f("SayObjID", SayObjID);
  f("spoken", spoken);
}

void Boss::fields(Fields& f) {
  Enemy::fields(f);
  f("sighting", sighting);
  f("alwaysAnnounced", alwaysAnnounced);
  f("homeTurnRate", homeTurnRate);
}

// One without a home stands as it was put.
void Boss::faceAtRandom() {
  if (leash != Leash::None) Enemy::faceAtRandom();
}

void Boss::prepared() {
  Enemy::prepared();
  if (staysAway()) destroy(object());
}

void Boss::GetRoleAttributes() {
  Rage_power = stats().Rage_power;
  Enemy::GetRoleAttributes();
}

// The first hit raises the alarm and makes it look round at once.
void Boss::wasHit() {
  if (BeHit_InOut) return;
  Game::IsApcSkill_on = true;
  timer = 1;
}

bool Boss::losesSight() const {
  return toPlayer_V3 > float(See_Num) && (leash == Leash::None || toStart_V3 > toStart_V3_max);
}

void Boss::chase(Object& target) {
  Boss_on = true;
  (stats().IsRare ? Game::RareFight_on : Game::Boss_on) = true;
  if (!NpcSay_on && (alwaysAnnounced || stats().Reward_on)) {
    NpcSay_on = true;
    introduce();
  }
  fight(target);
}

void Boss::introduce() {
  say(sighting);
  MainCamera::LookAtTagObj(object());
  showOverhead(load("Prefabs/Tip_Find_obj"));
}

void Boss::say(const std::vector<Line>& lines) const {
  if (lines.empty()) return;
  std::vector<std::string> Name, Icon, SayList;
  std::vector<int> SayObjID;
  for (const Line& line : lines) {
    Name.push_back(line.spoken ? stats().Name : "");
    Icon.push_back(line.spoken ? stats().IconName : "");
    SayList.push_back(replaceAll(line.text, "{Name}", stats().Name));
    SayObjID.push_back(line.SayObjID);
  }
  UI_NpcSay::SayListOn(Name, Icon, SayList, int(SayList.size()), SayObjID);
}

void Boss::rest() {
  if (leash == Leash::None || isHome()) return play("Wait");
  Rot_z = headingHome();
  run(homeTurnRate);
}

void Boss::run(float rate) {
  if (stats().IsMechanics) return drive(rate);
  turn(rate);
  advance(Speed);
  if (!BeHitting) play("Run");
}

void Boss::die() {
  UI_fire::Say_Defeat_on = true;
  Game::BulletTime_on = true;
  Enemy::die();
}
