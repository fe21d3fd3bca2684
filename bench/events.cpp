#include <benchmark/benchmark.h>

#include "core/Game.h"
#include "events/PlayGame_FrogRace.h"
#include "hud/UI_open.h"
#include "support/stage.h"

// One frame of a running frog race, with the world going on behind it: under 2 ms.
static void FrogRaceRunning(benchmark::State& state) {
  plain().setInt("Task_Main_ID", 2);
  openScene("playing");
  runSeconds(5);
  Game::RePos();
  runSeconds(5);
  UI_open::OpenGame_FrogRace_on = true;
  runSeconds(1);
  PlayGame_FrogRace::Start_on = true;
  for (auto _ : state) runFrames(1);
  if (PlayGame_FrogRace::Max_x < -11) state.SkipWithError("no frog has moved");
}
BENCHMARK(FrogRaceRunning)->Iterations(1800)->Unit(benchmark::kMillisecond);
