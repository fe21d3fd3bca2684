#include <algorithm>

#include "../tests/enemies/arena.h"
#include "measure.h"

// One frame with a hundred ants on the hunt, the nearest of them biting.
static void HundredAntsHunting(benchmark::State& state) {
  Arena arena;
  for (int i = 0; i < 100; ++i) spawn("Npc_ant_1", direction(float(i) * 37) * (5 + float(i % 8)));
  runSeconds(3);
  measureFight(state);
}
BENCHMARK(HundredAntsHunting)->Iterations(900)->Unit(benchmark::kMillisecond);

// One frame of a brawl in Aola's ruins: Nina's ambush among rogues, bandits, launchers and mechas, against three allied
// tanks.
static void AmbushInTheRuins(benchmark::State& state) {
  Arena arena;
  plain().setInt("Task_Main_ID", 28);
  int count = 0;
  for (const auto& [unit, times] : {std::pair{"Npc_Boss_Nina", 1},
                                    {"Npc_Rogue1", 8},
                                    {"Npc_Bandit", 8},
                                    {"Npc_AntiAircraftVehicle", 3},
                                    {"Npc_GroundMecha", 2},
                                    {"Apc_UfoHunter_Tank", 1},
                                    {"Apc_UfoHunter_ToSkyTank_1", 2}})
    for (int i = 0; i < times; ++i, ++count)
      spawn(unit, direction(float(count) * 47) * (5 + float(count % 6))).get<RoleAttributes>().Hp_max = Arena::kHealth;
  for (Object* enemy : peekTagged(Tag::Npc)) Game::Npc_all.push_back(enemy);
  runSeconds(4);
  measureFight(state);
}
BENCHMARK(AmbushInTheRuins)->Iterations(900)->Unit(benchmark::kMillisecond);

// One frame with three of each wild beast, all of them provoked.
static void WildBeastsHunting(benchmark::State& state) {
  Arena arena;
  std::vector<Ref<Object>> beasts;
  for (const char* kind : {"Npc_WildBear", "Npc_BlackBear", "Npc_WhiteRhinoceros", "Npc_Mammoth", "Npc_ArmoredRaptors",
                           "Npc_BlackMokey", "Npc_ArmedSnowMonster", "Npc_ElectricInsect", "Npc_ScoutBee"})
    for (int i = 0; i < 3; ++i) beasts.push_back(spawn(kind, direction(float(beasts.size()) * 37) * 9));
  runFrames(2);
  for (const Ref<Object>& beast : beasts) statsOf(beast)->BeHit_On = true;
  runSeconds(3);
  measureFight(state);
}
BENCHMARK(WildBeastsHunting)->Iterations(900)->Unit(benchmark::kMillisecond);

// One frame with the gemini sharks, two of all that swims or flies by the sea, and a whole brood of amoebas.
static void SeaCreaturesHunting(benchmark::State& state) {
  Arena arena;
  std::vector<Ref<Object>> beasts;
  const auto add = [&](const char* kind, int count) {
    for (int i = 0; i < count; ++i) beasts.push_back(spawn(kind, direction(float(beasts.size()) * 37) * 9));
  };
  for (const char* kind : {"Npc_WarKillerWhale", "Npc_MissileShark", "Npc_JellyFish", "Npc_OctopusCannon",
                           "Npc_SwampCrab", "Npc_BirdAttack", "Npc_BridBomb"})
    add(kind, 2);
  add("green_amoeba_1", 16);
  add("Npc_Boss_GeminiShark_1", 1);
  add("Npc_Boss_GeminiShark_2", 1);
  runFrames(2);
  for (const Ref<Object>& beast : beasts) statsOf(beast)->BeHit_On = true;
  runSeconds(3);
  measureFight(state);
}
BENCHMARK(SeaCreaturesHunting)->Iterations(900)->Unit(benchmark::kMillisecond);

// One frame with every worm of the sand sea and all that the giant can call, sweepers and music cars.
static void WormSandRoused(benchmark::State& state) {
  Arena arena;
  std::vector<Ref<Object>> beasts;
  for (const auto& [kind, count] :
       {std::pair{"Npc_SandWorm_1", 8}, {"Npc_SandWorm_2", 13}, {"Npc_ArmoredSweeper", 3}, {"Npc_MusicCar_1", 2}})
    for (int i = 0; i < count; ++i) beasts.push_back(spawn(kind, direction(float(beasts.size()) * 37) * 9));
  runFrames(2);
  for (const Ref<Object>& beast : beasts) statsOf(beast)->BeHit_On = true;
  runSeconds(10);
  measureFight(state);
}
BENCHMARK(WormSandRoused)->Iterations(900)->Unit(benchmark::kMillisecond);

// One frame with the apostle in its laser salvo, beside the bat and the deer tank.
static void BossesOfTheBeaPeak(benchmark::State& state) {
  Arena arena;
  plain().setInt("FeederTask_00023_Save", 5);
  const std::vector<Ref<Object>> bosses{spawn("Npc_Boss_Apostle11_obj", {0, 38}, 180),
                                        spawn("Npc_Boss_AncientBat", {8, 0}),
                                        spawn("Npc_Boss_GiantDeerTank", {-24, 0})};
  for (const Ref<Object>& boss : bosses) statsOf(boss)->Hp_max = Arena::kHealth;
  runSeconds(41);
  measureFight(state);
}
BENCHMARK(BossesOfTheBeaPeak)->Iterations(540)->Unit(benchmark::kMillisecond);

// One frame of the siege at its worst: the land ship in mid-volley, with fifty riflemen and seven tanks left over from
// earlier waves, against four militia tanks.
static void LandShipSiege(benchmark::State& state) {
  Arena arena;
  Arena::openBag();  // some fall
  Arena::movePlayer({0, 8});
  spawn("Npc_Boss_MarauderLandShip", {5.5f, 42});
  runSeconds(16);
  int count = 0;
  for (const auto& [unit, times] :
       {std::pair{"Npc_Predator1", 50}, {"Npc_MarauderTank", 3}, {"Npc_MarauderAtcTank", 4}, {"Apc_TrainWar_Tank", 4}})
    for (int i = 0; i < times; ++i, ++count)
      spawn(unit, Game::Player_Pos + direction(float(count) * 47) * (5 + float(count % 6)))
          .get<RoleAttributes>()
          .Hp_max = Arena::kHealth;
  for (Object* enemy : peekTagged(Tag::Npc)) Game::Npc_all.push_back(enemy);
  runSeconds(9);
  measureFight(state);
}
BENCHMARK(LandShipSiege)->Iterations(420)->Unit(benchmark::kMillisecond);
