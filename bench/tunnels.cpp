#include "../tests/enemies/arena.h"
#include "measure.h"

// One frame in a monster tunnel with all its works running, and the player on this spot.
static void MonsterTunnel(benchmark::State& state, const char* name, Vec2 spot, int launchers) {
  Arena arena;
  spawn(name);
  for (int i = 0; i < launchers; ++i) Arena::add("Npc_paotai_1", {4, 3.3f - 6.6f * float(i)});
  runSeconds(12);  // the launchers take their time
  Arena::movePlayer(spot);
  measureFight(state);
}
BENCHMARK_CAPTURE(MonsterTunnel, UnderTheLaunchers, "Scene_NewGrey_MonsterTunnel1", {-4, 0}, 2)
    ->Iterations(1800)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MonsterTunnel, OnAWrongPlate, "Scene_NewGrey_MonsterTunnel2", {40, -1}, 0)
    ->Iterations(600)
    ->Unit(benchmark::kMillisecond);
