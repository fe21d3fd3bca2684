#pragma once
// Conversations that differ only in who speaks and what is said are written once, in data/dialogue/shapes.

#include "engine/engine.h"

namespace script {

// The same, with every `{shape: name, parameter: value, …}` in it replaced by that shape, filled in.
Node withShapesFilled(const Node& node);

}  // namespace script
