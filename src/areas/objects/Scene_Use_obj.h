#pragma once

#include "engine/engine.h"

// A switch.
class Scene_Use_obj : public Component {};
