#include "../tests/enemies/arena.h"
#include "measure.h"

// One frame of the heaviest fight on the old highway, the death truck with its forklifts and an armoured transport.
static void DeathTruckAndEscort(benchmark::State& state) {
  Arena arena;
  std::vector<Ref<Object>> units{spawn("Npc_Boss_DeathTruck", {0, 9}), spawn("Npc_ArmoredTransportVehicle", {0, -8})};
  for (int i = 0; i < 4; ++i) units.push_back(spawn("Npc_forklift1", direction(45 + float(i) * 90) * 7));
  for (const Ref<Object>& unit : units) unit->get<RoleAttributes>().Reward_on = false;
  runSeconds(5);
  measureFight(state);
}
BENCHMARK(DeathTruckAndEscort)->Iterations(900)->Unit(benchmark::kMillisecond);
