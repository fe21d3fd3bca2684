#pragma once
// The validator's look at the units as a whole.

#include <string>

// Does a kind of enemy count its kills under this name? One that is still to come counts under its slot's.
bool isKillName(const std::string& name);
