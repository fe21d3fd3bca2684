#pragma once
// The validator's look at the units as a whole.

#include <string>

// Does a kind of enemy count its kills under this name?
bool isKillName(const std::string& name);
