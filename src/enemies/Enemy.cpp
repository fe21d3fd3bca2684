#include "enemies/Enemy.h"

#include <algorithm>

#include "core/Game.h"
#include "dialogue/Script.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"

namespace {
constexpr float kLatchSeconds = 3;
constexpr float kHomewardSwerve = 30;
}  // namespace

void Enemy::Drop::fields(Fields& f) {
  f.required("item", item);
  f("count", count);
  f("rate", rate);
  f("bySize", bySize);
  f("most", most);
}

void Enemy::fields(Fields& f) {
  Fighter::fields(f);
  f("Kill", Kill);
  f("Exp", Exp);
  f("Gold", Gold);
  f("drops", drops);
  f("alwaysPays", alwaysPays);
  f("leash", leash, {"none", "common", "boss"});
  f("leashExtra", leashExtra);
  f("aggression", aggression);
  f("heedsKeepFight", heedsKeepFight);
  f("keepFightUnleashes", keepFightUnleashes);
  f("forgetsBeyond", forgetsBeyond);
  f("huntCry", huntCry);
  f("huntMark", huntMark);
}

void Enemy::validate(Problems& problems) {
  Fighter::validate(problems);
  problems.require(!Kill.empty() || (Exp == 0 && Gold == 0 && drops.empty()), "Kill is not set");
  problems.require(huntCry.empty() || sound::exists(huntCry), "there is no clip " + huntCry);
  for (const Drop& drop : drops)
    problems.require(script::exists(script::Kind::Item, drop.item), "drops: there is no item " + drop.item);
}

void Enemy::faceAtRandom() {
  HalfAngle facing = HalfAngle::of(object().angle());
  facing.z = float(randomInt(-100, 100)) / 100;
  object().angle(facing.angle());
}

void Enemy::GetRoleAttributes() {
  const bool isInGroupFight = stats().GroupingTeamID != 0;  // in which nobody calms down
  const bool isProvoked = feelsHit() || isInGroupFight || (heedsKeepFight && stats().IsKeepFight);
  Fighter::GetRoleAttributes();
  if (isProvoked) BeHit_InOut = true;  // only now: `wasHit` can tell the first hit from the others
}

void Enemy::everySecond() {
  Fighter::everySecond();
  lookRound();
}

void Enemy::lookRound() {
  toPlayer_V3 = distance(Game::Player_Pos, object().place());
  toStart_V3 = distance(Start_v3, object().place());
  if (leash == Leash::None)
    toStart_V3_max = INFINITY;
  else
    toStart_V3_max = float(leash == Leash::Boss ? Game::Boss_toStartMax : Game::Npc_toStartMax) + leashExtra;

  if (Seeing_on) return;
  const bool isUnleashed = keepFightUnleashes && stats().IsKeepFight;
  if (isUnleashed || ((toPlayer_V3 <= float(See_Num) || BeHit_InOut) && toStart_V3 < toStart_V3_max)) {
    Seeing = Seeing_on = true;
  } else if (!BeHit_InOut && (losesSight() || Game::Dead)) {
    Seeing = false;
    Seeing_on = true;
  }
}

bool Enemy::losesSight() const {
  return toPlayer_V3 > float(std::max(See_Num, forgetsBeyond)) || toStart_V3 > toStart_V3_max;
}

void Enemy::alive() {
  expire(BeHit_InOut, BeHit_InOut_timer, aggression);
  expire(Seeing_on, Seeing_timer, kLatchSeconds);
}

bool Enemy::isEngaged() const { return Seeing && Tag_obj && !Game::Dead; }

void Enemy::act() {
  if (!Seeing) hunting = false;
  if (!hunting && isEngaged()) takeUpHunt();
  Fighter::act();
}

void Enemy::takeUpHunt() {
  hunting = true;
  if (huntMark) showOverhead(*huntMark);
  if (!huntCry.empty()) sound::playAt(huntCry, object().place());
}

float Enemy::headingHome() const { return headingTo(Start_v3) + (reversal.Speed_RD ? aside(kHomewardSwerve) : 0); }

void Enemy::die() {
  Fighter::die();
  if (!Kill.empty() && (alwaysPays || stats().Reward_on)) UI_All::tellAfterFight([this] { pay(); });
}

void Enemy::recordKill() { Game::SaveNpcDead(Kill, stats().IsBoss); }

void Enemy::pay() {
  recordKill();
  Game::Reward(Exp, Gold, object().place());
  for (const Drop& drop : drops) {
    const int count = drop.most > drop.count ? randomInt(drop.count, drop.most + 1) : drop.count;
    Game_Items::NpcItemsList(drop.item, count, drop.rate);
  }
}
