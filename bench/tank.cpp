#include <benchmark/benchmark.h>

#include <chrono>

#include "vehicles/Player_Replace.h"
#include "vehicles/proving_ground.h"
#include "weapons/Player_SpecialWeapon.h"
#include "weapons/WeaponSlot.h"

static void startOnce() {
  if (Game::TagScene_ID == "Scene_TestYard") return;
  addDataFolder(dataFolder() + "/../tests/data");
  startOnProvingGround();
}

// What the tank and its weapons do in a frame with every slot firing, without the flight of the shots.
static void TankFiringEverything(benchmark::State& state) {
  startOnce();
  RoleAttributes& target = dummy({0, 6});
  std::vector<Component*> own{&tank(), tank().object().find<Player_Replace>(),
                              tank().object().find<Player_SpecialWeapon>()};
  for (const Ref<Object>& weapon : tank().Weapon_obj) own.push_back(weapon->find<WeaponSlot>());

  for (auto _ : state) {
    target.Hp = kDummyHealth;
    tank().Bullet_Weapon = tank().BulletMax_Weapon;
    tank().Fire_Weapon_on = {true, true, true};
    const auto start = std::chrono::steady_clock::now();
    for (const auto phase : {&Component::step, &Component::frame, &Component::lateFrame})
      for (Component* component : own) (component->*phase)();
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    runFrames(1);
  }
}
BENCHMARK(TankFiringEverything)->UseManualTime()->Iterations(300)->Unit(benchmark::kMicrosecond);

// A change of parts, with the whole frame in which it is made.
static void TankRebuild(benchmark::State& state) {
  startOnce();
  tank().ColseOther();
  runSeconds(15);  // whatever is still in the air lands
  for (auto _ : state) {
    tank().GetWeaponSet();
    Player::ReTurn = Player_Replace::ReTurn = true;
    runFrames(1);
  }
}
BENCHMARK(TankRebuild)->Iterations(200)->Unit(benchmark::kMicrosecond);
