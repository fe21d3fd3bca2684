#pragma once

#include "engine/engine.h"

// Scenery that can be shot to pieces.
class Scene_CanHit_obj : public Component {};
