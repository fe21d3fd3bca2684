#include <benchmark/benchmark.h>

#include <chrono>

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "core/MainCamera.h"
#include "core/ShakeCamera.h"
#include "core/SpecificObject_all.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/loop.h"
#include "support/stage.h"

namespace {

void openWorld() {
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

// The longest frame of the first change into each area: under 50 ms. The files are read beforehand, as they are in
// play by another thread.
static void LongestFrameOfAnAreaChange(benchmark::State& state) {
  for (const char* folder : {"areas", "props", "units", "effects"})
    for (const std::string& file : dataFilesIn(folder)) dataFile(join(folder, "/", file));
  openWorld();

  for (auto _ : state) {
    std::chrono::duration<double> longest{};
    for (const std::string& area : dataFilesIn("areas")) {
      if (!isAreaID(area)) continue;
      UI_NpcSay::NpcSay_on = false;
      Game_ToScene::ToScene(area, "OutDian_Zero", kByLand, kArea);
      for (int frame = 0; frame < 150; ++frame) {
        const auto start = std::chrono::steady_clock::now();
        runFrames(1);
        longest = std::max<std::chrono::duration<double>>(longest, std::chrono::steady_clock::now() - start);
      }
    }
    state.SetIterationTime(longest.count());
  }
  loop::shutDown();
}
BENCHMARK(LongestFrameOfAnAreaChange)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
