#pragma once

#include "core/Game.h"

// Where the player aims: along the turret of the tank that he drives, or else straight ahead.
inline Vec2 Player_paotai_up() {
  const Ref<Object>& turret =
      Game::User_Num == kRentedTank ? Game::Player_RentTank_paotai_obj : Game::Player_tank_paotai_obj_Tag;
  if (Game::inTank() && turret) return turret->up();
  return Game::Player_obj ? Game::Player_obj->up() : Vec2{0, 1};
}
