#pragma once
// What a victory over a boss may bring. Every wanted boss has both; a boss of the story holds the one it needs.
// `Kill` is the boss's key, such as "Boss_StarAnt".
#include <string>

#include "engine/engine.h"

// The time for which a beaten boss stays away.
struct Absence {
  int seconds = 3600;
  bool forGood = false;  // the world has no clock for it: its key is a mark that stays

  void fields(Fields& f);
  void requireTimer(Problems& problems, const std::string& Kill) const;
  bool isRunning(const std::string& Kill) const;
  void begin(const std::string& Kill) const;
};

// A tank part that it leaves now and then, and materials when it does not.
struct Prize {
  std::string Type;  // a kind of part
  int ID = 0;
  int materials = 1;        // the fewest that are given in its place
  int spread = 0;           // widens their number, as the hunter's skill does
  bool sureAtFirst = true;  // the first kill always gives the part

  void fields(Fields& f);
  void validate(Problems& problems) const;
  void give(const std::string& Kill) const;  // and notes the kill
  void draw(bool isFirstKill) const;
};
