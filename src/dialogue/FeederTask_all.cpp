#include "dialogue/FeederTask_all.h"

#include "core/Game.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/Script.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "menus/UI_2Jqv_TaskList.h"

COMPONENT(FeederTask_all);

namespace {
constexpr int kMainQuest = 0;
}

std::string FeederTask_all::sideKey(int quest) { return join("FeederTask_", padded(quest, 5), "_Save"); }

void FeederTask_all::announceDone() {
  sound::play("quest", SoundGroup::Button);  // the menu mutes the effects
  UI_All::TipAfterFight("完成任务", true);
}

void FeederTask_all::Temp_Value() { script::quests().night.run(); }

void FeederTask_all::lateFrame() {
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
