#pragma once
// The ring of the arena of Sun. Whoever fights in it fights alone, and is held in it until the fight is over.

#include "engine/engine.h"

namespace arena {

inline constexpr Vec2 kOpponent = {9.41f, 8.42f};  // where the other one waits

void enter();
void leave();    // the player stands before its gate again, with his companions
void callOff();  // the same, but he is somewhere else already

}  // namespace arena
