/*
 * Runs the lift: its table of cabins, its panel, the ride and the way out. The data files give
 * each cabin area its floors by button, and fill() draws those of the present area. A press on a
 * floor sets Lift_FNum and Running, the step() of the kRide component ends the ride, and the exit
 * button then sends the player to the area of that floor. These statics are shared by all buttons,
 * and Running locks them while the cabin moves.
 */
#include "menus/popups/UI_Scene_Lift.h"

#include <map>

#include "areas/bart/Map_BartMilitaryBase.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "engine/sound.h"
#include "engine/ui/ui.h"
#include "hud/Popups.h"
#include "hud/UI_All.h"

COMPONENT(UI_Scene_Lift);

namespace {

constexpr int kButtons = 6;
constexpr const char* kFloorKey = "Scene_Lift_FNum";

struct Floor {
  std::string caption, TagScene_ID, TagOutDian_ID;

  void fields(Fields& f) {
    f.required("caption", caption);
    f.required("area", TagScene_ID);
    f.required("arrival", TagOutDian_ID);
  }
};

struct Cabin {
  std::map<int, Floor> floors;  // by button
  int fromBaseStage = 0;        // its buttons are dead until the quest of the military base has come so far

  // Null for a button that the cabin does not serve, which the panel shows as a dash.
  const Floor* floor(int number) const { return floors.contains(number) ? &floors.at(number) : nullptr; }
  void fields(Fields& f) {
    f.required("floors", floors);
    f("fromBaseStage", fromBaseStage);
  }
};

// The files are read on the first call and kept, so references to a cabin or floor stay valid, but
// later changes to the files are not seen.
const std::map<std::string, Cabin>& cabins() {
  static const auto all = [] {
    std::map<std::string, Cabin> table;
    for (const std::string& file : dataFilesIn("tables/lifts")) Fields::read(dataFile("tables/" + file), table);
    return table;
  }();
  return all;
}

// An area without a lift gets an empty cabin instead of null, so callers need only handle missing
// floors.
const Cabin& presentCabin() {
  static const Cabin none;
  const auto found = cabins().find(Game::TagScene_ID);
  return found == cabins().end() ? none : found->second;
}

const DataCheck check("lifts", [](Problems& problems) {
  for (const auto& [area, cabin] : cabins()) {
    for (const auto& [button, floor] : cabin.floors) {
      // fill() draws buttons 1 to 6 only, so a floor on button 7 could never be reached.
      problems.require(button >= 1 && button <= kButtons, join(area, ": there is no button ", button));
      problems.require(Location{floor.TagScene_ID, floor.TagOutDian_ID}.exists(),
                       join(area, ": the area or the arrival of ", floor.caption, " is missing"));
    }
  }
});

void fill(Object& panel) {
  using Lift = UI_Scene_Lift;
  const Cabin& cabin = presentCabin();
  // Below the needed stage every floor is treated as not served: with fromBaseStage 3, a
  // Task_value of 2 leaves all buttons dead and 3 wakes them.
  const bool powered = Map_BartMilitaryBase::Task_value >= cabin.fromBaseStage;
  for (int number = 1; number <= kButtons; ++number) {
    const Floor* floor = powered ? cabin.floor(number) : nullptr;
    const bool chosen = number == Lift::Lift_FNum;
    ui::Button& button = ui::button(panel, join("Floor", number));
    // During a ride only the chosen floor keeps the white prefix.
    button.text =
        floor ? (chosen || !Lift::Running ? UI_All::Color_White : "") + floor->caption : UI_All::Color_Grey + "--";
    button.usable = floor && !chosen && !Lift::Running;
    ui::show(button.object(), "icon_on", chosen);
  }
  ui::button(panel, "Exit").usable = !Lift::Running;

  const Floor* shown = powered ? cabin.floor(Lift::Lift_FNum) : nullptr;
  ui::write(panel, "Display", shown ? shown->caption : "--");
  ui::show(panel, "Moving", Lift::Running);
}

const JoinPopup popup({.id = UI_All::Lift, .fill = fill});

// A cabin that stands at a floor which it does not serve opens on its first one.
void stepOut() {
  const Cabin& cabin = presentCabin();
  // This comes before the test for floors, so that a cabin without any is still marked as left.
  UI_All::Scene_Device_Lift_on = false;
  if (cabin.floors.empty()) return;
  const Floor* here = cabin.floor(UI_Scene_Lift::Lift_FNum);
  // The map is ordered by button, so the first floor is the one with the lowest number: a cabin
  // serving 2 and 5 but standing at 4 opens at 2.
  const Floor& floor = here ? *here : cabin.floors.begin()->second;
  Game_ToScene::ToScene(floor.TagScene_ID, floor.TagOutDian_ID, kByLand, kArea);
}

}  // namespace

void UI_Scene_Lift::Set_F_Num(int Num) {
  Lift_FNum = Lift_FNum_before = clamp(Num, 1, kMostCount);
  // The number is saved as given; started() clamps it when reading it back.
  plain().setInt(kFloorKey, Num);
}

bool UI_Scene_Lift::isCabin(const std::string& area) { return cabins().contains(area); }

void UI_Scene_Lift::started() {
  // Only the kRide component restores the saved floor, as the buttons share the same statics.
  // Without a saved value it is 1.
  if (Num == kRide) Lift_FNum = Lift_FNum_before = clamp(plain().getInt(kFloorKey, 1), 1, kMostCount);
}

void UI_Scene_Lift::step() {
  if (Num != kRide) return;
  // Cleared while the cabin stands, so every ride begins its wait from zero.
  if (!Running) Running_timer = 0;
  // The tests stop at the first that fails, so hasPassed() is not called while the panel is
  // closed, and the ride cannot end then.
  if (!Running || !UI_All::Scene_Device_Lift_on || !hasPassed(Running_timer, 3)) return;
  Running = false;
  // Until now this held the floor that the cabin left, while Lift_FNum already named the goal.
  Lift_FNum_before = Lift_FNum;
  sound::play("lift_bell");
}

void UI_Scene_Lift::pressed() {
  // A press during a ride is dropped, so neither the goal nor the exit can change under way.
  if (Running || Num == kRide) return;
  if (Num == kExit) return stepOut();
  Lift_FNum = Num;
  Running = true;
}
