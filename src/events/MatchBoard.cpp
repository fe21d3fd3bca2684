#include <algorithm>

#include "core/ClockText.h"
#include "engine/ui/ui.h"
#include "events/Map_MonaPort_Colosseum.h"
#include "hud/UI_fire.h"

namespace {

// How a match of the colosseum stands, whatever the player is looking at: the strength that each side has left, how
// many still stand, the clock, and a coin beside the side on which he has bet.
class MatchBoard : public Component {
 public:
  void lateFrame() override {
    const Map_MonaPort_Colosseum* arena = Map_MonaPort_Colosseum::present();
    const bool shown = arena && arena->Colosseum_Start && !UI_fire::UI_open;
    ui::show(object(), "Board", shown);
    if (!shown) return;
    ui::part(object(), "Board").localPlace({0, UI_fire::Npc_Hp_on ? kBelowTargetBar : kTop});
    ui::write(object(), "Time", stopwatchText(arena->Fight_timer));
    const Stakes::Side bet = arena->Colosseum_StakeList[arena->Colosseum_VS_TeamID];
    showTeam("Red", arena->redLetter(), arena->ATeam, bet == Stakes::Red);
    showTeam("Blue", arena->blueLetter(), arena->BTeam, bet == Stakes::Blue);
  }

 private:
  static constexpr float kTop = 322, kBelowTargetBar = 258;

  void showTeam(const char* side, const std::string& letter, const Map_MonaPort_Colosseum::Team& team, bool isBacked) {
    Object& half = ui::part(object(), side);
    ui::write(half, "Letter", letter);
    ui::write(half, "Count", join(team.standing()));
    ui::bar(half, "Strength").value = float(team.health()) / float(std::max(team.freshHealth, 1));
    ui::show(half, "Bet", isBacked);
  }
};
COMPONENT(MatchBoard);

}  // namespace
