// What somebody in a race wants to know at every moment: his place, his lap and his time, and who drives where.
#include <algorithm>

#include "core/ClockText.h"
#include "core/Pacing.h"
#include "engine/ui/ui.h"
#include "events/RaceTrack.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"

class RaceBoard : public Component {
 public:
  Ref<RaceTrack> track;
  Ref<Object> row;  // template of an entrant's line

  void fields(Fields& f) override {
    f("track", track);
    f("row", row);
  }
  void validate(Problems& problems) override { problems.require(track && row, "it needs a track and a row"); }

  void lateFrame() override {
    const Race& race = track->race;
    const bool shown = race.RaceCar_Start && race.playersSlot() != 0 && !UI_fire::UI_open;
    ui::show(object(), "Board", shown);
    if (shown && hasPassed(timer, 0.1f)) refresh(race);
  }

 private:
  void refresh(const Race& race) {
    const auto order = race.order();
    const int player = race.playersSlot();
    const int place = int(std::ranges::find(order, player) - order.begin()) + 1;
    const int lap = std::min(race.RaceCar_Check_NowRun[player] - race.firstLap + 1, race.RaceCar_FinishMax);
    ui::write(object(), "Place", join(place));
    ui::write(object(), "Lap", join("第 ", lap, "/", race.RaceCar_FinishMax, " 圈"));
    ui::write(object(), "Time", stopwatchText(race.on_timer));

    const std::vector<Object*> rows = ui::rows(ui::part(object(), "Order"), *row, order.size());
    for (std::size_t i = 0; i < rows.size(); ++i) {
      const int slot = order[i];
      const bool isOut = race.End_List[slot] && race.OverTime_List[slot] <= 0;
      const std::string& colour = isOut            ? UI_All::Color_Grey
                                  : slot == player ? UI_All::Color_Yellow
                                                   : UI_All::Color_White;
      ui::write(*rows[i], "Rank", join(i + 1));
      ui::write(*rows[i], "Text", join(colour, slot, "号", slot == player ? " ◀" : ""));
      ui::show(*rows[i], "Home", race.OverTime_List[slot] > 0);
    }
  }

  float timer = 0;
};
COMPONENT(RaceBoard);
