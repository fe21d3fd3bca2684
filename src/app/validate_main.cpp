#include <iostream>

#include "engine/data.h"
#include "engine/loop.h"

int main() try {
  engine::loop::printStackOnCrash();
  const std::vector<std::string> problems = engine::validateData();
  for (const std::string& problem : problems) std::cerr << problem << '\n';
  std::cout << problems.size() << " problems in " << engine::dataFolder() << '\n';
  return problems.empty() && engine::loop::faultCount() == 0 ? 0 : 1;
} catch (const engine::DataError& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
