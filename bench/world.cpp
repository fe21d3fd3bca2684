#include <benchmark/benchmark.h>

#include <chrono>

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/MainCamera.h"
#include "core/ShakeCamera.h"
#include "core/SpecificObject_all.h"
#include "engine/loop.h"
#include "support/stage.h"

namespace {

void openWorld() {
  secure().setInt("Town_Save_Lado", 1);
  plain().setInt("Task_Main_ID", 9999);
  openScene("playing");
  runSeconds(5);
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

// The longest frame of a change into the largest area: under 50 ms. Reading the files is left out, as in play.
static void LongestFrameOfAnAreaChange(benchmark::State& state) {
  openWorld();
  for (auto _ : state) {
    Game_ToScene::ToScene(Game::kHomeArea, Game::kHomeArrival, kByLand, kArea);
    std::chrono::duration<double> longest{};
    for (int frame = 0; frame < 180; ++frame) {
      const auto start = std::chrono::steady_clock::now();
      runFrames(1);
      longest = std::max<std::chrono::duration<double>>(longest, std::chrono::steady_clock::now() - start);
    }
    state.SetIterationTime(longest.count());
  }
  loop::shutDown();
}
BENCHMARK(LongestFrameOfAnAreaChange)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
