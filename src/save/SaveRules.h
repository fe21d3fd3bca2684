#pragma once
// What the members of an imported record may hold: all that the game itself can store, and nothing that would harm it.
#include <functional>
#include <string>
#include <variant>

#include "items/TankParts.h"

using Scalar = std::variant<int, float, std::string>;

namespace rules {

struct Rule {
  Scalar blank;  // 0, 0.0 or the empty text: it gives the type
  std::function<bool(const Scalar&)> allows;
};

Rule whole(int least, int most);
Rule flag();
Rule count();    // 0 to 999,999,999
Rule balance();  // as far below 0: health after the last blow, a timer that has run out
Rule playTime();
Rule storedBody();

Rule measure();  // a place, an angle, a map coordinate
Rule amount();   // seconds, sea miles

Rule playerName();
Rule caption();  // one line that is only ever shown
Rule letter();
Rule version();
Rule digits(std::size_t length, char highest);
Rule marks();
Rule mountCode();
Rule killName();

// These allow the empty text too.
Rule item();
Rule itemOfType(const char* type);
Rule fuel();
Rule lens(bool source);
Rule model(parts::Kind);
Rule instance(parts::Kind);
Rule weaponInstance();

// These go by the data that is there now.
Rule area();
Rule arrival();
Rule berth();
Rule trailerSpot();  // 0: none

}  // namespace rules

// What the title makes of a typed name: no colour tags, no blanks round it, twelve characters at most.
std::string tidyName(std::string typed);
