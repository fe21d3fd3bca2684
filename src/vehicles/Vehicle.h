#pragma once

#include <algorithm>
#include <array>
#include <string>

#include "combat/aim/Find_TagObj.h"
#include "engine/engine.h"

class Parking;
class RoleAttributes;

// One value for each of the three turret slots.
template <class T>
using PerSlot = std::array<T, 3>;

// What the own tank, the rented tanks and the ships have in common: six parts, three weapon slots, a hull that is
// steered and a gearbox. The screens and the action buttons read any of them through this class.
// Weights are hundredths of a ton, durabilities (Naijiu) run from 0 to 100, speeds are units or degrees a second.
class Vehicle : public Component {
 public:
  static constexpr int kSlots = 3;

  std::string Name;  // given by the player; empty for none

  // The mounted parts.
  PerSlot<std::string> Id_Weapon, Name_Weapon;  // an empty id is an empty slot
  std::string Id_Cpu, Id_Power, Id_Chassis;
  std::string Name_Cpu, Name_Power, Name_Chassis;
  PerSlot<int> Lv_Weapon{}, Def_Weapon{}, Weight_Weapon{};
  int Lv_Cpu = 0, Lv_Power = 0, Lv_Chassis = 0;  // reform levels
  int Def_Cpu = 0, Def_Power = 0, Def_Chassis = 0;
  int Weight_Cpu = 0, Weight_Power = 0, Weight_Chassis = 0;
  PerSlot<int> Naijiu_Weapon{100, 100, 100};
  int Naijiu_Cpu = 100, Naijiu_Power = 100;
  PerSlot<int> RepairkitLv_Weapon{};  // the repair kit a part needs
  int RepairkitLv_Cpu = 100, RepairkitLv_Power = 100;
  PerSlot<int> Repair_Weapon{};  // repair prices
  int Repair_Cpu = 0, Repair_Power = 0;
  PerSlot<std::string> Chassis_WeaponType_Tip{"-", "-", "-"};  // what each slot takes
  std::string Chassis_WeaponType;                              // the three labels, joined
  std::string Chassis_TankType;                                // the size class

  // The weapon slots.
  PerSlot<float> Supply_Weapon{};     // price of one shell
  PerSlot<int> SupplyValue_Weapon{};  // shells in one purchase
  PerSlot<int> Bullet_Weapon{};
  PerSlot<int> BulletMax_Weapon{};  // 0: needs no shells
  PerSlot<int> Fire_Weapon_Range{};
  PerSlot<float> Fire_Weapon_cd{};
  PerSlot<int> Fire_Weapon_atkValue{};  // attack of the model at its level
  PerSlot<int> Fire_Weapon_atkUse{};    // with the bonuses of the other parts
  PerSlot<int> Fire_Weapon_atk{};       // and with the buffs of the moment
  PerSlot<bool> NeedTag{};              // fires only at a target
  PerSlot<int> CanToLand{}, CanToInWater{};
  PerSlot<int> CanToSky{};          // 1: hits fliers, 2: at half attack
  PerSlot<bool> Fire_Weapon_on{};   // the button asks for fire
  PerSlot<bool> Fire_Weapon_can{};  // the weapon would take that request
  int Lock_paotai_rot = 0;          // 1: a weapon pins the turret to the hull

  // What the parts add up to.
  int HpMax_ChassisValue = 0, HpMax_Chassis = 0;  // health of the chassis: the model's, and at its levels
  int Hp_max = 0;
  int Max_Power = 0;  // what the engine can carry
  int Sp_max = 0;     // what the parts leave of that for armour
  int T_Nw = 0;       // load: parts and armour
  int T_Di = 0;       // load left; negative when overloaded
  int Def = 0;
  int Crit = 0;                                   // percent
  float Move_SpeedValue = 0, Rot_SpeedValue = 0;  // of hull and turret, before anything slows or hastens them

  // Driving.
  float Move_Speed = 0;                             // forward, now
  float MoveRot_Speed = 0;                          // turning of the hull
  float Rot_Speed = 0;                              // turning of the turret
  float MoveSpeed_rate = 1, RotSpeed_rate = 1;      // buffs and debuffs
  float Move_Speed_InHit = 1, Rot_Speed_InHit = 1;  // recoil
  float Rot_z = 0;                                  // the heading the driver wants
  float KeyCode_Rot_z = 0;                          // the heading the keys ask for
  Vec2 GetAxis_Pos;
  float MoveRot_SpeedUp = 1;      // grows while the hull circles a tapped spot, so that it gets there
  Vec2 MovePos_Now;               // that spot
  float turnedForSpot = 0;        // degrees since it was tapped
  bool Running_Joystick = false;  // stick or keys drive it forward
  bool Running_Back = false;      // or backward, which is heard but counts for nothing in the speed model
  float Running_Off_Key_timer = 0;
  bool Move_Disable = false;  // steering is ignored; wears off after a second
  float Move_Disable_timer = 0;
  float MoveSpeed_Before = 0;    // the speed a gear change would have to brake from
  float MoveSpeed_SlowDown = 0;  // what is left of it while braking
  bool Skill_R_tip = false;      // the gear last seen; true is reverse
  bool RunToEnd = false;         // it was driving in the last frame

  // The engine's features at work.
  float Change_MoveSpeed = 1;  // the gearbox's factor
  float SpOverload = 1;        // factor for carrying too much armour
  bool MoveSpeed_min_tip = false;
  bool MoveSpeed_StartAccelerationing = false;
  float MoveSpeed_StartAcceleration_timer = 0, MoveSpeed_StartAcceleration_value = 1;

  // Fighting.
  int AtkUp = 0;
  float AtkRateUp = 0;
  std::string HitTag;  // the side its shots look for
  Ref<Object> Tag_obj;
  Vec2 Tag_V3;
  float toTag_V3 = Find_TagObj::Nowhere;         // distance of the target as the finder reports it
  float Sniper_Distance = Find_TagObj::Nowhere;  // and as measured from the hull
  float See_Num = 0;                             // view distance
  bool BeHit_InOut = false;                      // hit within the last ten seconds
  float BeHit_InOut_timer = 0;
  int Damage_BeforeHp = 0, Damage_BeforeSp = 0;  // at the last hit
  float Hitting_timer = 0;
  float SpHpUp_timer = 0;
  bool Dead = false;

  bool InTown_on = false;
  float ReTurnCD = 0, timer_max = 0;  // timer and period of the slow refresh

  RoleAttributes& stats() const;
  bool isDriven() const;   // it is the body the player controls
  bool isDriving() const;  // and a tap, the stick or the keys move it
  int partsWeight() const;
  static int chassisHealth(int ofModel, int reformLevel, int useLevel);

  // Takes Value from the durability of "Weapon_0" to "Weapon_2", "Cpu" or "Power"; the empty text picks by chance.
  void DamageOn(int Value, const std::string& TagID);
  // The tip, the jolt and the bang of something on board that has broken.
  void showBreakage(const std::string& name, Vec2 place, int tipLevel) const;
  // Ends the camouflage.
  void IsAlpha_Out();
  // Pushes it back against this direction; a heavy vehicle gives way less.
  void recoil(Vec2 barrel, float strength);
  // Takes over buffs and debuffs from the stats and answers a fresh hit.
  void GetRoleAttributes();
  // Sets the lights and the engine's sound.
  virtual void ReTurnView() {}
  // Stops what it is doing.
  virtual void ColseOther() {}

  void fields(Fields& f) override;
  void frame() final { driveByStick(); }
  void step() final;
  void contactStay(const Contact& contact) final;

 protected:
  static constexpr float kStandingDrag = 100'000, kRollingDrag = 1, kBrakingDrag = 4;

  // In what the kinds of vehicle differ. These are a tank's.
  struct Traits {
    bool trained = true;                   // the hunter's tank skills and his instant reaction count
    bool alive = false;                    // a mount: no machinery that could break, no gears to grind
    int firstFragileSlot = 0;              // chance hits spare the weapons before it
    int wearArmoured = 20, wearBare = 10;  // one hit in so many damages a part
    float tapTurning = 1;                  // share of its turning with which it makes for a tapped spot
    bool slowingHampersPointing = true;    // what slows it also slows its turning by tap and stick
    bool halfAttackUpward = true;          // for guns that are not made for the sky
    bool turretsHoldInFight = false;       // without a target they keep their heading until the fight is over
  } traits;

  // A live value and the key it was loaded from. It is written back only there, and only when it has changed.
  class Saved {
   public:
    int load(Store& from, std::string key, int absent);
    void save(int value);

   private:
    Store* store_ = nullptr;  // none: there is nothing to write to
    std::string key_;
    int value_ = 0;
    bool stored_ = false;
  };

  Saved savedHp, savedSp, savedCpu, savedPower;
  PerSlot<Saved> savedShells, savedDurability;

  Ref<Object> Effect_dead;                   // template
  Ref<Object> Effect_dead_fire;              // the burning wreck
  Ref<Object> Tip_map_player, Tip_map_tank;  // on the map: driven, and parked

  // Parts and body (Vehicle.cpp).
  void readWeaponModel(int slot);
  void readCpuModel();
  void readEngineModel(int useLevel);
  void readChassisModel(int useLevel);
  void labelMounts(const std::string& mounts);
  int partsDefence() const;
  void clampParts();
  void regenerate(int healthPerSecond, int armourPerSecond);
  void showOnHud() const;
  void holdStill();
  void saveParts();  // shells and durabilities
  void weighLoad();
  // Turns it into scenery.
  void freezeParked();
  // Puts it where it was left. False: that lies in another area, and it has been taken away.
  bool standAt(const Parking& spot);
  void blowUp();
  virtual Vec2 weaponPlace(int slot) const;

  // Upkeep (Vehicle_Upkeep.cpp).
  void refreshViewWhenDue();
  // What every frame does for it, parked or driven. True: the player is at the wheel of it, whole, and time runs.
  bool upkeep();
  void setTankView(int mass, float furtherSight, float superCritRate = 0, int superCritPoints = 0);
  void refreshAttacks();
  void hushIdleEngine();
  virtual bool isRecoiling() const = 0;
  virtual void endRecoil() = 0;
  virtual void mend();                                // in every step out of combat
  virtual bool isMoored() const { return false; }     // it neither moves nor fights
  virtual bool usesFitting() const { return false; }  // its special shell or its device is asked for
  virtual void setView() {}                           // sight, mass and critical hits, while it is driven
  virtual void showEngine(bool) {}
  virtual void restTurrets() {}

  // The engine's features (Vehicle_Engine.cpp).
  bool engineWorks() const { return Naijiu_Power > 0; }
  bool isLabouring() const;
  bool rollsFreely() const;
  void shiftGearbox(float atStart, float atFullRun);
  void weighArmour(bool madeForOverload);
  void runAuxiliaryEngine(float lowestRate);
  void burstFromStandstill(bool fitted);

  // Driving (Vehicle_Driving.cpp).
  bool isTargetInView() const { return std::min(toTag_V3, Sniper_Distance) <= See_Num; }
  bool aimsAtTarget() const;
  float turretStep(bool aims) const;  // degrees, toward the target or back to rest
  virtual void workFittings() = 0;    // in every step at the wheel, before it moves
  virtual void aimTurrets() = 0;      // and after
  bool isUnderWay() const { return isDriving() || Running_Back; }
  void letGoOfControls() { Running_Joystick = Running_Back = false; }
  // Applies the gear to Move_Speed: after a change it first brakes, by so many units a second each second.
  void changeGear(float braking, float reverseFactor);

 private:
  void wear(int& durability, int by, const std::string& name, Vec2 place, bool announce);
  void answerHit();
  void upkeepAtTheWheel();
  void releaseBody();
  void followTown();
  void recoverFromRecoil();
  void trackTarget();
  void driveToTappedSpot();
  void steerForTappedSpot();
  void driveByKeys();
  void driveByStick();
  void endFinishedTapDrive();
  void driveOutOfGate();
  bool canMove() const;
  bool takesOrders() const;
  float turnStep() const;
  float pointingStep() const;
  void turnHull(float most);
  void advance(float distance);
  void driveToward(float wanted, float turn, float throttle);
  void lurch();
};
