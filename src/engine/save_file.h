#pragma once
// A change of the whole save.
#include <functional>

namespace engine {

// Keeps the save as it is in a folder "replaced-N" beside it, lets `change` write to the stores, and takes all that to
// the disk in one transaction. False when any of this fails: the stores are then as they were.
bool replaceSave(const std::function<void()>& change);

}  // namespace engine
