// With a full bag and a full store of guns, a page of the menu opens within 30 ms and then costs half a millisecond a
// frame.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "core/Game.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/loop.h"
#include "engine/ui/interface.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "menus/UI_2Jqv.h"
#include "menus/UI_qv_town.h"
#include "support/stage.h"

namespace {

// The logic of a frame and the triangles it hands to the graphics driver.
double secondsOfFrame() {
  const auto begun = std::chrono::steady_clock::now();
  runFrames(1);
  const std::chrono::duration<double> logic = std::chrono::steady_clock::now() - begun;
  screen::draw(ui::draw);
  screen::present();
  return logic.count() + screen::statistics().ownSeconds;
}

double medianOfFrames() {
  std::vector<double> seconds(61);
  std::ranges::generate(seconds, secondsOfFrame);
  std::ranges::sort(seconds);
  return seconds[seconds.size() / 2];
}

// The catalogue has fewer items than the bag has entries, so the rest is made up.
void fillBag() {
  std::vector<std::string> ids;
  for (const std::string& key : plain().keys())
    if (key.starts_with("Items_") && key.ends_with("_name")) ids.push_back(key.substr(0, key.rfind('_')));
  while (ids.size() < Game_Items::ListMax) {
    ids.push_back(join("Items_Scrap", ids.size()));
    plain().setText(ids.back() + "_name", "废铁");
  }
  for (int entry = 0; entry < Game_Items::ListMax; ++entry) {
    plain().setText(Game_Items::listKey(entry), ids[entry]);
    secure().setInt(ids[entry], entry + 1);
  }
}

// Before Lado's gate, with the land and the HUD drawn as they would be.
void standInLado() {
  if (!screen::isOpen()) screen::open(false);
  screen::spreadWork(false);
  plain().setInt("Task_Main_ID", 2);
  openScene("playing");
  runSeconds(5);
  Game::RePos();
  fillBag();
  for (int slot = 1; slot < Game_TankWeapon::ListMax; ++slot)
    Game_TankWeapon::GetTagWeapon(join("Zhupao", slot % 12 + 1), 0);
  UI_All::OpenOrClose_UI(UI_All::Everything, false);
  runSeconds(5);
  for (int frame = 0; frame < 4; ++frame) secondsOfFrame();
  screen::spreadWork(true);
  Camera::main()->enable(false);  // the land behind the menu has a benchmark of its own
}

void closeMenu() {
  UI_fire::UI_open = UI_2Jqv::on = false;
  Game::Game_AllReTurn();
  runSeconds(0.5f);
}

void openFirstLevel(int page, int tab = 0) {
  UI_fire::UI_open = UI_fire::ReTurn = UI_qv_town::Refresh = true;
  UI_fire::UI_Num = page;
  UI_qv_town::Tag_Num = tab;
}

// Only the page takes this for the town: no area is loaded.
void openCounterOf(const char* area, const char* arrival, int tab) {
  Game::TagScene_ID = area;
  Game::TagOutDian_ID = arrival;
  openFirstLevel(1, tab);
}

void openMap(bool world) {
  plain().setInt("map_WorldMap_on", world);
  UI_2Jqv::open(UI_2Jqv::kMap);
}

// The longest frame of an opening, in ms.
double opening(void (*open)()) {
  closeMenu();
  open();
  double longest = 0;
  for (int frame = 0; frame < 30; ++frame) longest = std::max(longest, secondsOfFrame());
  return longest * 1000;
}

// The time is what a frame with the page costs more than one with the menu's empty backdrop. The very first opening
// has files to read and pictures and glyphs to render.
void MenuPage(benchmark::State& state, void (*open)()) {
  constexpr int kNoPage = 3;
  standInLado();
  state.counters["first_ms"] = opening(open);
  closeMenu();
  openFirstLevel(kNoPage);
  runSeconds(0.5f);
  const double backdrop = medianOfFrames();
  state.counters["open_ms"] = std::min({opening(open), opening(open), opening(open)});
  for (auto _ : state) state.SetIterationTime(std::max(medianOfFrames() - backdrop, 1e-6));
  closeMenu();
  loop::shutDown();
}

template <int page>
void openSecondLevel() {
  openFirstLevel(0);
  UI_2Jqv::open(page);
}

const bool registered = [] {
  const std::pair<const char*, void (*)()> pages[] = {
      {"vehicle", [] { openFirstLevel(0); }},
      {"bounties", [] { openFirstLevel(1, 0); }},
      {"supply", [] { openFirstLevel(1, 1); }},
      {"repair", [] { openFirstLevel(1, 2); }},
      {"shop", [] { openFirstLevel(1, 4); }},
      {"reform", [] { openFirstLevel(1, 3); }},
      {"hotel", [] { openFirstLevel(1, 5); }},
      {"towing", [] { openFirstLevel(1, 6); }},
      {"weapons", [] { openCounterOf("Scene_Sun", "OutDian_Scene_Sun_To_Out", 3); }},
      {"chassis", [] { openCounterOf("Scene_Rock", "OutDian_Scene_Rock_To_Rock_Up", 7); }},
      {"prizes", [] { openCounterOf("Scene_Aola", "OutDian_Scene_Aola_To_Out", 2); }},
      {"train", [] { openCounterOf("Scene_Train", "OutDian_Scene_Train_To_Out", 3); }},
      {"fax", openSecondLevel<UI_2Jqv::kFax>},
      {"warehouse", openSecondLevel<UI_2Jqv::kWarehouse>},
      {"equipment", openSecondLevel<UI_2Jqv::kEquipment>},
      {"log", openSecondLevel<UI_2Jqv::kTaskList>},
      {"hunter", openSecondLevel<UI_2Jqv::kHunterPage>},
      {"mail", openSecondLevel<UI_2Jqv::kMail>},
      {"settings", openSecondLevel<UI_2Jqv::kSettings>},
      {"keys", openSecondLevel<UI_2Jqv::kKeys>},
      {"local_map", [] { openMap(false); }},
      {"world_map", [] { openMap(true); }},
  };
  for (const auto& [name, open] : pages)
    benchmark::RegisterBenchmark(join("MenuPage/", name).c_str(), MenuPage, open)
        ->UseManualTime()
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
