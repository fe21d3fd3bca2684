/*
 * A race is played in its own area and timed frame by frame, while a simple pilot steers the
 * player from point to point of the course. Opening the scene, entering the area and starting the
 * race all happen before the timing, with seconds of play after each step.
 */
#include <benchmark/benchmark.h>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/input.h"
#include "events/Map_Kharga_MechanicalTrack_RaceCar.h"
#include "hud/UI_All.h"
#include "support/stage.h"

// One frame of a gear race, from the start until cars are home and gears roll, with the player driving along.
static void GearRace(benchmark::State& state) {
  secure().setInt("Town_Save_Lado", 1);
  plain().setInt("Task_Main_ID", 9999);
  openScene("playing");
  runSeconds(5);
  plain().setFloat("Power1_MoveSpeed_Value", 2.5f);
  plain().setInt("Chassis1_HpMax_Value", 1'000'000);
  Game::Game_AllReTurn();
  UI_NpcSay::NpcSay_on = false;
  UI_All::AllClose();
  Game_ToScene::ToScene("Scene_Kharga_MechanicalTrack_RaceCar",
                        "OutDian_Scene_Kharga_To_Kharga_MechanicalTrack_RaceCar", kByLand, kArea);
  runSeconds(5);
  auto& tank = Game::Player_obj->get<RoleAttributes>();
  tank.Hp = tank.Hp_max;
  Race& race = Map_Kharga_MechanicalTrack_RaceCar::state;
  race.RaceCar_Ready = true;
  runSeconds(10.5f);

  const auto& course = Game::Scene_TagObj->at("Race").get<Map_Kharga_MechanicalTrack_RaceCar>().Pos_List_1;
  std::size_t goal = 0;
  for (auto _ : state) {
    // Within 4 units of a point the pilot turns to the next, and after the last to point 0 again,
    // so the player keeps lapping.
    if (distance(Game::Player_Pos, course[goal]) < 4) goal = (goal + 1) % course.size();
    input::feed::stick(normalized(course[goal] - Game::Player_Pos));
    runFrames(1);
    UI_NpcSay::NpcSay_on = false;
  }
  if (race.Winner_List[1] == 0) state.SkipWithError("nobody has come home");
}
// 9000 frames are 150 seconds at 60 a second. The check after the loop needs a run long enough for
// a car to finish.
BENCHMARK(GearRace)->Iterations(9000)->Unit(benchmark::kMillisecond);
