#pragma once

#include "engine/engine.h"

// The combat dog on foot; a body that carries it is the dog. No dog can be owned yet.
class Apc_Pet : public Component {};
