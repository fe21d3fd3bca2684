/*
 * Copies the groups of the present Colosseum's bracket to the texts of the board every half
 * second, and leaves the board as it is while there is no such map.
 */
#include "core/Pacing.h"
#include "events/Map_MonaPort_Colosseum.h"

namespace {

// The board on the terrace: who is still in the tournament, in chalk.
class ColosseumBoard : public Component {
 public:
  void fields(Fields& f) override { f("places", places); }
  void validate(Problems& problems) override {
    for (const auto& [place, letter] : places)
      problems.require(letter && place > 0 && place < Bracket::kPlaces, join("there is no place ", place));
  }

  void lateFrame() override {
    const Map_MonaPort_Colosseum* arena = Map_MonaPort_Colosseum::present();
    if (!arena || !hasPassed(timer, 0.5f)) return;
    for (const auto& [place, letter] : places) {
      const int group = arena->bracket.groupAt(place);
      // letter() would give "-" for an undecided place, but the board stays blank there.
      letter->text = group == 0 ? "" : Bracket::letter(group);
    }
  }

 private:
  std::map<int, Ref<WorldText>> places;
  // Starts at the full interval, so that the first look need not wait.
  float timer = 0.5f;
};
COMPONENT(ColosseumBoard);

}  // namespace
