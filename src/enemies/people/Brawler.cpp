#include "enemies/people/Brawler.h"

namespace {
constexpr float kLungeSpeed = 2;
}

COMPONENT(Brawler);

void Brawler::fields(Fields& f) {
  Creature::fields(f);
  f("lungesOneIn", lungesOneIn);
}

void Brawler::validate(Problems& problems) {
  Creature::validate(problems);
  requireStates(problems, "Npc_an", Npc_an, {"Hit"});
}

void Brawler::bite() {
  Npc_an->restart("Hit");
  if (lungesOneIn > 0 && oneIn(lungesOneIn)) object().get<Body>().velocity = object().up() * kLungeSpeed;
  Creature::bite();
}
