/*
 * A party and fifty ants fight at constantly refilled health, timed once for each argument of the
 * benchmark. Setup calls everybody in and runs three frames before it gathers the allies by their
 * tag. The fight then goes on untimed for six seconds before measureFight takes over the same
 * function.
 */
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "dog.h"
#include "measure.h"
#include "party/Game_Team.h"
#include "support/stage.h"

// Three companions and the dog against fifty ants, on foot (0) and in their vehicles (1).
static void PartyAgainstFiftyAnts(benchmark::State& state) {
  spawn("{Game_Team: {}}");
  Game::Scene_TagObj = createObject("Area");
  Game::Npc_toStartMax = 30;
  Game::Player_Pos = {};
  Game::Player_obj = spawn(
      "{tag: Player, body: {kind: kinematic}, collider: {circle: 0.3},"
      " RoleAttributes: {UserType: Player, Hp: 1000000, Hp_max: 1000000}}");
  for (const char* id : {"Leo", "Palu", "Nina"}) {
    // Argument 0 stores 1 under TankOff and argument 1 stores 0, before GetApc calls the companion
    // in.
    plain().setInt(Game_Team::key(id, "TankOff"), state.range(0) == 0);
    Game_Team::GetApc(id, true);
  }
  callDogToFight();
  Game::Npc_all.clear();
  // Distances run from 4 to 8 units: ant 4 stands at 8, ant 5 at 4 again.
  for (int i = 0; i < 50; ++i)
    Game::Npc_all.push_back(spawn("Npc_ant_1", direction(float(i) * 37) * (4 + float(i % 5))));
  runFrames(3);
  Game::Apc_all = findTagged(Tag::Apc);
  std::vector<Ref<Object>> units = Game::Npc_all;
  units.insert(units.end(), Game::Apc_all.begin(), Game::Apc_all.end());
  units.push_back(Game::Player_obj);
  for (const Ref<Object>& ant : Game::Npc_all) statsOf(ant)->Hp_max = 1'000'000;

  Game::IsFire = true;
  const auto fight = [&] {
    for (const Ref<Object>& unit : units)
      if (RoleAttributes* stats = statsOf(unit)) stats->Hp = stats->Hp_max;
    runFrames(1);
  };
  for (int frame = 0; frame < 6 * 60; ++frame) fight();
  // Cleared after the warm-up, so that the damage counter covers the measured frames only.
  Game::Dps_atk = {};
  measureFight(state, fight);
  state.counters["allies"] = double(peekTagged(Tag::Apc).size());
  state.counters["damage"] = Game::Dps_atk[1] + Game::Dps_atk[2] + Game::Dps_atk[3];
}
BENCHMARK(PartyAgainstFiftyAnts)->Arg(0)->Arg(1)->Iterations(1800)->Unit(benchmark::kMillisecond);
