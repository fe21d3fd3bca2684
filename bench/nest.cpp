#include <benchmark/benchmark.h>

#include "../tests/enemies/arena.h"
#include "bosses/nest/AntGeneral.h"
#include "party/Game_Team.h"

// One frame with all three generals in the queen's service, their bombs, snares and wounds everywhere, against the
// hunter and three captains: under 2 ms.
static void AntGeneralsFighting(benchmark::State& state) {
  Arena arena;
  Arena::player().IsInLand = true;
  spawn("{Game_Team: {}}");
  for (const char* captain : {"Nina", "Louis", "Kaluo"}) Game_Team::GetApc(captain, true);
  for (float x = -8; const char* general : {"BurstBombAnt", "ShadowBulletAnt", "GiantBladeLeafCutterAnt"}) {
    Object& post = createObject("Post");
    post.place({x += 4, 8});
    AntGeneral& ant = AntGeneral::callIn(load(join("Npc_Boss_", general)), post);
    ant.sighting.clear();
    Game::Npc_all.push_back(ant.object());
  }
  const auto frame = [&] {
    Arena::player().Hp = Arena::kHealth;
    for (const Ref<Object>& ant : Game::Npc_all) ant->get<RoleAttributes>().Hp = 250'000;
    for (const Ref<Object>& captain : Game_Team::Apc)
      if (captain) captain->get<RoleAttributes>().Hp = 20'000;
    runFrames(1);
  };
  for (int early = 0; early < 90 * 60; ++early) frame();
  for (auto _ : state) frame();
  state.counters["objects"] = double(rootObjects().size());
  state.counters["allies"] = double(peekTagged(Tag::Apc).size());
}
BENCHMARK(AntGeneralsFighting)->Iterations(1800)->Unit(benchmark::kMillisecond);
