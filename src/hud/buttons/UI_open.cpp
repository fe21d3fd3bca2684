#include "hud/buttons/UI_open.h"

#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "events/PlayGame_FrogRace.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"

COMPONENT(UI_open);

static const script::Flags flags{{"OpenGame_FrogRace_on", &UI_open::OpenGame_FrogRace_on}};

// The topmost panel that it can close has the key, and shows it.
Key UI_open::key() const { return CloseKey::topmost() ? Key() : UI_2Jqv_SetKeyCode::UI; }

// Both buttons obey the same key, so only one of them may work at a time. The dead open no menu: it would stop the
// death screen. Nor does whoever is being talked to, for the conversation would cover the menu's buttons.
bool UI_open::isDue() const {
  return thisNum == 1 ? UI_fire::UI_open : !UI_fire::UI_open && !Game::Dead && !UI_NpcSay::NpcSay_on;
}

void UI_open::pressed() {
  if (!isDue()) return;
  if (Game::IsInDream_on) {
    UI_All::OpenOrClose_UI(UI_All::OutDream, true);
  } else if (Game::User_Observer) {
    Game::note("退出观察模式");
    Game::User_Observer = false;
  } else if (thisNum == 1) {
    UI_fire::UI_open = Game::PlayGame_on = Game::InTown = false;
  } else {
    UI_fire::UI_open = true;
    UI_fire::UI_Num = 0;
  }
  Game::Game_AllReTurn();
}

void UI_open::lateFrame() {
  if (std::exchange(OpenGame_FrogRace_on, false)) OpenGame_FrogRace();
  if (thisNum != 0) return;
  const bool wayOut = Game::IsInDream_on || Game::User_Observer;
  const char* active = wayOut ? "button_out_off" : "button_stop_off";
  if (button().pictures.disabled != active)
    button().pictures = {wayOut ? "button_out_on" : "button_stop_on", active, active, active};
}

void UI_open::OpenGame_FrogRace() {
  UI_fire::UI_open = true;
  UI_fire::UI_Num = 2;
  PlayGame_FrogRace::ReStart_on_timer = 10;
  PlayGame_FrogRace::ReStart_on = true;
  PlayGame_FrogRace::Round = 0;
  Game::Player_Sniper = Game::Boss_on = Game::IsFire = UI_fire::tip_on = false;
  UI_fire::tip_timer = 8;
  Game::Game_AllReTurn();
}
