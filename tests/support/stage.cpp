#include "support/stage.h"

#include "app/script.h"
#include "engine/loop.h"

void runFrames(int count) {
  for (int i = 0; i < count; ++i) loop::frame(kStepTime);
}

void runSeconds(float seconds) { runFrames(toInt(std::round(seconds / kStepTime))); }

Object& spawn(const std::string& nameOrYaml, Vec2 place, float angle) {
  const bool isYaml = nameOrYaml.find_first_of(":{") != nameOrYaml.npos;
  return instantiate(isYaml ? templateFromYaml(nameOrYaml) : load(nameOrYaml), place, angle);
}

std::string runScript(const std::string& script) { return playScriptHere(script); }
