#pragma once
#include "core/Game.h"
#include "party/Game_Pet.h"
#include "support/stage.h"

// The dog, trained and told to attack, for a fight in an empty arena.
inline void callDogToFight() {
  Game_Pet::User_Pet_State_Num = Game_Pet::kAttack;
  Game_Pet::Pet_State = 5;
  Game_Pet::Pet_Speed = 2;
  Game_Pet::Pet_Atk = Game_Pet::Pet_ArmsAtk = Game_Pet::Pet_Value_ActionPower = 100;
  Game_Pet::Apc_ComeBack_V3 = Game::Null_V3;
  spawn("Apc_Pet", {1, 1});
}
