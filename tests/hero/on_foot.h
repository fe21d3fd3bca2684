#pragma once
// The hunter on foot in empty test country.
#include "combat/hit/RoleAttributes.h"
#include "core/yard.h"
#include "hero/Player_1.h"

inline Player_1& hunter() { return *Player_1::own(); }

// He stands at the origin and looks up; his tank is parked well behind him.
inline void startOnFoot() {
  startInYard();
  Game::Player_obj->pose({0, -30}, 0);
  Game::Tab_OffOn = true;
  runFrames(5);
  ASSERT_EQ(Game::User_Num, kHunter);
  hunter().object().pose({}, 0);
  runSeconds(0.5f);
}

// With these weapons in hand, and rested.
inline void arm(int weapon, int secondary = Player_1::kHook) {
  Player_1::Human_Weapon_Num = weapon;
  Player_1::Human_SecondaryWeapon_Num = secondary;
  hunter().stats().Mp = hunter().Human_MpMax;
  Game::Game_AllReTurn();
  runFrames(3);
}
