#pragma once

#include <array>
#include <string>

// A knock-out between eight groups, A to H: four opening matches, two semi-finals, a match for the third place and the
// final. A place on the board is a group's own (1 to 8), or that of whoever wins or loses a match.
class Bracket {
 public:
  static constexpr int kMatches = 8, kGroups = 8, kPlaces = 20;

  struct Match {
    int red = 0, blue = 0, winner = 0, loser = 0;  // places; 0: nobody cares
  };
  static const Match& match(int number);  // 1 to 8
  static int matchAt(int place);          // the match for which that place qualifies
  static std::string letter(int group);   // "-" while there is none

  int groupAt(int place) const { return groups[place]; }  // 0 until it is decided
  void decide(int match, bool redWins);
  bool isDecided(int number) const { return groupAt(match(number).winner) != 0; }
  bool redWon(int number) const { return groupAt(match(number).winner) == groupAt(match(number).red); }

 private:
  std::array<int, kPlaces> groups{0, 1, 2, 3, 4, 5, 6, 7, 8};
};

// One side for each match, by its number; entry 0 stays empty.
class Stakes {
 public:
  enum Side : char { None, Red, Blue };
  static constexpr int kPrice = 100000;  // of each bet

  Side& operator[](int match) { return sides[match]; }
  Side operator[](int match) const { return sides[match]; }
  bool operator==(const Stakes&) const = default;

  int count() const;
  bool isEmpty() const { return count() == 0; }
  int cost() const { return count() * kPrice; }
  int prize() const { return cost() << count(); }  // if all are right

  enum class Outcome { Open, Won, Lost };
  Outcome outcome(const Bracket& bracket) const;  // one wrong bet loses them all at once

 private:
  std::array<Side, Bracket::kMatches + 1> sides{};
};
