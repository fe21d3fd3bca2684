#pragma once

#include <string>
#include <vector>

// A family of items that can go on the quick keys. Its members share one cooldown.
struct QuickItems {
  enum Suits { Machines, TheLiving, Both };

  std::vector<std::string> ids;
  Suits suits;
  const float *cooldownLeft, *cooldown;

  static const QuickItems* familyOf(const std::string& id);  // none: it is no quick item
  // Where the item on quick key 1 or 2 of the controlled body is stored; empty for a body without quick keys.
  static std::string bindingKey(int number);
};
