#include "enemies/people/Duelist.h"

#include <utility>

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/view/MainCamera.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/Script.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/text.h"
#include "events/Arena.h"
#include "hud/UI_All.h"
#include "party/Game_Team.h"

namespace {

constexpr int kRestSeconds = 7200;
constexpr float kForGood = 1e9f;

void noteWinner(const std::string& name) { plain().setText("FeederTask_00018_Save_winner", name); }
void noteStage(int stage) { plain().setInt("Save_Sun_Fight_value", stage); }

}  // namespace

COMPONENT(Duelist);

void Duelist::fields(Fields& f) {
  Enemy::fields(f);
  f("roster", roster);
  f("greeting", greeting);
  f("stage", stage);
  f("quest", quest);
  f("concession", concession);
  f("triumph", triumph);
  f("trail", trail);
}

void Duelist::validate(Problems& problems) {
  Enemy::validate(problems);
  problems.require(script::exists(script::Kind::ConversationId, greeting), "his greeting is not written");
  problems.require(roster > 0 && roster < Game_Team::ListMax, join("the roster has no row ", roster));
  problems.require(stage > 0, "stage is not set");
}

void Duelist::prepare() {
  aggression = kForGood;
  BeHit_InOut = true;
  showTrail(false);
}

void Duelist::GetRoleAttributes() {
  Rage_power = stats().Rage_power;
  Enemy::GetRoleAttributes();
}

void Duelist::everySecond() {
  Enemy::everySecond();
  stats().Name = Game_Team::Team_ApcName[roster];
  stats().IconName = Game_Team::Team_ApcIconName[roster];
}

void Duelist::alive() {
  Enemy::alive();
  if (!Firing || !hasPassed(Fire_timer, 1)) return;
  Firing = false;
  recover();
}

void Duelist::chase(Object&) {
  if (!std::exchange(NpcSay_on, true)) {
    Game_Team::IsKnow(roster);
    UI_NpcSay::Say(greeting);
    MainCamera::LookAtTagObj(object());
  }
  fight();
}

void Duelist::rest() {
  if (isHome()) return play("Wait");
  Rot_z = headingHome();
  if (!Firing) drive(turnRate);
}

void Duelist::attack(const std::string& state) {
  Firing = true;
  Npc_an->restart(state);
}

void Duelist::rush(Vec2 gain) {
  dart(gain);
  showTrail(true);
}

void Duelist::showTrail(bool isShown) {
  if (trail) trail->emitting = isShown;
}

bool Duelist::reaches(const Object& other) const {
  return Tag_obj == other && !Game::Dead && !stats().State_Inaction && pointsAtTarget(object(), 30);
}

void Duelist::die() {
  Enemy::die();
  standStill();
  showTrail(false);
  noteStage(stage);
  shout(concession);
  UI_All::Tip("胜利者是：" + text::literal(Game::Player_Name));
  noteWinner(Game::Player_Name);
  if (quest != 0 && plain().getInt(FeederTask_all::sideKey(quest)) == 0)
    plain().setInt(FeederTask_all::sideKey(quest), 1);
}

void Duelist::whileDead() {
  if (isOver || !hasPassed(Out_timer, 5)) return;
  isOver = true;
  arena::leave();
  destroy(object());
}

// While the player lies there the world stands still, so his defeat cannot wait for the steps of the fight. Who falls
// together with the champion has won. A defeat closes every talk, and only then has the champion his say.
void Duelist::frame() {
  if (!std::exchange(playerLies, Game::Dead) || Dead) return;
  if (stats().Hp < 1)
    die();
  else
    lose();
}

void Duelist::lose() {
  Dead = true;
  standStill();
  noteWinner(stats().Name);
  noteStage(0);
  Game_EventTimer::Save_Sun_Fight_timer = kRestSeconds;
  plain().setInt("Save_Sun_Fight_timer", kRestSeconds);
  UI_NpcSay::SayOn(stats().Name, stats().IconName, triumph);
}

// Whatever takes the player out of the arena before its time must not leave him without his companions.
void Duelist::destroyed() {
  if (!std::exchange(isOver, true)) arena::callOff();
}
