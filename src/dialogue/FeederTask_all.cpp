#include "dialogue/FeederTask_all.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/Script.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/UI_2Jqv_TaskList.h"

COMPONENT(FeederTask_all);

namespace {
constexpr int kMainQuest = 0;

constexpr float kLull = 1;  // s: between two ants the fight is not over

struct {
  bool isDue = false;
  float waited = 0, calm = 0;  // s
  int vitality = 0;            // of the player's body, in the last frame
} doneTip;

void announceByEar() { sound::play("quest", SoundGroup::Button); }  // the menu mutes the effects
void showDone() { UI_All::Tip("完成任务"); }

bool isInFight() { return Game::IsFire || Game::Boss_on; }

bool isHurt() {
  const RoleAttributes* body = statsOf(Game::Player_obj);
  const int now = body ? body->Hp + body->Sp : 0;
  return std::exchange(doneTip.vitality, now) > now;
}

// An enemy who only stands in sight counts as a fight, too, but doesn't hold the tip back for long.
void showDoneAfterFight() {
  constexpr float kLongest = 20;  // after the last hit on the player
  if (!doneTip.isDue || Game::ActionStop || UI_fire::ToNextScene_heidi_on) return;
  if (isHurt()) doneTip.waited = 0;
  doneTip.calm = isInFight() ? 0 : doneTip.calm + frameTime();
  doneTip.isDue = doneTip.calm < kLull && !hasPassed(doneTip.waited, kLongest);
  if (!doneTip.isDue) showDone();
}

}  // namespace

std::string FeederTask_all::sideKey(int quest) { return join("FeederTask_", padded(quest, 5), "_Save"); }

void FeederTask_all::announceDone() {
  announceByEar();
  doneTip = {.isDue = isInFight() || UI_fire::tip_timer < kLull};  // one tip does for all that have waited
  if (!doneTip.isDue) showDone();
}

void FeederTask_all::Temp_Value() { script::quests().night.run(); }

void FeederTask_all::lateFrame() {
  showDoneAfterFight();
  if (Game::Dead || !ReTurn) return;
  ReTurn = false;
  ReTurnView();
}

void FeederTask_all::ReTurnView() {
  UI_2Jqv_TaskList::text_tip.clear();
  if (takeUp(kMainQuest)) viewMainQuest();
  for (const auto& [quest, texts] : script::quests().side)
    if (takeUp(quest)) viewSideQuest(texts);
}

// Says whether the quest is under way.
bool FeederTask_all::takeUp(int quest) {
  Task_ID = quest;
  Task_SaveName = quest == kMainQuest ? MainKey : sideKey(quest);
  Task_value = plain().getInt(Task_SaveName);
  Task_name.clear();
  Task_tip.clear();
  return Task_value != 0 && Task_value < Finished;
}

// A stage that ends here is still the one listed; the next evaluation shows its successor.
void FeederTask_all::viewMainQuest() {
  const auto found = script::quests().main.find(Task_value);
  if (found == script::quests().main.end()) return;
  const script::MainStage& stage = found->second;
  Task_name = stage.title.text();
  Task_tip = stage.tip.text();
  if (stage.marker) Apc_NpcSay::thisTask_Num = *stage.marker;
  stage.actions.run();
  UI_2Jqv_TaskList::AddButton(Task_ID, Task_name, Task_SaveName);
  showTip();
}

void FeederTask_all::viewSideQuest(const script::SideQuest& texts) {
  if (const script::Expression* title = texts.titles.find(Task_value)) {
    Task_name = title->text();
    UI_2Jqv_TaskList::AddButton(Task_ID, Task_name, Task_SaveName);
  }
  if (const script::Expression* tip = texts.tips.find(Task_value)) Task_tip = tip->text();
  showTip();
}

void FeederTask_all::showTip() const {
  if (Task_ID == UI_2Jqv_TaskList::Num_ID) UI_2Jqv_TaskList::text_tip = Task_tip;
}
