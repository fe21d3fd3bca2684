#pragma once

#include <string>

#include "engine/engine.h"

// The hunter on foot. He cannot leave the tank yet: these are the values of a hunter who never has.
class Player_1 : public Component {
 public:
  static inline bool ReTurn = false;  // request: work out the stats again
  static inline int Hunter_Lv = 1;    // 1 to 10
  static inline int Hunter_exp = 0, Hunter_expNext = 1500;
  static inline int Hunter_KillNum = 0;
  static inline int Hunter_GaE = 0;  // good and evil, -100 to 100
  static inline int Human_Atk = 150, Human_Def = 450, Human_Crit = 0;
  static inline float Human_MoveSpeed = 1.5f;
  static inline bool IsInstantaneousReaction_on = false;

  // What his buttons ask for.
  static inline bool Firing = false;  // busy with an action
  static inline bool Hit_on = false;  // the attack button is held
  static inline float Hit_on_cd = 0;
  static inline bool IsRun = false;
  static inline bool Skill_Hitting = false;

  // His chosen weapons.
  static inline int Human_Weapon_Num = 1, Human_SecondaryWeapon_Num = 1;
  static inline std::string An_state = "Pao";  // the family of animations that goes with the weapon
  static inline bool Skill_IsLoop = false, Skill_IsEnergyStorage = false;
  static inline float Skill_AtkRate = 0, Skill_HitCD = 0, SW_AtkRate = 0;
  static inline int Skill_Mp = 0, SecondaryWeapon_Mp = 0;

  static void Save_Exp(int /*Value*/) {}  // only kills on foot count

  void started() override;  // parks him, switched off
};
