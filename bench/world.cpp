#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "areas.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/SpecificObject_all.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/screen.h"
#include "engine/loop.h"
#include "engine/world_state.h"
#include "support/stage.h"

namespace {

void openWorld() {
  openScene("playing");
  runSeconds(5);
}

double secondsOf(auto&& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

struct FrameTime {
  double own, whole;  // without and with the graphics driver
};

// At the pace of play, so that the other threads have the time that they have there.
FrameTime drawnFrame() {
  const auto due = std::chrono::steady_clock::now() + std::chrono::duration<double>(kStepTime);
  const double logic = secondsOf([] { runFrames(1); });
  const double drawing = secondsOf([] {
    loop::draw();
    screen::present();
  });
  std::this_thread::sleep_until(due);
  return {logic + screen::statistics().ownSeconds, logic + drawing};
}

}  // namespace

// The world frame's own share of a frame in a quiet area, with a tick in every sixtieth.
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

// The first change into each area. The time is the longest frame's, and "ready" the slowest area's way from the unread
// files to its first picture: the reading, which another thread does, and the three longest frames. A graphics driver's
// own time counts apart: here it may draw with the processor, which others use too.
static void AreaChange(benchmark::State& state) {
  World::get().inRealTime = true;
  screen::open(false);
  screen::spreadWork(true);
  openWorld();
  for (int frame = 0; frame < 30; ++frame) drawnFrame();

  for (auto _ : state) {
    double longest = 0, slowest = 0, longestWhole = 0;
    for (const auto& [area, arrival] : oneArrivalOfEachArea()) {
      UI_NpcSay::NpcSay_on = false;
      Game_ToScene::ToScene(area, arrival, kByLand, kArea);
      for (int frame = 0; frame < 300 && Game::Scene_TagObj; ++frame) runFrames(1);
      const double reading = secondsOf([&, path = areaPath(area)] {
        while (!preload(path)) std::this_thread::sleep_for(std::chrono::microseconds(100));
      });
      std::vector<double> frames;
      for (int frame = 0; frame < 50; ++frame) {
        const FrameTime time = drawnFrame();
        frames.push_back(time.own);
        longestWhole = std::max(longestWhole, time.whole);
      }
      std::ranges::sort(frames, std::greater());
      longest = std::max(longest, frames[0]);
      slowest = std::max(slowest, reading + frames[0] + frames[1] + frames[2]);
    }
    state.SetIterationTime(longest);
    state.counters["ready ms"] = slowest * 1000;
    state.counters["with driver ms"] = longestWhole * 1000;
  }
  screen::spreadWork(false);
  loop::shutDown();
}
BENCHMARK(AreaChange)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
