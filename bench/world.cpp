#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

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

// Of this thread's processor time, which neither a busy machine nor a software renderer's own threads add to.
double secondsOf(void (*work)()) {
  const auto now = [] {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
  };
  const double start = now();
  work();
  return now() - start;
}

// At the pace of play, so that the other threads have the time that they have there.
double drawnFrame() {
  const auto due = std::chrono::steady_clock::now() + std::chrono::duration<double>(kStepTime);
  const double seconds = secondsOf([] {
    runFrames(1);
    loop::draw();
    screen::present();
  });
  std::this_thread::sleep_until(due);
  return seconds;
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

// The first change into each area, with every frame drawn. The time is the
// longest frame's: under 50 ms. "ready" is the slowest area's three longest frames (template, copy, first picture) and
// the reading of the files, which in play is done by another thread: under 200 ms.
static void AreaChange(benchmark::State& state) {
  const double reading = secondsOf([] {
    for (const char* folder : {"areas", "props", "units"})
      for (const std::string& file : dataFilesIn(folder)) dataFile(join(folder, "/", file));
  });
  screen::open(false);
  screen::spreadWork(true);
  openWorld();
  UI_NpcSay::NpcSay_on = false;
  for (int frame = 0; frame < 30; ++frame) drawnFrame();

  for (auto _ : state) {
    double longest = 0, slowest = 0;
    for (const std::string& arrival : dataFilesIn("arrivals")) {
      const std::size_t to = arrival.find("_To_") + 4;
      const std::string area = "Scene_" + arrival.substr(to);
      if (!Location{area, arrival}.exists()) continue;
      UI_NpcSay::NpcSay_on = false;
      Game_ToScene::ToScene(area, arrival, kByLand, kArea);
      std::vector<double> frames(110);
      std::ranges::generate(frames, drawnFrame);
      std::ranges::sort(frames, std::greater());
      longest = std::max(longest, frames[0]);
      slowest = std::max(slowest, frames[0] + frames[1] + frames[2]);
    }
    state.SetIterationTime(longest);
    state.counters["reading, ms"] = reading * 1000;
    state.counters["ready, ms"] = (reading + slowest) * 1000;
  }
  screen::spreadWork(false);
  loop::shutDown();
}
BENCHMARK(AreaChange)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
