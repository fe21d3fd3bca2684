#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "core/MainCamera.h"
#include "core/ShakeCamera.h"
#include "core/SpecificObject_all.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/screen.h"
#include "engine/loop.h"
#include "support/stage.h"

namespace {

void openWorld() {
  openScene("playing");
  runSeconds(5);
}

double secondsOf(void (*work)()) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double drawnFrame() {
  const double simulated = secondsOf([] { runFrames(1); });
  loop::draw();
  screen::present();
  return simulated + screen::statistics().ownSeconds;
}

}  // namespace

// The world frame's own share of a frame in a quiet area, with a tick in every sixtieth: under 0.3 ms.
static void WorldUpkeep(benchmark::State& state) {
  openWorld();
  const Object& main = *Game::Main_Camera_obj;
  const std::vector<Component*> upkeep = {&main.get<MainCamera>(),   &main.get<Game>(),
                                          &main.get<Game_ToScene>(), &main.get<Game_EventTimer>(),
                                          &main.get<ShakeCamera>(),  &main.get<SpecificObject_all>()};
  for (auto _ : state) {
    for (Component* component : upkeep) component->frame();
    for (Component* component : upkeep) component->lateFrame();
  }
  loop::shutDown();
}
BENCHMARK(WorldUpkeep)->Iterations(6000)->Unit(benchmark::kMillisecond);

// The first change into each area, with every frame drawn; the graphics driver's time is left out. The time is the
// longest frame's: under 50 ms. "ready" is the slowest area's three longest frames (template, copy, first picture) and
// the reading of the files, which in play is done by another thread: under 200 ms.
static void AreaChange(benchmark::State& state) {
  const double reading = secondsOf([] {
    for (const char* folder : {"areas", "props", "units"})
      for (const std::string& file : dataFilesIn(folder)) dataFile(join(folder, "/", file));
  });
  screen::open(false);
  openWorld();
  drawnFrame();

  for (auto _ : state) {
    double longest = 0, slowest = 0;
    for (const std::string& arrival : dataFilesIn("arrivals")) {
      const std::size_t to = arrival.find("_To_") + 4;
      const std::string area = "Scene_" + arrival.substr(to);
      if (!Location{area, arrival}.exists()) continue;
      UI_NpcSay::NpcSay_on = false;
      Game_ToScene::ToScene(area, arrival, kByLand, kArea);
      std::vector<double> frames(140);
      std::ranges::generate(frames, drawnFrame);
      std::ranges::sort(frames, std::greater());
      longest = std::max(longest, frames[0]);
      slowest = std::max(slowest, frames[0] + frames[1] + frames[2]);
    }
    state.SetIterationTime(longest);
    state.counters["reading, ms"] = reading * 1000;
    state.counters["ready, ms"] = (reading + slowest) * 1000;
  }
  loop::shutDown();
}
BENCHMARK(AreaChange)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
