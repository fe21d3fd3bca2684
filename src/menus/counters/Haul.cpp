#include "menus/counters/Haul.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/behaviours/Rotators.h"
#include "hud/UI_fire.h"
#include "items/Notices.h"
#include "units/Fighter.h"

namespace {

constexpr float kPullSeconds = 5, kPullSpeed = 0.5f;
constexpr float kLongestPull = 10;  // he may be sitting in the other one, and be pushed along
constexpr float kApart = 1.2f;

// His other vehicle may stand in the bay, and two that stand in each other can't be driven apart.
bool isClear(const Object& cargo) {
  const auto blocks = [&](const Ref<Object>& other) {
    return other && other != cargo && distance(other->place(), cargo.place()) < kApart;
  };
  return !blocks(Game::Player_tank_obj_Tag) && !blocks(Game::Player_RentTank_obj_Tag);
}

bool isAtWall(const Object& cargo) {
  return castRay(cargo.place(), cargo.place() + Vec2{0, kApart}, wallsFor(cargo)).has_value();
}

}  // namespace

void Haul::begin(Object& vehicle, StorePlace storePlace) {
  unhook();
  cargo = vehicle;
  store = storePlace;
  timer = 0;
  Npc_obj = instantiate(load("Prefabs/TankTrailer_obj"), vehicle.place(), vehicle.angle());
  Npc_obj->get<V3_Rot_toTag>().Tag = vehicle;
}

// It stops at a change of area too: the vehicle must not be stored in the next one.
void Haul::pull() {
  if (!cargo || cargo->isDoomed()) return;
  timer += frameTime();
  const bool isDone = timer >= kPullSeconds && (isClear(*cargo) || isAtWall(*cargo) || timer >= kLongestPull);
  if (Game::InTown || Game::Player_obj == cargo || isDone) return unhook();
  cargo->place(cargo->place() + Vec2{0, kPullSpeed * frameTime()});
  cargo->get<RoleAttributes>().Debuff_TankNoDown_timer = 1;
  cargo->get<RoleAttributes>().Debuff_TankNoDown_on = true;
  store(cargo->place());
}

void Haul::unhook() {
  RoleAttributes* stats = statsOf(std::exchange(cargo, nullptr));
  if (!stats) return;
  // A parked vehicle's stats rest, so nothing else would end the ban on boarding it.
  stats->Debuff_TankNoDown_timer = 0;
  stats->Debuff_TankNoDown_on = false;
  UI_fire::Say_closedoor_on = true;
  if (Npc_obj) notice::floatAt("记得好评哦！", Npc_obj->place());
  destroy(Npc_obj);
}
