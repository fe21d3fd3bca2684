/*
 * Makes a lift cabin show the state held in UI_Scene_Lift. It announces the lift to the interface
 * when it starts, matches darkness, lights and sound to the ride in each frame, and withdraws the
 * announcement when the cabin goes.
 */
#include "areas/objects/Map_NewGrey_Lift.h"

#include "areas/objects/Fittings.h"
#include "core/Game.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "menus/popups/UI_Scene_Lift.h"

COMPONENT(Map_NewGrey_Lift);

namespace {

constexpr const char* kStanding = "NewGrey_lift_lightbian_off";
constexpr const char* kGoingUp = "NewGrey_lift_lightbian_on";
constexpr const char* kGoingDown = "NewGrey_lift_lightbian_on1";

}  // namespace

void Map_NewGrey_Lift::fields(Fields& f) {
  f("LimitOfVision_obj", LimitOfVision_obj);
  f("lightbian1", lightbian1);
  f("lightbian2", lightbian2);
}

void Map_NewGrey_Lift::validate(Problems& problems) {
  requireStates(problems, "lightbian1", lightbian1, {kStanding, kGoingUp, kGoingDown});
  requireStates(problems, "lightbian2", lightbian2, {kStanding, kGoingUp, kGoingDown});
  problems.require(object().find<Sound>(), "needs the sound of the ride");
  problems.require(UI_Scene_Lift::isCabin(object().name), "has no floors in data/tables/lifts/");
}

void Map_NewGrey_Lift::started() {
  UI_All::Scene_Device_Lift_on = true;
  Game::Running_OnClick = false;
}

void Map_NewGrey_Lift::lateFrame() {
  showIfSet(LimitOfVision_obj, !CanUser);
  const bool running = UI_Scene_Lift::Running;
  const float floors = float(UI_Scene_Lift::Lift_FNum - UI_Scene_Lift::Lift_FNum_before);
  for (const Ref<Animator>& strip : {lightbian1, lightbian2}) {
    strip->play(!running ? kStanding : floors > 0 ? kGoingUp : kGoingDown);
    // Squaring drops the sign, so 4 floors up or down both give 16 * 0.05 + 0.5 = 1.3, and 1 floor
    // gives 0.55.
    if (running) strip->speed = floors * floors * 0.05f + 0.5f;
  }
  // The sound is not started here, only muted and unmuted, so it must already be playing.
  object().get<Sound>().mute = !running;
}

// However the cabin was left.
void Map_NewGrey_Lift::destroyed() {
  // Both are static and would otherwise outlive the cabin.
  UI_All::Scene_Device_Lift_on = UI_Scene_Lift::Running = false;
  UI_All::ReTurn = true;
}
