#pragma once
// What the window's events need of the input. Nothing outside src/engine includes it.
#include "engine/input.h"

namespace engine {

Key keyOfScancode(int scancode);
// Hands the window's events to the input; false when the player has closed the window.
bool readWindowEvents();

}  // namespace engine
