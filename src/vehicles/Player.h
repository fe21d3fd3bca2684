#pragma once

#include "vehicles/Vehicle.h"

class Player_Replace;

// The party's own tank: put together from the six parts that are equipped, driven by tap, stick or keys, and parked
// where the hunter leaves it.
class Player : public Vehicle {
 public:
  static inline bool ReTurn = false;  // asks for a rebuild in the next frame
  // The bonuses of the mounted control system, engine and chassis have been published.
  static inline bool CpuValueGet = false, PowerValueGet = false, ChassisValueGet = false;
  static inline int Tank_Color_ID = 0;      // the paint
  static inline bool Hitting = false;       // a weapon has just fired: the tank is in recoil
  static inline bool Hit_Waitting = false;  // a weapon is charging, which holds the tank like recoil
  static inline int TankMass = 100;
  static inline bool Tow_on = false;  // something hangs on the tow rope

  // Features of the control system.
  static inline bool IsIntercept_on = false, IsReactionTime_on = false, PerfectDrift_on = false;

  // Features of the engine.
  static inline bool Auto_MoveSpeed_on = false;  // cruise: it gathers speed while it keeps its heading
  static inline Vec2 Auto_MoveSpeed_up;          // that heading
  static inline bool OverloadOperation_on = false;
  static inline bool MoveSpeed_StartAcceleration_on = false;  // a burst after standing still
  static inline float MoveSpeed_min = 0;                      // auxiliary engine: the lowest speed factor
  static inline float SpeedStart = 1, SpeedMax = 1;           // gearbox: factor at the start and at full run
  static inline bool Power_Strengthen_on = false;             // afterburner
  static inline float Power_Strengthen_SpeedMax = 1;
  static inline int Power_Strengthen_ValueUp = 0;       // its charge; it lights at 100
  static inline bool Power_Strengthen_buff_on = false;  // it burns now

  static inline bool Immune_Debuff_Def = false, Immune_Debuff_Engine = false, Immune_Debuff_Move = false,
                     Immune_Debuff_Auto = false, Immune_Debuff_Corrosion = false, Immune_Debuff_Ice = false,
                     Immune_Debuff_Emp = false;

  // Bonuses: the terms that the parts publish, and the sum that ReTurnView makes of them.
  static inline int Atk_cpu = 0, Atk_chassis = 0, AtkUp_all = 0;
  static inline float AtkRate_cpu = 0, AtkRate_chassis = 0, AtkRateUp_all = 0;
  static inline int AtkZhupao_cpu = 0, AtkZhupao_chassis = 0, AtkUpZhupao_all = 0;
  static inline float AtkRateZhupao_cpu = 0, AtkRateZhupao_chassis = 0, AtkRateUpZhupao_all = 0;
  static inline int AtkFupao_cpu = 0, AtkFupao_chassis = 0, AtkUpFupao_all = 0;
  static inline float AtkRateFupao_cpu = 0, AtkRateFupao_chassis = 0, AtkRateUpFupao_all = 0;
  static inline int AtkSe_cpu = 0, AtkSe_chassis = 0, AtkUpSe_all = 0;
  static inline float AtkRateSe_cpu = 0, AtkRateSe_chassis = 0, AtkRateUpSe_all = 0;
  static inline int Crit_cpu = 0, Crit_chassis = 0, CritUp_all = 0;
  static inline float CritValue_cpu = 0, CritValue_chassis = 0, CritValueUp_all = 0;
  static inline int SuperCrit_cpu = 0, SuperCrit_chassis = 0, SuperCritUp_all = 0;
  static inline float SuperCritRate_cpu = 0, SuperCritRate_chassis = 0, SuperCritRateUp_all = 0;
  static inline float See_cpu = 0, SeeUp_all = 0;
  static inline int DefUp_cpu = 0, DefUp_chassis = 0, DefUp_all = 0;
  static inline float DefRateUp_cpu = 0, DefRateUp_chassis = 0, DefRateUp_all = 0;
  static inline int MoveUp_power = 0, MoveUp_chassis = 0, MoveUp_all = 0;
  static inline float MoveRateUp_power = 0, MoveRateUp_chassis = 0, MoveRateUp_all = 0;
  static inline int DebuffResist_cpu = 0, DebuffResist_power = 0, DebuffResist_chassis = 0, DebuffResist_all = 0;
  static inline int BeHitDown_chassis = 0, BeHitDown_all = 0;

  // The own tank, or none before the world has found it.
  static Player* own();
  // What the bonuses of the mounted parts make of this attack of a weapon model.
  static int withBonuses(const std::string& model, float attack);

  // The storage keys of the mounted parts, and their grades.
  PerSlot<std::string> WeaponList;
  std::string CpuList, PowerList, ChassisList;
  PerSlot<int> Slv_Weapon{1, 1, 1};
  int Slv_Cpu = 1, Slv_Power = 1, Slv_Chassis = 1;
  int UseExp_Lv = 1;  // the driver's experience with this chassis
  // A digit a slot: 0 nothing, 1 main gun, 2 secondary gun, 3 special equipment, 4 armour plate.
  std::string Chassis_CanSetWeaponPos = "000";
  float Def_ChassisUpRate = 0;  // from the armour plates

  // The player's settings of the control system; 1 is on.
  int CpuSet_ZhupaoLink = 0, CpuSet_FupaoLink = 0, CpuSet_SeLink = 0;
  int CpuSet_PriorityToSky = 0, CpuSet_Intercept = 0, CpuSet_ReactionTime = 0;

  PerSlot<Ref<Object>> Weapon_obj;
  PerSlot<int> Fire_Weapon_SpecialWeapon{};  // 1: the gun takes special shells
  PerSlot<bool> Fire_WeaponBySpecial_on{};   // the shot asked for is a special shell
  PerSlot<float> Fire_Weapon_WaitCd{};       // a wait that the weapon hands to its button
  PerSlot<int> Weapon_LockPaotai{};

  Ref<Object> Paotai_rot;  // the turret
  float Paotai_rot_z = 0;  // the heading it wants
  Ref<Object> Tow_dian_obj;

  // The speed model.
  float Auto_MoveSpeed_value = 0;  // gathered by cruising
  float Power_Strengthen_Value = 1;
  bool PerfectDrift_can = true, PerfectDrift_ing = false;

  // Reads the equipped parts and works out what they add up to.
  void Check();
  // After a change of equipment: takes off what does not fit and builds the weapons anew.
  void GetWeaponSet();
  // Adds up the bonuses; sets the lights and the engine's sound.
  void ReTurnView() override;
  // Stops driving and firing.
  void ColseOther() override;

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  Ref<Object> Effect_slow;  // smoke of a labouring engine
  Ref<Object> Chongji_obj;  // template: dust of a hard stop
  Ref<Object> Light_red;    // the beacon on its roof
  Ref<Object> Auto_MoveSpeed_effect_obj, Power_Strengthen_effect_obj;

  std::string loadedParts;  // the parts that the saved values belong to

  bool Brake_Sniper = false;
  Vec2 PerfectDrift_up;      // the heading that a turn is measured against
  Vec2 PerfectDrift_BeFore;  // where the run that earns the next drift began
  float PerfectDrift_ing_timer = 0, PerfectDrift_magnitude = 0;

  Player_Replace& look() const;
  Vec2 weaponPlace(int slot) const override;

  // Assembly (Player_Assembly.cpp).
  void readWeapon(int slot);
  void readMounts();
  std::string mountedParts() const;
  void mountWeapon(int slot);
  void loadLiveValues();
  void saveLiveValues();
  void rebuild();
  int attackWithBonuses(int slot) const;
  static void sumBonuses();

  // Upkeep (Player.cpp).
  bool isAssembled() const;
  void park();
  void keepUp();
  bool isRecoiling() const override { return Hitting || Hit_Waitting; }
  void endRecoil() override { Hitting = Hit_Waitting = false; }
  bool usesFitting() const override;
  void setView() override;
  void showEngine(bool running) override;
  void restTurrets() override { Paotai_rot->localAngle(0); }
  void workFittings() override;
  void aimTurrets() override;
  void die();

  // The speed model (Player_Speed.cpp).
  float forwardSpeed(float base) const;
  float hullTurnSpeed(float cruising) const;
  void updateSpeeds();
  void cruise();
  void runAfterburner();
  void drift();
  void beginDrift(float speed);
  void earnDrift();
  void endDrift();
  void showAttached(Ref<Object>& effect, const char* path, bool shown);
};
