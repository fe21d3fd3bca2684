#pragma once

#include "engine/engine.h"

// Marks an area as the inside of the ship in use.
class Map_ShipInRoom : public Component {};
