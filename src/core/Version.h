#pragma once

#include "engine/engine.h"

// A dotted version in a form that compares: 5.0.133 is after 5.0.99, and 5.1 is 5.1.0.
inline std::vector<int> versionNumbers(const std::string& version) {
  std::vector<int> numbers;
  for (const std::string& piece : split(version, '.')) numbers.push_back(parseInt(piece).value_or(0));
  while (!numbers.empty() && numbers.back() == 0) numbers.pop_back();
  return numbers;
}
