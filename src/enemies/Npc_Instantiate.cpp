#include "enemies/Npc_Instantiate.h"

#include "core/Game.h"
#include "core/Pacing.h"
#include "enemies/Npc_all.h"

namespace {
constexpr float kWakingDistance = 70;
}

COMPONENT(Npc_Instantiate);

void Npc_Instantiate::fields(Fields& f) {
  f("Npc_ID", Npc_ID);
  f("NeedSeed", NeedSeed);
  f("Rate", Rate);
}

void Npc_Instantiate::validate(Problems& problems) {
  problems.require(Npc_ID >= 0 && Npc_ID < Npc_all::slotCount(), join("there is no spawn id ", Npc_ID));
}

void Npc_Instantiate::started() {
  Rate_temp = randomInt(0, Rate);
  if (Rate_temp < 1) Npc_all::templateOf(Npc_ID);  // read now, behind the cover, and not in the middle of play
  if (!NeedSeed) spawn();
}

void Npc_Instantiate::lateFrame() {
  if (!NeedSeed || !hasPassed(on_timer, 1)) return;
  toPlayer_v3 = distance(Game::Player_Pos, object().place());
  if (toPlayer_v3 <= kWakingDistance) spawn();
}

void Npc_Instantiate::spawn() {
  if (Rate_temp < 1) Npc_all::Npc_Instantiate(Npc_ID, object().place(), object().angle());
  destroy(object());
}
