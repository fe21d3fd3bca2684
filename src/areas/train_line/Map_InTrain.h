#pragma once

#include "engine/engine.h"

// The train ride.
class Map_InTrain : public Component {};
