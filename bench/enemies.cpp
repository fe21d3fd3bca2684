#include <benchmark/benchmark.h>

#include "../tests/enemies/arena.h"

// One frame with a hundred ants on the hunt, the nearest of them biting: under 1.5 ms.
static void HundredAntsHunting(benchmark::State& state) {
  Arena arena;
  std::vector<Ref<Object>> ants;
  for (int i = 0; i < 100; ++i) ants.push_back(spawn("Npc_ant_1", direction(float(i) * 37) * (5 + float(i % 8))));
  runSeconds(3);
  for (auto _ : state) runFrames(1);

  for (const Ref<Object>& ant : ants) destroy(ant);
  destroy(Game::Player_obj);
  destroy(Game::Scene_TagObj);
  runFrames(1);
}
BENCHMARK(HundredAntsHunting)->Iterations(900)->Unit(benchmark::kMillisecond);
