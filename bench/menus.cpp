// A page of the menu opens within 30 ms and then costs half a millisecond a frame.
#include <benchmark/benchmark.h>

#include <chrono>

#include "core/Game.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/loop.h"
#include "engine/ui/interface.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/UI_2Jqv.h"
#include "menus/UI_qv_town.h"
#include "support/stage.h"

namespace {

// A new tank before Lado's gate.
void standInLado() {
  if (!screen::isOpen()) screen::open(false);
  plain().setInt("Task_Main_ID", 2);
  openScene("playing");
  runSeconds(5);
  Game::RePos();
  UI_All::AllClose();
  runSeconds(5);
  Camera::main()->enable(false);  // the land behind the menu has a benchmark of its own
}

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

void openMap(bool world) {
  plain().setInt("map_WorldMap_on", world);
  UI_2Jqv::open(UI_2Jqv::kMap);
}

// The longest frame of an opening, in ms.
double opening(void (*open)()) {
  closeMenu();
  open();
  double longest = 0;
  for (int frame = 0; frame < 4; ++frame) longest = std::max(longest, secondsOfFrame());
  return longest * 1000;
}

// The time is what a frame with the page costs more than one with the menu's empty backdrop. The very first opening
// has files to read and pictures and glyphs to render.
void MenuPage(benchmark::State& state, void (*open)()) {
  constexpr int kNoPage = 3;
  standInLado();
  closeMenu();
  openFirstLevel(kNoPage);
  runSeconds(0.5f);
  const double backdrop = medianOfFrames();
  state.counters["first_ms"] = opening(open);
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
      {"closed_counter", [] { openFirstLevel(1, 0); }},
      {"supply", [] { openFirstLevel(1, 1); }},
      {"repair", [] { openFirstLevel(1, 2); }},
      {"shop", [] { openFirstLevel(1, 4); }},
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
