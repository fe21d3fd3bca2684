#pragma once
#include <cstddef>

// How often this thread has asked for memory so far. Always 0 under the address sanitizer, which does the asking
// itself.
std::size_t allocations();
