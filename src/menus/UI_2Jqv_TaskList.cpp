#include "menus/UI_2Jqv_TaskList.h"

#include <algorithm>

#include "core/Game.h"
#include "dialogue/FeederTask_all.h"
#include "engine/ui/ui.h"
#include "hud/UI_fire.h"

COMPONENT(UI_2Jqv_TaskList);

namespace {

class UI_2Jqv_TaskList_button : public Component {
 public:
  int Num_ID = 0;

  void pressed() override {
    UI_2Jqv_TaskList::Num_ID = Num_ID;
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_2Jqv_TaskList_button);

const char* kindOf(int quest) { return quest == 0 ? "主线" : "支线"; }

}  // namespace

void UI_2Jqv_TaskList::AddButton(int Button_Num_ID, const std::string& Name, const std::string& Task_save) {
  if (!UI_fire::UI_open || plain().getInt(Task_save) <= 0) return;
  if (const auto listed = std::ranges::find(TaskList, Task_save, &Quest::key); listed != TaskList.end()) {
    listed->title = Name;
    return;
  }
  TaskList.push_back({Button_Num_ID, Name, Task_save});
  if (Num_ID == 0) Num_ID = Button_Num_ID;
}

void UI_2Jqv_TaskList::enabled() {
  TaskList.clear();
  FeederTask_all::ReTurn = true;
  ui::widget<ui::ScrollView>(object(), "List").toTop();
}

void UI_2Jqv_TaskList::lateFrame() {
  if (FeederTask_all::ReTurn) return;  // the quest log has yet to answer
  std::erase_if(TaskList, [](const Quest& quest) { return plain().getInt(quest.key) >= FeederTask_all::Finished; });

  const std::vector<Object*> rows = ui::rows(ui::part(object(), "List"), *TaskList_button, TaskList.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    auto& button = rows[i]->get<ui::Button>();
    button.text = TaskList[i].title;
    button.icon = TaskList[i].number == 0 ? "quest_main" : "quest_side";
    button.selected = TaskList[i].number == Num_ID;
    rows[i]->get<UI_2Jqv_TaskList_button>().Num_ID = TaskList[i].number;
  }

  const auto chosen = std::ranges::find(TaskList, Num_ID, &Quest::number);
  ui::show(object(), "Nothing", TaskList.empty());
  ui::show(object(), "Quest", chosen != TaskList.end());
  if (chosen != TaskList.end()) {
    ui::write(object(), "Kind", kindOf(chosen->number));
    ui::write(object(), "Heading", chosen->title);
    ui::write(object(), "label_tip", text_tip);
  } else if (!TaskList.empty()) {  // the chosen quest is over
    Num_ID = TaskList.front().number;
    FeederTask_all::ReTurn = true;
  }
}
