// The buffs and debuffs that a carrier hands out.
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"

void Hit_Obj::InputBuff_HpUp(int Value) { Buff_HpUp_value = Value; }

void Hit_Obj::InputBuff_MoveSpeedUp(float Timer, float Value, const std::string& userName) {
  Buff_MoveSpeed_timer = Timer;
  Buff_MoveSpeed_rateUp = Value;
  UserName = userName;
}

void Hit_Obj::InputBuff_DefUp(float Timer, float Value, const std::string& userName) {
  Buff_Def_rateUp_timer = Timer;
  Buff_Def_rateUp_value = Value;
  UserName = userName;
}

void Hit_Obj::InputBuff_AtkUp(float Timer, int Value, const std::string& userName) {
  Buff_AtkUp_timer = Timer;
  Buff_AtkUp_value = Value;
  UserName = userName;
}

void Hit_Obj::InputBuff_AtkRateUp(float Timer, float Value, const std::string& userName) {
  Buff_AtkRateUp_timer = Timer;
  Buff_AtkRateUp_value = Value;
  UserName = userName;
}

void Hit_Obj::InputBuff_AThood(float Timer, int Value, const std::string& userName) {
  Buff_AThood_timer = Timer;
  Buff_AThood_value = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_Def(float Timer, float Value, const std::string& userName) {
  Debuff_Def_timer = Timer;
  Debuff_Def_rateDown = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_Engine(float Timer) { Debuff_Engine_timer = Timer; }

void Hit_Obj::InputDeBuff_Move(float Timer, float Value, const std::string& userName, float MultipleMax) {
  Debuff_Move_timer = Timer;
  Debuff_MoveSpeed_rateDown = Value;
  UserName = userName;
  Debuff_MoveSpeed_MultipleMax = MultipleMax;
}

void Hit_Obj::InputDeBuff_Auto(float Timer) { Debuff_Auto_timer = Timer; }

void Hit_Obj::InputDeBuff_Dizzy(float Timer) { Debuff_Dizzy_timer = Timer; }

void Hit_Obj::InputDeBuff_Sleep(float Timer) { Debuff_Sleep_timer = Timer; }

void Hit_Obj::InputDeBuff_Corrosion(float Timer, int Value, const std::string& userName) {
  Debuff_Corrosion_timer = Timer;
  Debuff_Corrosion_value = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_Poison(float Timer, int Value, const std::string& userName) {
  Debuff_Poison_timer = Timer;
  Debuff_Poison_value = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_SuperPoison(float Timer, int Value, const std::string& userName) {
  Debuff_SuperPoison_timer = Timer;
  Debuff_SuperPoison_value = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_Fire(float Timer, int Value, const std::string& userName) {
  Debuff_Fire_timer = Timer;
  Debuff_Fire_value = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_Blood(float Timer, int Value, const std::string& userName) {
  Debuff_Blood_timer = Timer;
  Debuff_Blood_value = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_UnMiss(float Timer, int Value, const std::string& userName) {
  Debuff_UnMiss_timer = Timer;
  Debuff_UnMiss_value = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_Ice(float Timer, int Value, const std::string& userName) {
  Debuff_Ice_timer = Timer;
  Debuff_Ice_value = Value;
  UserName = userName;
}

void Hit_Obj::InputDeBuff_Emp(float Timer) { Debuff_Emp_timer = Timer; }

void Hit_Obj::InputDeBuff_Deadly(float Rate) { Debuff_Deadly_Rate = Rate; }

void Hit_Obj::InputDeBuff_Destroy(float Rate, int Value) {
  Debuff_Destroy_Rate = Rate;
  Debuff_Destroy_Value = Value;
}

void Hit_Obj::InputDebuff_SuperCritResist(int Value) { Debuff_SuperCritResist_value = Value; }

void Hit_Obj::InputDeBuff_Confusion(float Timer) { Debuff_Confusion_timer = Timer; }

void Hit_Obj::InputDebuff_SuckBlood(Ref<Object> healed, float Value) {
  Debuff_SuckBlood_UserObj = healed;
  Debuff_SuckBlood_value = Value;
}

void Hit_Obj::Clear() {
  static_cast<HitPayload&>(*this) = {};
  forgetHits();
}

// Shots of one template from one sort of shooter share their slots in the target's table.
const std::string& Hit_Obj::source() {
  if (UserName.empty() || UserName == "-") UserName = User_obj ? User_obj->name + object().name : object().name;
  return UserName;
}

bool Hit_Obj::carriesBuff() const {
  return Buff_HpUp_value > 0 || Buff_MoveSpeed_timer > 0 || Buff_Def_rateUp_timer > 0 || Buff_AtkUp_timer > 0 ||
         Buff_AThood_timer > 0 || Buff_InSmoke_timer > 0;
}

void Hit_Obj::giveBuffs(RoleAttributes& stats) {
  if (Buff_HpUp_value > 0) stats.HpUp(Buff_HpUp_value);
  if (Buff_MoveSpeed_timer > 0) stats.MoveSpeedUp(Buff_MoveSpeed_rateUp, Buff_MoveSpeed_timer, source());
  if (Buff_Def_rateUp_timer > 0) stats.DefRateUp(Buff_Def_rateUp_value, Buff_Def_rateUp_timer, source());
  if (Buff_AtkUp_timer > 0) stats.AtkUp(Buff_AtkUp_value, Buff_AtkUp_timer, source());
  if (Buff_AtkRateUp_timer > 0) stats.AtkRateUp(Buff_AtkRateUp_value, Buff_AtkRateUp_timer, source());
  if (Buff_AThood_timer > 0) stats.AThood(Buff_AThood_value, Buff_AThood_timer);
  if (Buff_InSmoke_timer > 0) stats.InSmoke(Buff_InSmoke_timer);
}

void Hit_Obj::giveDebuffs(RoleAttributes& stats) {
  if ((DeBuff_Tag && DeBuff_Tag != stats.object()) || stats.IsImmune_Debuff) return;
  const bool view = IsNpcView;
  if (Debuff_Def_timer > 0) stats.Debuff_Def(Debuff_Def_rateDown, Debuff_Def_timer, view, Debuff_Def_IsAbs, source());
  if (Debuff_Engine_timer > 0) stats.Debuff_Engine(Debuff_Engine_timer, view, Debuff_Engine_IsAbs);
  if (Debuff_Move_timer > 0)
    stats.Debuff_Move(Debuff_MoveSpeed_rateDown, Debuff_Move_timer, view, Debuff_Move_IsAbs, source(),
                      Debuff_MoveSpeed_MultipleMax);
  if (Debuff_Auto_timer > 0) stats.Debuff_Auto(Debuff_Auto_timer, view, Debuff_Auto_IsAbs);
  if (Debuff_Dizzy_timer > 0) stats.Debuff_Dizzy(Debuff_Dizzy_timer, view, Debuff_Dizzy_IsAbs);
  if (Debuff_Sleep_timer > 0) stats.Debuff_Sleep(Debuff_Sleep_timer, view, Debuff_Sleep_IsAbs);
  if (Debuff_Corrosion_timer > 0)
    stats.Debuff_Corrosion(Debuff_Corrosion_value, Debuff_Corrosion_timer, view, Debuff_Corrosion_IsAbs, source());
  if (Debuff_Poison_timer > 0)
    stats.Debuff_Poison(Debuff_Poison_value, Debuff_Poison_timer, view, Debuff_Poison_IsAbs, source());
  if (Debuff_SuperPoison_timer > 0)
    stats.Debuff_SuperPoison(Debuff_SuperPoison_value, Debuff_SuperPoison_timer, view, Debuff_SuperPoison_IsAbs,
                             source());
  if (Debuff_Fire_timer > 0) stats.Debuff_Fire(Debuff_Fire_value, Debuff_Fire_timer, view, Debuff_Fire_IsAbs, source());
  if (Debuff_Blood_timer > 0)
    stats.Debuff_Blood(Debuff_Blood_value, Debuff_Blood_timer, view, Debuff_Blood_IsAbs, source());
  if (Debuff_UnMiss_timer > 0)
    stats.Debuff_UnMiss(Debuff_UnMiss_value, Debuff_UnMiss_timer, view, Debuff_UnMiss_IsAbs, source());
  if (Debuff_Ice_timer > 0) stats.Debuff_Ice(Debuff_Ice_timer, Debuff_Ice_value, view, Debuff_Ice_IsAbs, source());
  if (Debuff_Emp_timer > 0) stats.Debuff_Emp(Debuff_Emp_timer, view, Debuff_Emp_IsAbs);
  if (Debuff_Deadly_Rate > 0) stats.Debuff_Deadly(Debuff_Deadly_Rate);
  if (Debuff_Destroy_Rate > 0 || Debuff_Destroy_Value > 0)
    stats.Debuff_Destroy(Debuff_Destroy_Rate, Debuff_Destroy_Value);
  if (Debuff_SuperCritResist_value > 0) stats.Debuff_SuperCritResist(Debuff_SuperCritResist_value);
  if (Debuff_Damage_value > 0) stats.Debuff_Damage(Debuff_Damage_value);
  if (auto* drinker = statsOf(Debuff_SuckBlood_UserObj); drinker && Debuff_SuckBlood_value > 0)
    drinker->HpUp(toInt(Debuff_SuckBlood_value * float(Atk_Value)));
  if (Debuff_Confusion_timer > 0) stats.Debuff_Confusion(Debuff_Confusion_timer, view, Debuff_Confusion_IsAbs);
  if (Debuff_velocityDown > 0) {
    if (Body* body = stats.object().find<Body>()) body->velocity *= clamp(Debuff_velocityDown, 0, 1);
  }
  if (Debuff_Scene_Move_timer > 0) stats.Debuff_Scene_Move(Debuff_Scene_MoveSpeed_rateDown, Debuff_Scene_Move_timer);
  if (Drag_SetRate != 1) stats.SetDrag_SetRate(Drag_SetRate, Drag_SetRate_timer);
}
