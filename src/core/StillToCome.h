#pragma once
// What the data already names and the game does not have yet. It is no mistake: the validator prints it as a list.

#include <map>
#include <set>
#include <string>

// By kind, such as "areas". The checks fill it.
inline std::map<std::string, std::set<std::string>> stillToCome;
