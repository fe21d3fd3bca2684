#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hero/Player_1.h"
#include "measure.h"
#include "support/stage.h"

// The hunter's machine gun, fully spun up to a shot a step, against twenty ants.
static void HunterAgainstTwentyAnts(benchmark::State& state) {
  spawn("{Game_Hunter: {}, Human_Weapon_all: {}}");
  Game::Scene_TagObj = createObject("Area");
  Game::Npc_toStartMax = 30;
  Game::User_Num = kHunter;
  plain().setInt("Human_Weapon_Num", Player_1::kMachineGun);
  Game::Player_obj = Game::Player_human_obj_Tag = spawn("Player_human");
  std::vector<Ref<Object>> units{Game::Player_obj};
  for (int i = 0; i < 20; ++i) units.push_back(spawn("Npc_ant_1", direction(float(i) * 37) * (4 + float(i % 5))));
  Game::Npc_all = {units.begin() + 1, units.end()};
  runFrames(2);

  const auto fight = [&] {
    for (const Ref<Object>& unit : units) statsOf(unit)->Hp = statsOf(unit)->Hp_max;
    Player_1::Skill_Hitting = true;
    runFrames(1);
  };
  for (int frame = 0; frame < 6 * 60; ++frame) fight();
  measureFight(state, fight);
  state.counters["shots in flight"] = double(peekTagged(Tag::ApcHit).size());
  state.counters["spin"] = Player_1::Skill_IsLoop_SpeedUp_value;
}
BENCHMARK(HunterAgainstTwentyAnts)->Iterations(900)->Unit(benchmark::kMillisecond);
