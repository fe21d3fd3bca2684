#include <benchmark/benchmark.h>

#include "../tests/enemies/arena.h"

// One frame in a monster tunnel with all its works running, and the player on this spot.
static void MonsterTunnel(benchmark::State& state, const char* name, Vec2 spot, int launchers) {
  Arena arena;
  Object& tunnel = spawn(name);
  for (int i = 0; i < launchers; ++i) Arena::add("Npc_paotai_1", {4, 3.3f - 6.6f * float(i)});
  runSeconds(1);
  Arena::movePlayer(spot);
  for (auto _ : state) runFrames(1);

  for (const Ref<Object>& enemy : findTagged(Tag::Npc)) destroy(enemy);
  destroy(tunnel);
  destroy(Game::Player_obj);
  destroy(Game::Scene_TagObj);
  runSeconds(10);
}
BENCHMARK_CAPTURE(MonsterTunnel, UnderTheLaunchers, "Scene_NewGrey_MonsterTunnel1", {-4, 0}, 2)
    ->Iterations(1800)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MonsterTunnel, OnAWrongPlate, "Scene_NewGrey_MonsterTunnel2", {40, -1}, 0)
    ->Iterations(600)
    ->Unit(benchmark::kMillisecond);
