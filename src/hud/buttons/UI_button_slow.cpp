#include "hud/buttons/UI_button_slow.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/VehicleView.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Replace.h"

COMPONENT(UI_button_slow);

namespace {

const char* normalMessage() { return Game::User_Num == kShip ? "船舰行驶速度正常" : "战车行驶速度正常"; }

// In armour points. The own tank weighs its parts too; the others only count their armour.
int overload(const Vehicle& vehicle) {
  return Game::User_Num == kOwnTank ? -vehicle.T_Di : vehicle.stats().Sp - vehicle.stats().Sp_max;
}

}  // namespace

void UI_button_slow::fields(Fields& f) {
  f("Num", Num);
  f("Panel_3Jqv_Tip_Slow", Panel_3Jqv_Tip_Slow);
  f("Label_tip", Label_tip);
  f("Button_sniper", Button_sniper);
}

Key UI_button_slow::key() const { return Num == kClose ? Key() : UI_2Jqv_SetKeyCode::Tank_Slow; }

bool UI_button_slow::hearsKey() const { return !Game::ActionStop && isSlidIn(); }

void UI_button_slow::enabled() {
  timer = 1;
  if (Num != kNotice) Check_on = false;  // what the popup saw when it was last open is over
}

void UI_button_slow::lateFrame() {
  Vehicle* vehicle = drivenVehicle();
  if (!vehicle) return slide(false);
  if (std::exchange(ReTurn, false)) timer = 1;
  if (hasPassed(timer, 1)) check(*vehicle);
}

void UI_button_slow::check(Vehicle& vehicle) {
  const bool ownTank = Game::User_Num == kOwnTank;
  const bool broken = vehicle.Naijiu_Power < 1;
  const bool heavy = overload(vehicle) > 0;
  if (broken) {
    showSlowed("引擎损坏，请尽快回城镇维修", false);
  } else if (heavy && ownTank && vehicle.stats().Sp_max < 1) {
    showSlowed("超过最大载重，请更换装备配置", false);
  } else if (heavy) {
    showSlowed("超过最大载重，可尝试拆卸装甲片", true);
    Check_on = true;
  }

  if (Check_on && ownTank) Player::ReTurn = Player_Replace::ReTurn = true;  // have it weighed again
  if (broken || heavy) return;
  if (std::exchange(Check_on, false)) {
    ReTurn = true;
    Game::note(normalMessage());
  }
  showNormal();
}

void UI_button_slow::showSlowed(const char* reason, bool canShed) {
  Label_tip->text = reason;
  allowSniping(false);
  if (std::exchange(Game::Player_Sniper, false)) Game::Game_AllReTurn();
  slide(true);
  if (Num != kShed) return;
  button().usable = canShed;
  button().text = canShed ? "拆卸装甲片" : "无法操作";
}

void UI_button_slow::showNormal() {
  Label_tip->text = normalMessage();
  allowSniping(true);
  slide(false);
  if (on) showPopup(false);
}

void UI_button_slow::allowSniping(bool allowed) {
  if (!Button_sniper) return;
  Button_sniper->usable = allowed;
  Button_sniper->object().get<ui::Tween>().play(allowed);
}

void UI_button_slow::showPopup(bool shown) {
  on = shown;
  Panel_3Jqv_Tip_Slow->activate(shown);
  UI_fire::KeyCode_ReTurn_on = true;
}

void UI_button_slow::pressed() {
  if (const Vehicle* vehicle = drivenVehicle(); vehicle && Num == kShed) {
    int& armour = vehicle->stats().Sp;
    armour = clamp(armour - overload(*vehicle), 0, armour);
    UI_All::Tip(normalMessage());
  }
  showPopup(Num == kNotice);
  timer = 1;
  ReTurn = true;
  Game::Game_AllReTurn();
}
