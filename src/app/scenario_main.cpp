#include <iostream>
#include <iterator>
#include <vector>

#include "app/script.h"
#include "engine/loop.h"
#include "engine/platform.h"

int main(int count, char** arguments) try {
  engine::loop::printStackOnCrash();
  std::vector<std::string> files(arguments + 1, arguments + count);
  const bool keepGoing = std::erase(files, "--keep-going");
  if (files.empty()) {
    std::cerr << "usage: scenario [--keep-going] FILE...   (\"-\" is standard input; see docs/scripts.md)\n";
    return 2;
  }
  bool held = true;
  for (const std::string& file : files) {
    const std::optional<std::string> script =
        file == "-" ? std::string(std::istreambuf_iterator<char>(std::cin), {}) : engine::platform::readFile(file);
    if (!script) std::cerr << file << ": cannot be read\n";
    held &= script && playScriptFile(file, *script, keepGoing);
  }
  return held ? 0 : 1;
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 2;
}
