#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "dialogue/UI_NpcSay.h"
#include "events/Map_MonaPort_Colosseum.h"
#include "events/PlayGame_FrogRace.h"
#include "hud/UI_All.h"
#include "hud/buttons/UI_open.h"
#include "measure.h"
#include "support/stage.h"

// One frame of a running frog race, with the world going on behind it.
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
  if (PlayGame_FrogRace::Max_x < -11 || PlayGame_FrogRace::Over_on) state.SkipWithError("no frog runs");
}
BENCHMARK(FrogRaceRunning)->Iterations(1800)->Unit(benchmark::kMillisecond);

// One frame of the heaviest bout that the colosseum can draw, golden ants against golden ants.
static void ColosseumBout(benchmark::State& state) {
  secure().setInt("Town_Save_Lado", 1);
  plain().setInt("Task_Main_ID", 9999);
  openScene("playing");
  runSeconds(5);
  Game::Game_AllReTurn();
  UI_NpcSay::NpcSay_on = false;
  UI_All::AllClose();
  Game_ToScene::ToScene("Scene_MonaPort_Colosseum", "OutDian_Scene_MonaPort_inRoom_To_MonaPort_Colosseum", kByLand,
                        kArea);
  runSeconds(5);
  Map_MonaPort_Colosseum& arena = *Map_MonaPort_Colosseum::present();
  arena.groups[1] = arena.groups[2] = {{.slot = 3, .count = 18}};
  arena.Wait_timer = 0;
  const auto nobodyFalls = [&] {
    UI_NpcSay::NpcSay_on = false;
    for (const Ref<Object>& fighter : findTagged(Tag::Npc)) {
      auto& stats = fighter->get<RoleAttributes>();
      stats.Hp = stats.Hp_max = 20'000;
    }
    runFrames(1);
  };
  for (int meeting = 0; meeting < 20 * 60; ++meeting) nobodyFalls();
  measureFight(state, nobodyFalls);
  if (arena.ATeam.standing() + arena.BTeam.standing() < 36) state.SkipWithError("somebody has fallen");
}
BENCHMARK(ColosseumBout)->Iterations(1800)->Unit(benchmark::kMillisecond);
