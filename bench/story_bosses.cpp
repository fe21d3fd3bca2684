#include "../tests/enemies/arena.h"
#include "bosses/Boss.h"
#include "core/Game_EventTimer.h"
#include "measure.h"
#include "party/Game_Team.h"

// One frame under the fire of the giant cannon in its rage, its four turrets and four launchers.
static void GiantCannonFiring(benchmark::State& state) {
  Arena arena;
  std::vector<Ref<Object>> guns{spawn("Npc_Boss_Artillery", {0, 14})};
  guns[0]->get<Boss>().sighting.clear();
  for (int i = 0; i < 8; ++i)
    guns.push_back(spawn(i < 4 ? "Npc_paotai_1" : "Npc_paotai_2", direction(float(i) * 20 + 110) * 15));
  runSeconds(1);
  guns[0]->get<RoleAttributes>().Hp = 9000;
  runSeconds(10);
  measureFight(state);
}
BENCHMARK(GiantCannonFiring)->Iterations(900)->Unit(benchmark::kMillisecond);

// One frame of the giant rat's fight in its rage, through burrows, rings and floods.
static void GiantRatFighting(benchmark::State& state) {
  Arena arena;
  plain().setInt("FeederTask_00011_Save", 1);
  const Ref<Object> rat = spawn("Npc_Boss_Mouse", {0, 1.5f});
  rat->get<Boss>().sighting.clear();
  runSeconds(1);
  rat->get<RoleAttributes>().Hp = 3000;
  runSeconds(12);
  measureFight(state);
}
BENCHMARK(GiantRatFighting)->Iterations(1200)->Unit(benchmark::kMillisecond);

// One frame of the water ghost in its whirl, with Elia firing at it.
static void WaterGhostWhirling(benchmark::State& state) {
  Arena arena;
  plain().setInt("FeederTask_00043_Save", 9);
  Game::IsFire = true;
  const Ref<Object> ghost = spawn("Npc_Boss_WaterGhost", {0, 5});
  spawn("Apc_Elia_1", {3, 0});
  ghost->get<Boss>().sighting.clear();
  Game::Npc_all = {ghost};
  runSeconds(1);
  ghost->get<RoleAttributes>().IsInWater = true;
  runSeconds(19);
  measureFight(state);
}
BENCHMARK(WaterGhostWhirling)->Iterations(600)->Unit(benchmark::kMillisecond);

// One frame of the walking fortress in its last rage, its helpers called in, against the hunter and the three captains.
static void WalkingFortressFighting(benchmark::State& state) {
  Arena arena;
  plain().setFloat("Apostle9_V3_x", 0);
  plain().setFloat("Apostle9_V3_y", 13);
  Game_EventTimer::Boss_Apostle9_eyes_Timer = 3600;
  spawn("{Game_Team: {}, Npc_all: {}}");
  for (const char* captain : {"Nina", "Louis", "Kaluo"}) Game_Team::GetApc(captain, true);
  const Ref<Object> fortress = spawn("Npc_Boss_Apostle9");
  fortress->get<Boss>().sighting.clear();
  Game::Npc_all = {fortress};
  runSeconds(1);
  const auto frame = [&] {
    fortress->get<RoleAttributes>().Hp = 40'000;
    for (const Ref<Object>& captain : Game_Team::Apc)
      if (captain) captain->get<RoleAttributes>().Hp = 20'000;
    runFrames(1);
  };
  for (int early = 0; early < 60 * 60; ++early) frame();
  measureFight(state, frame);
  state.counters["shots"] = double(peekTagged(Tag::AllHit).size());
  state.counters["allies"] = double(peekTagged(Tag::Apc).size());
}
BENCHMARK(WalkingFortressFighting)->Iterations(1800)->Unit(benchmark::kMillisecond);
