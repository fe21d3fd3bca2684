#include "../tests/enemies/arena.h"
#include "measure.h"

struct Beast {
  const char* unit;
  Vec2 place;
};

// One frame of a fight in the area, after 25 s of it.
static void fightIn(benchmark::State& state, const std::string& area, std::initializer_list<Beast> beasts) {
  Arena arena;
  Arena::movePlayer({0, 1});
  spawn(join("{extends: ", area, ", children: {Spawns: none}}"));
  std::vector<Ref<Object>> units;
  for (const Beast& beast : beasts) {
    units.push_back(spawn(beast.unit, beast.place));
    runFrames(2);
    RoleAttributes& stats = units.back()->get<RoleAttributes>();
    stats.Hp_max = Arena::kHealth;
    stats.Hp = stats.Hp_max / 5;  // in its last rage, and never beaten
    stats.BeHit_On = true;
  }
  runSeconds(25);
  measureFight(state);
  state.counters["enemies"] = double(findTagged(Tag::Npc).size());
}

// The heaviest fight of the Rock coast, on the sandbank between both sharks and the octopuses.
static void SharksOnTheFlats(benchmark::State& state) {
  fightIn(state, "Scene_RockSeaside2",
          {{"Npc_Boss_GeminiShark_1", {-13, 3}},
           {"Npc_Boss_GeminiShark_2", {13, 3}},
           {"Npc_OctopusCannon", {9, 9}},
           {"Npc_OctopusCannon", {-9, 9}},
           {"Npc_OctopusCannon", {-9, -9}},
           {"Npc_OctopusCannon", {9, -9}},
           {"Npc_SwampCrab", {9, 0}},
           {"Npc_SwampCrab", {0, 9}},
           {"Npc_SwampCrab", {-9, 0}},
           {"Npc_SwampCrab", {0, -9}}});
}
BENCHMARK(SharksOnTheFlats)->Iterations(1800)->Unit(benchmark::kMillisecond);

// The heaviest one at sea: both roamers, with all that the raiders keep before their harbour.
static void RoamersOffTheRaidersHarbour(benchmark::State& state) {
  Game::TagScene_ID = "Scene_FogSea1";
  for (const char* name : {"MarauderWarShip", "MothershipWhale"})
    plain().setText(join("Show_TagSceneID_", name), "100000");
  fightIn(state, "Scene_UrSea2",
          {{"Npc_Boss_MarauderWarShip", {0, 14}},
           {"Npc_Boss_MothershipWhale", {0, -10}},
           {"Npc_PredatorMotorBoat", {9, 3}},
           {"Npc_PredatorMotorBoat", {-9, 3}},
           {"Npc_PredatorMotorBoat", {9, -3}},
           {"Npc_PredatorMotorBoat", {-9, -3}},
           {"Npc_PredatorMotorBoat", {7, 9}},
           {"Npc_PredatorMotorBoat", {-7, 9}},
           {"Npc_MissileShark", {-12, 0}},
           {"Npc_BridBomb", {6, 6}},
           {"Npc_BridBomb", {-6, 6}},
           {"Npc_BridBomb", {6, -6}}});
}
BENCHMARK(RoamersOffTheRaidersHarbour)->Iterations(1800)->Unit(benchmark::kMillisecond);
