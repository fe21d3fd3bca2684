#include <benchmark/benchmark.h>

#include "../tests/enemies/arena.h"

// One frame of the heaviest fight of the Rock coast, on the sandbank between both sharks and the octopuses: under 2 ms.
static void SharksOnTheFlats(benchmark::State& state) {
  Arena arena;
  Arena::movePlayer({0, 1});
  Object& flats = spawn("{extends: Scene_RockSeaside2, children: {Spawns: none}}");
  std::vector<Ref<Object>> beasts{spawn("Npc_Boss_GeminiShark_1", {-13, 3}), spawn("Npc_Boss_GeminiShark_2", {13, 3})};
  for (int i = 0; i < 4; ++i) {
    beasts.push_back(spawn("Npc_OctopusCannon", direction(45 + float(i) * 90) * 13));
    beasts.push_back(spawn("Npc_SwampCrab", direction(float(i) * 90) * 9));
  }
  runSeconds(25);
  for (auto _ : state) runFrames(1);
  if (Arena::player().Hp == Arena::kHealth) state.SkipWithError("nobody attacked");

  for (const Ref<Object>& beast : beasts) destroy(beast);
  destroy(flats);
  destroy(Game::Player_obj);
  destroy(Game::Scene_TagObj);
  runSeconds(10);
}
BENCHMARK(SharksOnTheFlats)->Iterations(1800)->Unit(benchmark::kMillisecond);
