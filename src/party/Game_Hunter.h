#pragma once

#include <string>
#include <variant>
#include <vector>

#include "engine/engine.h"

// One of the twenty things that a hunter can learn.
struct HunterSkill {
  std::string key;                   // its picture; its level is stored under this and "_Lv"
  std::variant<int*, float*> value;  // where the game reads its effect: the level times the factor
  std::string Name;
  int LvMax, SpNeed;  // every level costs so many points
  float factor;
  std::string text;

  int level() const;
  std::string Tip() const;  // what it does at its present level
};

// The hunter's record: it turns his stored level, kills, conscience and skill levels into a rank, a title and the
// skills' effects. Skill points that do not add up are all given back.
class Game_Hunter : public Component {
 public:
  static inline bool ReTurn = false;   // request: recompute
  static inline bool ReSkill = false;  // request: unlearn every skill

  static inline int Hunter_lv = 1;
  static inline int Hunter_exp = 0;
  static inline int Hunter_expNext = 0;
  static inline float Hunter_kill = 0;          // his kills, against his deaths and levels
  static inline int Hunter_GaE = 0;             // good-evil value; negative is evil
  static inline std::string Hunter_name;        // title
  static inline std::string Hunter_power_name;  // rank by kill ratio

  static inline int Skill_TankCrit = 0;             // added to the critical chance, per cent
  static inline float Skill_TankCritValue = 0;      // added to the critical damage factor
  static inline float Skill_TankSuperCrit = 0;      // added to the super-critical rate
  static inline float Skill_TankMoveSpeed = 0;      // added to the engine's speed
  static inline int Skill_TankRotSpeed = 0;         // added to the turret's speed
  static inline float Skill_TankZhupaoCD = 0;       // share taken off the main gun's cooldown
  static inline float Skill_TankFupaoSpeedUp = 0;   // share taken off the secondary gun's cooldown
  static inline float Skill_TankSeCD = 0;           // share taken off the special equipment's cooldown
  static inline float Skill_TankSpecialCD = 0;      // share taken off the cooldown of special shells and devices
  static inline int Skill_HumanCrit = 0;            // added to the critical chance on foot
  static inline float Skill_HumanCritValue = 0;     // added to the critical damage factor on foot
  static inline int Skill_HumanAtkValue = 0;        // added to the attack on foot
  static inline int Skill_HumanMpValue = 0;         // added to the stamina cap
  static inline int Skill_HumanMissValue = 0;       // added to the dodge chance
  static inline float Skill_AssistPriceDown = 0;    // share taken off shop prices
  static inline int Skill_AssistItemsGetNum = 0;    // extra loot
  static inline float Skill_AssistSee = 0;          // share added to the view distance
  static inline int Skill_AssistArmoredReply = 0;   // armour points regained a second out of combat
  static inline float Skill_AssistDebuffValue = 0;  // share added to the length of inflicted debuffs
  static inline float Skill_AssistUseItemsCD = 0;   // share taken off item cooldowns

  // Changes the good-evil value, shows the change over the player and stores it.
  static void HunterGaE(int Value);
  static const std::vector<HunterSkill>& skills();

  void started() override;
  void lateFrame() override;

 private:
  static void readRecord();
  static void readSkills();
};
