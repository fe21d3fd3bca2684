#pragma once

#include <string>

#include "items/PartCatalogue.h"

// The chassis of the own tank: its bonuses, and the experience it gathers by driving and fighting.
class Player_Chassis : public PartCatalogue {
 public:
  static inline bool ReTurn = true;          // run Set on the next frame
  static inline std::string Use_WeaponList;  // the mounted instance
  static inline std::string Use_ID;          // its model; empty when there is none
  static inline int Use_Skin = 0;
  static inline int UseExp_Lv = 1;       // driving level, 1 to 100
  static inline int UseExp_exp = 0;      // experience towards the next level
  static inline int UseExp_expNext = 0;  // what the next level takes
  static inline float UseExp_timer = 0;  // s driven, as of the last Set

  // Adds experience. One call gains one level at most; further ones follow a frame apart.
  static void Save_Exp(int Value);

  void Set();  // loads the mounted chassis and hands its bonuses to the tank

  void started() override;
  void frame() override;

 private:
  float timer = 0;  // s towards the next second of driving

  static void readExperience();
  static bool isLevelDue();
};
