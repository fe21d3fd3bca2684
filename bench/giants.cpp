#include "../tests/enemies/arena.h"
#include "bosses/story/StoryBoss.h"
#include "measure.h"

// One frame against a great boss in its last rage, with its turrets or escorts.
static void GiantRaging(benchmark::State& state, const char* unit) {
  Arena arena;
  spawn("{Npc_all: {}}");  // whom they call
  Arena::movePlayer({1, 0});
  const Ref<Enemy> boss = Arena::add(unit, {0, 6});
  RoleAttributes& stats = Arena::statsOf(*boss);
  stats.Hp = stats.Hp_max / 5;
  stats.BeHit_On = true;
  if (auto* machine = boss->object().find<StoryBoss>()) machine->on = true;
  runSeconds(90);
  measureFight(state);
}
BENCHMARK_CAPTURE(GiantRaging, Saucer, "Npc_Boss_UFO_Aola")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, Brontosaurus, "Npc_Boss_WarshipBrontosaurus")
    ->Iterations(1800)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, KingCobra, "Npc_Boss_KingCobra")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, PitCobra, "Npc_Boss_KingCobra_1")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, Chariot, "Npc_Boss_gemasiTank")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, RageTank, "Npc_Boss_RageTank")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, Colossus, "Npc_Boss_WarColossus")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, DefenceMachine, "Npc_Boss_DefenseDevicePaotai")
    ->Iterations(1800)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, RagingMammoth, "Npc_Boss_RageMammothKing")
    ->Iterations(1800)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, GarbageLord, "Npc_Boss_GarbageLord")->Iterations(1800)->Unit(benchmark::kMillisecond);

// One frame of the joint hunt: the burning saucer with all its escorts against Bartley's three tanks.
static void ScoutHunt(benchmark::State& state) {
  Arena arena;
  const Ref<Enemy> saucer = Arena::add("Npc_Boss_UFO_Aola", {0, 6});
  std::vector<Ref<Object>> units{saucer->object()};
  for (float x = -4;
       const char* tank : {"Apc_UfoHunter_Tank", "Apc_UfoHunter_ToSkyTank_1", "Apc_UfoHunter_ToSkyTank_2"})
    units.push_back(spawn(tank, {x += 2.5f, -3}));
  const auto frame = [&] {
    for (const Ref<Object>& unit : units) unit->get<RoleAttributes>().Hp = 20'000;
    runFrames(1);
  };
  for (int early = 0; early < 90 * 60; ++early) frame();
  measureFight(state, frame);
}
BENCHMARK(ScoutHunt)->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, MachineCrab, "Npc_Boss_MachineCrab")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, SandWorm, "Npc_Boss_SandWorm")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GiantRaging, Amoeba, "Npc_Boss_Amoeba")->Iterations(1800)->Unit(benchmark::kMillisecond);

// The same for a roamer of the seas, in the sea that holds it.
static void SeaGiantRaging(benchmark::State& state, const char* unit) {
  Game::TagScene_ID = "Scene_FogSea1";
  plain().setText(replaceAll(unit, "Npc_Boss", "Show_TagSceneID"), "1");
  GiantRaging(state, unit);
}
BENCHMARK_CAPTURE(SeaGiantRaging, WarShip, "Npc_Boss_MarauderWarShip")->Iterations(1800)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SeaGiantRaging, Whale, "Npc_Boss_MothershipWhale")->Iterations(1800)->Unit(benchmark::kMillisecond);
