#pragma once
#include <string>

#include "combat/aim/Sides.h"
#include "combat/hit/MetList.h"
#include "engine/engine.h"

class RoleAttributes;

// What a carrier does to those whom it touches, besides the blow.
struct HitPayload {
  // For friends.
  Ref<Object> Buff_Tag;     // when set, nobody else is buffed
  int Buff_HpUp_value = 0;  // a carrier that heals never hurts
  float Buff_InSmoke_timer = 0;
  float Buff_MoveSpeed_timer = 0;
  float Buff_MoveSpeed_rateUp = 0;
  float Buff_Def_rateUp_timer = 0;
  float Buff_Def_rateUp_value = 0;
  float Buff_AtkUp_timer = 0;
  int Buff_AtkUp_value = 0;
  float Buff_AtkRateUp_timer = 0;
  float Buff_AtkRateUp_value = 0;
  float Buff_AThood_timer = 0;
  int Buff_AThood_value = 0;

  // For foes. A debuff with IsAbs cannot be resisted.
  Ref<Object> DeBuff_Tag;  // when set, nobody else gets debuffs
  float Debuff_Def_timer = 0;
  float Debuff_Def_rateDown = 0;
  bool Debuff_Def_IsAbs = false;
  float Debuff_Engine_timer = 0;
  bool Debuff_Engine_IsAbs = false;
  float Debuff_Move_timer = 0;
  float Debuff_MoveSpeed_rateDown = 0;
  float Debuff_MoveSpeed_MultipleMax = 0;  // repeated hits add up to this
  bool Debuff_Move_IsAbs = false;
  float Debuff_Auto_timer = 0;
  bool Debuff_Auto_IsAbs = false;
  float Debuff_Dizzy_timer = 0;
  bool Debuff_Dizzy_IsAbs = false;
  float Debuff_Sleep_timer = 0;
  bool Debuff_Sleep_IsAbs = false;
  float Debuff_Corrosion_timer = 0;
  int Debuff_Corrosion_value = 0;
  bool Debuff_Corrosion_IsAbs = false;
  float Debuff_Poison_timer = 0;
  int Debuff_Poison_value = 0;
  bool Debuff_Poison_IsAbs = false;
  float Debuff_SuperPoison_timer = 0;
  int Debuff_SuperPoison_value = 0;
  bool Debuff_SuperPoison_IsAbs = false;
  float Debuff_Fire_timer = 0;
  int Debuff_Fire_value = 0;
  bool Debuff_Fire_IsAbs = false;
  float Debuff_Blood_timer = 0;
  int Debuff_Blood_value = 0;
  bool Debuff_Blood_IsAbs = false;
  float Debuff_UnMiss_timer = 0;
  int Debuff_UnMiss_value = 0;
  bool Debuff_UnMiss_IsAbs = false;
  float Debuff_Ice_timer = 0;
  int Debuff_Ice_value = 0;
  bool Debuff_Ice_IsAbs = false;
  float Debuff_Emp_timer = 0;
  bool Debuff_Emp_IsAbs = false;
  float Debuff_Confusion_timer = 0;
  bool Debuff_Confusion_IsAbs = false;
  float Debuff_SuckBlood_value = 0;  // share of the attack that heals the unit below
  Ref<Object> Debuff_SuckBlood_UserObj;
  float Debuff_Deadly_Rate = 0;
  float Debuff_Destroy_Rate = 0;
  int Debuff_Destroy_Value = 0;
  int Debuff_SuperCritResist_value = 0;
  int Debuff_Damage_value = 0;
  float Debuff_velocityDown = 0;      // factor on the target's velocity
  float Debuff_Scene_Move_timer = 0;  // sand and mud: such a carrier never hurts
  float Debuff_Scene_MoveSpeed_rateDown = 0;
  float Drag_SetRate = 1;  // nor does one that changes the drag
  float Drag_SetRate_timer = 0;
};

// The damage carrier on every bullet, blade, blast and beam. It hurts each foe that it touches once, hands out its
// buffs and debuffs, and tells the projectile it rides on when to stop. A shooter arms the template: Input first, then
// the setters, then the rarer fields.
class Hit_Obj : public Component, public HitPayload {
 public:
  // Whose it is, and for whom.
  Ref<Object> User_obj;        // the shooter: never hit, and credited with the damage
  std::string UserName = "-";  // source of its buffs and debuffs; "-" is named after shooter and shot
  std::string Tag_UserType;    // the shooter's Side
  Ref<Object> Tag_Obj;         // when set, nobody else is hurt or buffed
  MetList TagValue;            // already hit
  MetList TagValueBuff;        // already buffed
  bool IsFixed = false;        // an area: it hits everybody again every Fixed_TimerMax seconds
  float Fixed_Timer = 0;
  float Fixed_TimerMax = 0;  // 0 stands for 0.3

  // The blow.
  int Atk_Value = 0;
  int Crit = 0;  // percent
  bool SuperCrit = false;
  int SuperCrit_Value = 0;
  bool Hit_tip = false;          // it has stopped at something; cleared by whoever asks
  Ref<Object> Effect_BeHit_obj;  // template shown where it hurts somebody
  float Zhendong_Value = 0;      // camera shake of a stop; 0: by the attack
  bool Zhendong_HeiOff = false;

  // What it reaches.
  bool Penetrate = false;     // passes walls and friends
  bool ToSky = false;         // hits flying units instead of those on the ground
  bool Start_ToSky = false;   // as it was armed
  bool IsHitByScene = false;  // stops only at walls and big units
  bool IsInWater = false;     // a torpedo: hits submerged units, and goes off out of water
  bool IsAllHit = false;      // hits sky, ground and the hidden alike
  bool IsOnlyFloor = false;   // misses anybody off the ground, indoors too

  // A carrier for the sky always penetrates. A sole target without stats is no sole target; none keeps the last one.
  void Input(Ref<Object> user, const std::string& side, Ref<Object> soleTarget, bool isFixed, int attack, int crit,
             bool superCrit, bool toSky, bool penetrate, int superCritValue);

  void InputBuff_HpUp(int Value);
  void InputBuff_MoveSpeedUp(float Timer, float Value, const std::string& userName);
  void InputBuff_DefUp(float Timer, float Value, const std::string& userName);
  void InputBuff_AtkUp(float Timer, int Value, const std::string& userName);
  void InputBuff_AtkRateUp(float Timer, float Value, const std::string& userName);
  void InputBuff_AThood(float Timer, int Value, const std::string& userName);
  void InputDeBuff_Def(float Timer, float Value, const std::string& userName);
  void InputDeBuff_Engine(float Timer);
  void InputDeBuff_Move(float Timer, float Value, const std::string& userName, float MultipleMax);
  void InputDeBuff_Auto(float Timer);
  void InputDeBuff_Dizzy(float Timer);
  void InputDeBuff_Sleep(float Timer);
  void InputDeBuff_Corrosion(float Timer, int Value, const std::string& userName);
  void InputDeBuff_Poison(float Timer, int Value, const std::string& userName);
  void InputDeBuff_SuperPoison(float Timer, int Value, const std::string& userName);
  void InputDeBuff_Fire(float Timer, int Value, const std::string& userName);
  void InputDeBuff_Blood(float Timer, int Value, const std::string& userName);
  void InputDeBuff_UnMiss(float Timer, int Value, const std::string& userName);
  void InputDeBuff_Ice(float Timer, int Value, const std::string& userName);
  void InputDeBuff_Emp(float Timer);
  void InputDeBuff_Deadly(float Rate);
  void InputDeBuff_Destroy(float Rate, int Value);
  void InputDebuff_SuperCritResist(int Value);
  void InputDebuff_SuckBlood(Ref<Object> healed, float Value);
  void InputDeBuff_Confusion(float Timer);

  // Takes the buffs and debuffs off, so that the carrier can be armed anew.
  void Clear();
  // Stops the projectile, and shakes the camera if the blow was heavy.
  void Hit_on();
  // Deals with whatever it touches.
  void ToObj(Collider& other);

  void fields(Fields& f) override;
  void enabled() override;
  void started() override;
  void step() override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;
  void destroyed() override;

 private:
  bool IsNpcView = false;          // the player's own shot: its victim shows in the target bar
  bool IsReactionTime = false;     // it has slowed time for the player, or has missed its chance
  Ref<Object> Hit_TipLine_obj;     // the path that it has shown him
  bool IsInWater_Check = false;    // a torpedo has touched water since the last step
  float IsInWater_CheckTimer = 0;  // s since it last did
  bool IsBaozhaInWater = false;    // it touches water
  int SmallWater_value = 0;        // splashes that it leaves there

  void forgetHits();
  const std::string& source();
  bool fightsForParty() const;
  bool isFriend(const std::string& tag) const;
  bool isFoe(const std::string& tag) const;
  bool isFor(const Object& target) const;
  bool carriesBuff() const;
  void stopAtFriend(const RoleAttributes* stats);
  void meetFriend(Object& target, RoleAttributes* stats);
  void meetCompanion(Object& target, RoleAttributes* stats);
  void meetAnybodysFoe(Collider& other, RoleAttributes& stats);
  void meetFoe(Collider& other, RoleAttributes* stats);
  bool reaches(const RoleAttributes& stats);
  bool canHurt(const RoleAttributes& stats) const;
  void hurt(Collider& other, RoleAttributes& stats, bool isNpcView);
  void taunt(Object& target);
  void giveBuffs(RoleAttributes& stats);
  void giveDebuffs(RoleAttributes& stats);
  void warnPlayer();
  void showPath();
};
