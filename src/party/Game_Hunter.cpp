#include "party/Game_Hunter.h"

#include "core/Game.h"
#include "hero/Player_1.h"
#include "hud/UI_fire.h"

COMPONENT(Game_Hunter);

void Game_Hunter::HunterGaE(int Value) {
  Player_1::Hunter_GaE += Value;
  if (Value > 0) UI_fire::Tip(UI_fire::Color_White, join("善恶值 +", Value), Game::Player_Pos, 1);
  if (Value < 0) UI_fire::Tip(UI_fire::Color_Red, join("善恶值 -", -Value), Game::Player_Pos, 1);
  secure().setInt("Hunter_GaE", Player_1::Hunter_GaE);
}
