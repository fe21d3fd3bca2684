/*
 * A ship fires at a single target whose health is refilled before every frame, so the firing can
 * go on. The parts and the area are set up first, then the ship, then the target 16 units ahead of
 * it. Ten seconds of firing fill the air before measureFight times the same function.
 */
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "measure.h"
#include "support/stage.h"
#include "vehicles/Player_Ship.h"

// The own ship's gun, missiles and torpedoes, each as often as it reloads.
static void ShipFiringEverything(benchmark::State& state) {
  spawn("{Player_Zhupao: {}, Player_Fupao: {}, Player_SE: {}, Player_Cpu: {}, Player_Power: {}, Player_Chassis: {}}");
  runFrames(2);
  Game::Scene_TagObj = createObject("Area");
  Game::User_Num = kShip;
  secure().setInt("Ship1_Have", 1);
  secure().setText("Ship1_Name", "灰鲸");
  Game::Player_obj = spawn("Player_Ship_1");
  runFrames(2);
  Player_Ship& ship = Game::Player_obj->get<Player_Ship>();
  Object& target = spawn("{tag: Npc, layer: 14, body: {kind: kinematic}, collider: {circle: 1}, RoleAttributes: {}}",
                         ship.object().place() + ship.object().up() * 16);
  RoleAttributes& prey = target.get<RoleAttributes>();
  prey.UserType = UnitKind::Npc;
  prey.Hp_max = 1'000'000;
  Game::Npc_all = {target};

  int frame = 0;
  const auto fight = [&] {
    prey.Hp = prey.Hp_max;
    // True in frames 0, 240, 480 and so on, every four seconds at 60 frames a second. The warm-up
    // uses up frames 0 to 599, so the 960 measured ones hold four such salvos, the first in frame
    // 720.
    const bool reloaded = frame++ % 240 == 0;
    ship.Bullet_Weapon = ship.BulletMax_Weapon;
    ship.Fire_Weapon_on = {true, reloaded, reloaded};
    runFrames(1);
  };
  while (frame < 600) fight();
  measureFight(state, fight);
  state.counters["shots in flight"] = double(peekTagged(Tag::ApcHit).size());
}
BENCHMARK(ShipFiringEverything)->Iterations(960)->Unit(benchmark::kMillisecond);
