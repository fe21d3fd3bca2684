#pragma once

#include <map>
#include <string>
#include <vector>

#include "hero/Walker.h"

class Hit_Obj;
class HunterFigure;

// The hunter on foot. There is one of him, made at the start of the world; while the player drives he waits at the
// null place and recovers. His buttons raise the requests below and pay for them, his next step carries them out.
class Player_1 : public Walker {
 public:
  static constexpr int kTopLevel = 10, kPointsPerLevel = 3;
  static constexpr float kShotInterval = 0.15f;  // of his sidearm
  // clang-format off
  enum Weapon { kRocketLauncher = 1, kShotgun, kTankMissile, kFalcon, kLaser, kHammer, kSabre, kSword, kMachineGun,
                kGloves, kRevolver, kBow, kWeapons = kBow };
  // clang-format on
  enum SecondaryWeapon { kHook = 1, kThruster, kFireGrenade, kMagneticGrenade, kSecondaryWeapons = kMagneticGrenade };

  static inline bool ReTurn = false;  // request: work out the stats again
  static inline int Hunter_Lv = 1;
  static inline int Hunter_exp = 0, Hunter_expNext = 0;
  static inline int Hunter_KillNum = 0;
  static inline int Hunter_GaE = 0;  // good and evil, -100 to 100
  static inline int Human_Atk = 0, Human_Def = 0, Human_Crit = 0;
  static inline float Human_MoveSpeed = 0;
  static inline bool IsInstantaneousReaction_on = false;                             // the power buff runs
  static inline bool Hit_can = true, Weapon_can = true, SecondaryWeapon_can = true;  // a fight's rules may forbid them

  // What his title adds.
  static inline int Title_Atk = 0, Title_Def = 0, Title_Crit = 0;
  static inline int Title_HpMax = 0, Title_HpUp = 0, Title_MpMax = 0, Title_MpUp = 0;
  static inline float Title_Speed = 0, Title_SkillCD = 0;

  // What his buttons ask for.
  static inline bool Firing = false;  // busy with an action, for 0.3 s
  static inline bool Hit_on = false;  // the attack button is held
  static inline float Hit_on_cd = 0;  // s since the sidearm's last shot
  static inline bool IsRun = false;   // the attack button is held in a safe zone
  static inline bool Flying = false;  // dodge
  static inline bool Jumping = false;
  static inline bool Human_SecondaryWeapon_on = false;
  static inline bool Skill_on = false;                  // use the weapon once
  static inline bool Skill_Hitting = false;             // keep it firing
  static inline bool Skill_IsEnergyStorageing = false;  // he gathers strength for it,
  static inline float Skill_IsEnergyStorage_power = 0;  // 0 to 100
  static inline float Skill_IsLoop_SpeedUp_value = 0;   // the machine gun's spin, 0 to 5
  static inline float Weapon_HitNum_timer = 0;          // s since a combo began

  // His chosen weapons.
  static inline int Human_Weapon_Num = 1, Human_SecondaryWeapon_Num = 1;
  static inline std::string An_state = "Pao";  // the family of animations that goes with the weapon
  static inline bool Skill_IsLoop = false, Skill_IsLoop_SpeedUp = false, Skill_IsEnergyStorage = false;
  static inline bool Skill_IsAutoRot = true;  // the skill turns him to his target
  static inline bool Weapon_CanToSky = false;
  static inline float Skill_AtkRate = 0, Skill_HitCD = 0, SW_AtkRate = 0;
  static inline int Skill_Mp = 0, SecondaryWeapon_Mp = 0;

  static Player_1* own();
  // Under the cover of a change of area the place flags are those of open country, whatever he leaves or enters.
  static bool isBetweenAreas();
  static int experienceToLeave(int level) { return level * level * level * level * 150 + 1350; }
  static int skillPoints();  // unspent
  // Adds experience. He rises by one level at most; the refresh that follows gives him the next.
  static void Save_Exp(int Value);

  int Human_HpMax = 0, Human_MpMax = 100;
  float AssistDebuff = 1;                 // factor on the length of every debuff he inflicts
  float InstantaneousReaction_speed = 1;  // his own time factor
  bool Dead = false;

  void climbOutOf(const Object& vehicle);
  void Skill_ReTurn();  // ends whatever he is doing
  HunterFigure& figure() const;

  void fields(Fields& f) override;
  void created() override;
  void started() override;
  void step() override;
  void contactStay(const Contact& contact) override;
  void frame() override;
  void lateFrame() override;

 private:
  // Player_1.cpp: his numbers.
  Gait gait() const override;
  bool canAct() const;
  void park();
  void refresh();
  void GetRoleAttributes();
  void showOnHud();
  void upkeep();
  void setSpeeds();
  void lookOut();
  void die();
  void recover();
  void breathe();
  int staminaGain() const;

  // Player_1_Actions.cpp
  void lookUp();
  void fight();
  void dodge();
  void jump();
  void takeOff(float peak, float seconds, float referenceMass);
  void fireSidearm();
  void useGrip();
  void animate();
  void runActionClocks();
  bool isAirborne() const;
  int attackAt(float rate) const;
  Hit_Obj& arm(Object& carrier, int attack, bool toSky = false, int moreCrit = 0) const;

  // Player_1_Skills.cpp
  Object& blow(int variant) const;
  Object& hitPoint() const;
  void shoot(Object& shot, int attack, bool toSky, int strength, float speed, int moreCrit = 0);
  void strike(const Object& armed);
  void useWeapon();
  void release();
  void strikeAtOnce(bool aimed);
  void First_Hit(bool on);
  void launchMissile(int strength, float launchSpeed);
  void slash(bool grows);
  void punch(const Object& armed);
  void looseArrow(Object& arrow);
  void keepFiring();
  void runCharged();
  float chargedStun() const;
  void leapAndSmash(float time);
  void flurry(float time);
  void endCharged();
  void steady();
  void followWeapons();
  void useSecondaryWeapon();

  Ref<Object> Tip_map_player, Tip_map_wolf, Tip_PetSeeOut;
  Ref<Object> Default_Bullet_obj, Hit_hitdian;
  std::map<int, std::vector<Ref<Object>>> Human_Weapon_obj;  // each weapon's shots or blows
  std::map<std::string, Ref<Object>> Skill_HitDian;          // where they appear, by family of animations
  std::map<int, Ref<Object>> Human_SecondaryWeapon_obj;
  Ref<Object> SW_Hit_hitdian;

  float Human_MoveSpeed_value = 0;
  float OutSide_timer = 0;  // toward the next bit of recovery
  float breathTimer = 0.5f;
  int storedHp = -1, storedMp = -1;  // as the save has them
  float IsSkill_SpeedUp = 1;

  bool Human_Hit_ToSky = false, Human_Weapon_ToSky = false;
  float Firing_timer = 0;
  bool Fly_can = true;  // one dodge is allowed in the air
  bool Jump_on = false;
  float Jump_timer = 0;
  bool FirstHit = false;  // he has run long enough for a lunge
  float FirstHit_timer = 0;

  int Human_Weapon_Num_Now = 0, Human_SecondaryWeapon_Num_Now = 0;  // as he last saw them
  int Weapon_Atk = 0;                                               // of the skill under way
  int Weapon_HitNum = 0;                                            // strikes of the combo so far
  bool Skill_Hitting_an = false;                                    // a weapon that keeps firing has begun
  bool Skill_IsWait = false;                                        // a charged attack is under way
  enum class Charged { Begins, Airborne } Skill_IsWait_state = Charged::Begins;
  float Skill_IsWait_timer = 0;
  float Skill_IsEnergyStorage_power_now = 0;  // the power that last steadied him
  int Human_Weapon_obj_8_HitNum = 0;          // slashes left of the sword's flurry
  float Human_Weapon_obj_9_cd = 0;            // toward the machine gun's next shot
  Ref<Object> Human_Weapon_obj_5_Tag;         // the laser's beams
};
