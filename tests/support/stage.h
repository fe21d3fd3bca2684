#pragma once
// Small helpers of tests and benchmarks.
#include <string>

#include "engine/engine.h"

void runFrames(int count);
void runSeconds(float seconds);
// A copy of the template with this name, or of one written here in YAML.
Object& spawn(const std::string& nameOrYaml, Vec2 place = {}, float angle = 0);
// Lines of a play script; the result says which line failed, and is empty when all held.
std::string runScript(const std::string& script);
