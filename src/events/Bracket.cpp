/*
 * Plays the knock-out from one fixed table: decide() copies the groups of a fought match to the
 * places of its winner and loser, and later matches read their sides from there. Stakes judges
 * bets by those same places.
 */
#include "events/Bracket.h"

#include <algorithm>

namespace {

constexpr std::array<Bracket::Match, Bracket::kMatches + 1> kSchedule = {{
    {},
    {.red = 1, .blue = 2, .winner = 9},
    {.red = 3, .blue = 4, .winner = 10},
    {.red = 5, .blue = 6, .winner = 11},
    {.red = 7, .blue = 8, .winner = 12},
    {.red = 9, .blue = 10, .winner = 13, .loser = 14},
    {.red = 11, .blue = 12, .winner = 15, .loser = 16},
    {.red = 14, .blue = 16, .winner = 17},
    {.red = 13, .blue = 15, .winner = 18, .loser = 19},
}};

}  // namespace

const Bracket::Match& Bracket::match(int number) { return kSchedule[number]; }

int Bracket::matchAt(int place) {
  const auto found =
      std::ranges::find_if(kSchedule, [&](const Match& match) { return match.red == place || match.blue == place; });
  // Places 17 to 19 are final ranks and lead to no match, so they give 0.
  return found == kSchedule.end() ? 0 : int(found - kSchedule.begin());
}

std::string Bracket::letter(int group) { return group == 0 ? "-" : std::string(1, char('A' + group - 1)); }

// Both sides must be known by now: if red wins match 5, the group at 9 goes to 13 and the one at
// 10 to 14.
void Bracket::decide(int number, bool redWins) {
  const Match& fought = match(number);
  groups[fought.winner] = groups[redWins ? fought.red : fought.blue];
  if (fought.loser != 0) groups[fought.loser] = groups[redWins ? fought.blue : fought.red];
}

// Entry 0 counts as None too, hence the + 1: two bets leave seven None, and 9 - 7 = 2.
int Stakes::count() const { return Bracket::kMatches + 1 - int(std::ranges::count(sides, None)); }

Stakes::Outcome Stakes::outcome(const Bracket& bracket) const {
  Outcome outcome = Outcome::Won;
  for (int match = 1; match <= Bracket::kMatches; ++match) {
    if (sides[match] == None) continue;
    // An open bet does not end the loop, for a later match may already have lost the slip.
    if (!bracket.isDecided(match))
      outcome = Outcome::Open;
    else if ((sides[match] == Red) != bracket.redWon(match))
      return Outcome::Lost;
  }
  return outcome;
}
