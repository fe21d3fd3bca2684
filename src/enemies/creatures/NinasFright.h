#pragma once

#include "engine/engine.h"

// A rat has turned on the party. If Nina is near enough to see it, the camera turns to her, she screams, and the answer
// is yes.
bool frightenNina(const Object& rat);

// She has turned on the player, who has hurt one of her animals.
bool isNinaAngry();
