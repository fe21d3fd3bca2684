#include <iostream>

#include "core/StillToCome.h"
#include "engine/data.h"
#include "engine/loop.h"

namespace {

void printStillToCome(bool inFull) {
  constexpr std::size_t kFew = 4;
  for (const auto& [kind, names] : stillToCome) {
    std::cout << "still to come: " << names.size() << ' ' << kind << ':';
    std::size_t shown = 0;
    for (const std::string& name : names)
      if (inFull || shown++ < kFew) std::cout << ' ' << name;
    std::cout << (shown > kFew ? " … (--all lists them)\n" : "\n");
  }
}

}  // namespace

int main(int count, char** arguments) try {
  engine::loop::printStackOnCrash();
  const std::vector<std::string> problems = engine::validateData();
  printStillToCome(count > 1 && std::string_view(arguments[1]) == "--all");
  std::cout.flush();
  for (const std::string& problem : problems) std::cerr << problem << '\n';
  std::cout << problems.size() << " problems in " << engine::dataFolder() << '\n';
  return problems.empty() && engine::loop::faultCount() == 0 ? 0 : 1;
} catch (const engine::DataError& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
