#pragma once
// Play scripts: the real game without a window, driven by lines of text. See docs/scripts.md.
#include <string>

// Plays on stores of its own, in processes of its own: one for each start of the program.
// The first line that fails is printed; with `keepGoing`, all of them.
bool playScriptFile(const std::string& name, const std::string& script, bool keepGoing = false);

// Plays in this process, on the world and the stores as they are. Empty when every line held.
std::string playScriptHere(const std::string& script);

// A new, empty folder for the caller to remove.
std::string makeTemporaryFolder();
