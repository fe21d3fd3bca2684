#include "menus/popups/UI_Scene_Transfer.h"

#include <map>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "engine/ui/ui.h"
#include "hud/Popups.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"

COMPONENT(UI_Scene_Transfer);

namespace {

using Transfer = UI_Scene_Transfer;

constexpr std::size_t kRows = 6;

const std::string& White = UI_All::Color_White;
const std::string& Grey = UI_All::Color_Grey;

// A row of data/tables/teleporters.yaml.
struct Receiver {
  enum class Signal { Connected, None, Unsteady, NoPower };

  std::string name, area = "-", arrival = "-";
  Signal signal = Signal::Connected;
  std::string silentUntil;

  Signal state() const { return !silentUntil.empty() && plain().getInt(silentUntil) == 0 ? Signal::None : signal; }

  void fields(Fields& f) {
    f.required("name", name);
    f("area", area);
    f("arrival", arrival);
    f("signal", signal, {"connected", "none", "unsteady", "noPower"});
    f("silentUntil", silentUntil);
  }
};

const std::vector<Receiver>& receiversOf(int terminal) {
  static const auto table = readTable<std::map<int, std::vector<Receiver>>>("tables/teleporters");
  static const std::vector<Receiver> none;
  return table.contains(terminal) ? table.at(terminal) : none;
}

const DataCheck check("teleporters", [](Problems& problems) {
  for (int terminal = 1; terminal <= 6; ++terminal) {
    problems.require(receiversOf(terminal).size() <= kRows, join("terminal ", terminal, " has more than six rows"));
    for (const Receiver& receiver : receiversOf(terminal))
      problems.require(
          receiver.signal != Receiver::Signal::Connected || Location{receiver.area, receiver.arrival}.exists(),
          join("terminal ", terminal, ": the area or the arrival of ", receiver.name, " is missing"));
  }
});

bool isChosenHere() {
  return !Transfer::TagScene_ID.empty() && Transfer::UseTransferID_on == Transfer::UseTransferID_temp;
}

void fillRow(Object& row, const Receiver& receiver) {
  static const std::string signals[] = {UI_All::Color_Green + "已连接", Grey + "无信号",
                                        UI_All::Color_Yellow + "信号不稳定", UI_All::Color_Red + "电力不足"};
  ui::write(row, "label_name", receiver.name);
  ui::write(row, "label_state", signals[int(receiver.state())]);

  const bool chosen = receiver.area == Transfer::TagScene_ID;
  ui::Button& select = ui::button(row, "Select");
  select.usable = receiver.state() == Receiver::Signal::Connected && Transfer::UseTransferID == 0;
  select.text = chosen ? White + "已选择" : select.usable ? White + "选择" : Grey + "--";
  ui::show(row, "button_top", chosen);
}

void fill(Object& panel) {
  const std::vector<Receiver>& receivers = receiversOf(Transfer::UseTransferID_temp);
  const std::vector<Object*> rows = ui::rows(ui::part(panel, "List"), load("teleporter_row"), receivers.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    ui::widget<Transfer>(*rows[i], "Select").Num = Transfer::kFirstRow + int(i);
    fillRow(*rows[i], receivers[i]);
  }

  const bool started = Transfer::UseTransferID != 0;
  ui::write(panel, "label_UseTagTownName",
            Transfer::UseTagTownName.empty()
                ? White + "未指定传真位置"
                : join("目标：", UI_All::Color_Yellow, Transfer::UseTagTownName,
                       started ? UI_All::Color_Green + "\n[已启动]" : Grey + "\n[未启动]"));

  ui::Button& start = ui::button(panel, "Start");
  start.usable = isChosenHere();
  start.text = !start.usable ? Grey + "启动" : started ? UI_All::Color_Blue + "取消" : White + "启动";
}

const JoinPopup popup({.id = UI_All::HumanTransfer, .fill = fill});

void choose(std::size_t row) {
  const std::vector<Receiver>& receivers = receiversOf(Transfer::UseTransferID_temp);
  if (row >= receivers.size()) return;
  Transfer::UseTagTownName = receivers[row].name;
  Transfer::TagScene_ID = receivers[row].area;
  Transfer::TagOutDian_ID = receivers[row].arrival;
  Transfer::UseTransferID_on = Transfer::UseTransferID_temp;
}

void forgetDestination() {
  Transfer::UseTagTownName.clear();
  Transfer::TagScene_ID.clear();
  Transfer::UseTransferID = 0;
  Transfer::StartTransfer_on = false;
}

void gatherParty() {
  Game_Team::ReTurn = true;
  Game_Team::Apc_ComeBack_V3 = Game::Player_obj->place();
  if (Game_Pet::User_Pet_Num == 0) return;
  Game_Pet::InTank_on = Game_Pet::ReTurn_on = true;
  Game_Pet::Apc_ComeBack_V3 = Game::Player_obj->place();
}

void depart() {
  Game_ToScene::IsFixed = true;
  Game_ToScene::IsPointFax = false;
  Game_ToScene::ToScene(Transfer::TagScene_ID, Transfer::TagOutDian_ID, kByLand, kArea);
  forgetDestination();
  Transfer::UseTransferID_temp = Transfer::UseTransferID_on = 0;
  Transfer::UseTransferV3 = {};
}

}  // namespace

void UI_Scene_Transfer::started() {
  if (Num == kCountdown) stopCountdown();
}

void UI_Scene_Transfer::lateFrame() {
  if (Num != kCountdown || !Game::Player_obj) return;
  const RoleAttributes* stats = statsOf(Game::Player_obj);
  const bool leaving = Game_ToScene::isUnderWay() || Game::Dead;
  if (!StartTransfer_on || leaving || (stats && stats->IsImmuneCaught)) return stopCountdown();

  StartTransfer_timer += frameTime();
  Game::Player_obj->place(UseTransferV3);
  if (announced < 3 && StartTransfer_timer >= float(2 * announced + 1)) announce(announced++);
  if (StartTransfer_timer >= 7) depart();
}

void UI_Scene_Transfer::stopCountdown() {
  StartTransfer_on = false;
  StartTransfer_timer = 0;
  announced = 0;
}

void UI_Scene_Transfer::announce(int call) const {
  static constexpr const char* calls[] = {"乘客请站好指定位置，准备传送", "避免部分传送失败", "开始传送"};
  UI_fire::Tip(UI_fire::Color_White, calls[call], UseTransferV3, 2);
  UI_fire::Say_Chongdian1_on = true;
  if (call == 1) {
    gatherParty();
    UI_fire::Say_closedoor_on = true;
  }
  if (call == 2) UI_fire::Say_Transport_on = true;
}

void UI_Scene_Transfer::pressed() {
  if (Num == kCountdown) return;
  if (Num != kStart)
    choose(Num - kFirstRow);
  else if (UseTransferID == UseTransferID_temp)
    forgetDestination();
  else if (isChosenHere())
    UseTransferID = UseTransferID_on;
  Game::Game_AllReTurn();
}
