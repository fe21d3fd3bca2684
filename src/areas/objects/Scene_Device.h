#pragma once

#include "engine/engine.h"

// A device with a panel.
class Scene_Device : public Component {};
