#pragma once
// What nearly every behaviour needs. Drawing, widgets, sound, input and the platform have headers of their own.
#include "engine/data.h"
#include "engine/numbers.h"
#include "engine/object.h"
#include "engine/physics.h"
#include "engine/store.h"
#include "engine/texts.h"
#include "engine/world.h"

using namespace engine;
