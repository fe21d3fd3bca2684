// The buff table, and the status tick that counts everything down.
#include <algorithm>
#include <cmath>

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hud/UI_fire.h"

namespace {

using Unit = RoleAttributes;

// What the entries of one type add up to: a rate or whole points.
struct EntryType {
  std::string_view name;
  float Unit::*rate;
  int Unit::*points;
  float Unit::*timer;  // takes the longest time left
  bool Unit::*immune;
};

constexpr EntryType kEntryTypes[] = {
    {"AtkUp", nullptr, &Unit::Buff_AtkUp_Value},
    {"AtkRateUp", &Unit::Buff_AtkRateUp_Value},
    {"DefUp", nullptr, &Unit::Buff_DefUp_Value},
    {"DefRateUp", &Unit::Buff_DefRateUp_Value},
    {"MoveSpeedRateUp", &Unit::Buff_MoveSpeed_rateUp},
    {"RotSpeedRateUp", &Unit::Buff_RotSpeed_rateUp},
    {"WeaponCD", &Unit::Buff_WeaponCD_Value},
    {"SpecialWeaponCD", &Unit::Buff_SpecialWeaponCD_Value},
    {"AuxiliaryDeviceCD", &Unit::Buff_AuxiliaryDeviceCD_Value},
    {"DefRateDown", &Unit::Debuff_Def_rateDown, nullptr, &Unit::Debuff_Def_timer, &Unit::Immune_Debuff_Def},
    {"MoveSpeedRateDown", &Unit::Debuff_MoveSpeed_rateDown, nullptr, &Unit::Debuff_Move_timer,
     &Unit::Immune_Debuff_Move},
    {"Corrosion", nullptr, &Unit::Debuff_Corrosion_value, &Unit::Debuff_Corrosion_timer,
     &Unit::Immune_Debuff_Corrosion},
    {"Poison", nullptr, &Unit::Debuff_Poison_value, &Unit::Debuff_Poison_timer, &Unit::Immune_Debuff_Poison},
    {"SuperPoison", nullptr, &Unit::Debuff_SuperPoison_value, &Unit::Debuff_SuperPoison_timer,
     &Unit::Immune_Debuff_Poison},
    {"Fire", nullptr, &Unit::Debuff_Fire_value, &Unit::Debuff_Fire_timer, &Unit::Immune_Debuff_Fire},
    {"Blood", nullptr, &Unit::Debuff_Blood_value, &Unit::Debuff_Blood_timer, &Unit::Immune_Debuff_Blood},
    {"UnMiss", nullptr, &Unit::Debuff_UnMiss_value, &Unit::Debuff_UnMiss_timer},
};

// Is the timer running? Then it loses these seconds.
bool runs(float& timer, int seconds) {
  if (!(timer > 0)) return false;
  timer -= float(seconds);
  return true;
}

void wearOff(int& value, std::int64_t amount) {
  if (value > 0) value = int(std::max<std::int64_t>(value - amount, 0));
}

}  // namespace

std::string RoleAttributes::percent(float rate) { return withDecimals(rate * 100, 1) + "%"; }

// The first slot that is free or holds this source's entry of this type; -1 when there is none.
int RoleAttributes::slotFor(const std::string& user, std::string_view type) {
  if (!tableIsOpen) return -1;
  const int size = int(Buff_UserName.size());
  for (int slot = 0; slot < size; ++slot)
    if (Buff_UserName[slot].empty() || (Buff_UserName[slot] == user && Buff_TypeName[slot] == type)) return slot;
  if (size >= Buff_MaxList) return -1;
  Buff_UserName.emplace_back();
  Buff_TypeName.emplace_back();
  Buff_Value.push_back(0);
  Buff_Timer.push_back(0);
  return size;
}

void RoleAttributes::fill(int slot, const std::string& user, std::string_view type, float value, float seconds) {
  Buff_UserName[slot] = user;
  Buff_TypeName[slot] = type;
  Buff_Value[slot] = std::isfinite(value) ? value : 0;
  Buff_Timer[slot] = std::max(Buff_Timer[slot], seconds);
  ReTurn_Buff(0);
}

void RoleAttributes::addBuff(std::string_view type, float value, float seconds, const std::string& user,
                             const std::string& tip) {
  const int slot = takesBuffs() ? slotFor(user, type) : -1;
  if (slot < 0) return;
  if (isFresh(slot)) say(UI_fire::Color_Blue, tip);
  fill(slot, user, type, std::max(Buff_Value[slot], value), seconds);
}

void RoleAttributes::changeCooldown(std::string_view type, float value, float seconds, const std::string& user,
                                    const char* what) {
  const int slot = takesBuffs() ? slotFor(user, type) : -1;
  if (slot < 0) return;
  if (isFresh(slot) && value > 0) say(UI_fire::Color_Blue, join(what, "冷却降低", percent(value)));
  if (isFresh(slot) && value < 0) say(UI_fire::Color_Red, join(what, "冷却延长", percent(-value)));
  fill(slot, user, type, value, seconds);
}

void RoleAttributes::MoveSpeedUp(float Value, float Timer, const std::string& UserName) {
  addBuff("MoveSpeedRateUp", Value, Timer, UserName, "加速" + percent(Value));
}

void RoleAttributes::DefRateUp(float Value, float Timer, const std::string& UserName) {
  addBuff("DefRateUp", Value, Timer, UserName, "防御提升 " + percent(Value));
}

void RoleAttributes::AtkRateUp(float Value, float Timer, const std::string& UserName) {
  addBuff("AtkRateUp", Value, Timer, UserName, "攻击提升 " + percent(Value));
}

void RoleAttributes::RotSpeedUp(float Value, float Timer, const std::string& UserName) {
  addBuff("RotSpeedRateUp", Value, Timer, UserName, "瞄准加速" + percent(Value));
}

void RoleAttributes::AtkUp(int Value, float Timer, const std::string& UserName) {
  addBuff("AtkUp", float(Value), Timer, UserName, join("攻击提升 ", Value));
}

void RoleAttributes::DefUp(int Value, float Timer, const std::string& UserName) {
  addBuff("DefUp", float(Value), Timer, UserName, join("防御提升 ", Value));
}

void RoleAttributes::WeaponCD(float Value, float Timer, const std::string& UserName) {
  changeCooldown("WeaponCD", Value, Timer, UserName, "武器");
}

void RoleAttributes::SpecialWeaponCD(float Value, float Timer, const std::string& UserName) {
  changeCooldown("SpecialWeaponCD", Value, Timer, UserName, "特殊弹");
}

void RoleAttributes::AuxiliaryDeviceCD(float Value, float Timer, const std::string& UserName) {
  changeCooldown("AuxiliaryDeviceCD", Value, Timer, UserName, "辅助装置");
}

void RoleAttributes::InSmoke(float Timer) {
  if (!takesBuffs()) return;
  if (InSmoke_tiemr <= 0) say(UI_fire::Color_Blue, join("闪避率提高 ", smokeDodge(), "%"));
  InSmoke_tiemr = Timer;
  ReTurn_Buff(0);
}

void RoleAttributes::AThood(int Value, float Timer) {
  if (!takesBuffs()) return;
  Buff_AThood_timer = std::max(Buff_AThood_timer, Timer);
  Buff_AThood_Value = clampCount(std::int64_t(Buff_AThood_Value) + Value);
  say(UI_fire::Color_Blue, join("护盾", Value));
  ReTurn_Buff(0);
}

void RoleAttributes::PowerTimer(float Timer) {
  if (!takesBuffs()) return;
  Buff_Power_timer = std::max(Buff_Power_timer, Timer);
  ReTurn_Buff(0);
}

void RoleAttributes::ClearBuff() { ReTurn_Buff(kMostCount); }

void RoleAttributes::BeHitCancel_Debuff_Fire(int timer) {
  for (std::size_t slot = 0; slot < Buff_UserName.size() && !Buff_UserName[slot].empty(); ++slot)
    if (Buff_TypeName[slot] == "Fire") Buff_Timer[slot] -= float(timer);
}

void RoleAttributes::BeHitCancel_Debuff_Ice(int timer) {
  runs(Debuff_Ice_timer, timer);
  runs(Debuff_Freeze_timer, timer);
  wearOff(Debuff_Freeze_Value, timer);
}

void RoleAttributes::ReTurn_Buff(int timer) {
  if (Hp > 0 && !Game::ActionStop && object().isActive()) tick(timer);
  if (Hp < 1) tickShield(kMostCount);  // fire kills through it
  tickDrag(timer);
  RoleAttributes_ReTurn();
  showAilments();
}

void RoleAttributes::tick(int seconds) {
  // Tints stop at the first empty slot, so a weapon that was taken off must leave none.
  std::erase_if(Sprite_all, [](const Ref<Sprite>& picture) { return !picture && picture.key() != 0; });
  runs(Sprite_timer, seconds);
  if (Sprite_timer <= 0 && Sprite_Color != Sprite_Color_default) Sprite_ReTurn(Sprite_Color_default, 0);
  if (!Pressure_on) {
    Pressure_timer += float(seconds);
    Pressure_on = Pressure_timer >= 3;
  }

  sumTable(seconds);
  tickShield(seconds);
  if (!runs(Buff_Power_timer, seconds)) Buff_Power_timer = 0;
  tickParalysis(seconds);
  if (!runs(Debuff_Scene_Move_timer, seconds)) Debuff_Scene_MoveSpeed_rateDown = 0;
  tickConfusion(seconds);

  Debuff_Def_on = Debuff_Def_timer > 0;
  if (!Debuff_Def_on) Debuff_Def_rateDown = 0;
  Debuff_Move_on = Debuff_Move_timer > 0;
  if (!Debuff_Move_on) Debuff_MoveSpeed_rateDown = 0;
  Debuff_UnMiss_on = Debuff_UnMiss_timer > 0;
  tickWounds(seconds);

  Debuff_Ice_on = !Immune_Debuff_Ice && runs(Debuff_Ice_timer, seconds);
  if (Debuff_Ice_on) {
    BeHitCancel_Debuff_Fire(seconds);
  } else {
    wearOff(Debuff_Freeze_Value, std::int64_t(seconds) * BodySize);
  }

  IsCaught = false;
  runs(IsImmuneCaught_timer, seconds);
  if (IsImmuneCaught_timer <= 0) IsImmuneCaught = false;

  const int smoke = !State_Inaction && runs(InSmoke_tiemr, seconds) ? smokeDodge() : 0;
  Miss_min = State_Inaction ? 0 : int(clamp(std::int64_t(Miss_value) + smoke - Debuff_UnMiss_value, 0, 100));
  wearOff(CanHit_Other_timer, seconds);
}

void RoleAttributes::sumTable(int seconds) {
  tableIsOpen = hasStarted();
  for (const EntryType& type : kEntryTypes) {
    if (type.rate) this->*type.rate = 0;
    if (type.points) this->*type.points = 0;
    if (type.timer) this->*type.timer = 0;
  }

  for (std::size_t slot = 0; slot < Buff_UserName.size(); ++slot) {
    float& left = Buff_Timer[slot];
    if (Buff_UserName[slot].empty() || left <= 0) {
      Buff_UserName[slot].clear();
      Buff_TypeName[slot].clear();
      Buff_Value[slot] = left = 0;
      continue;
    }
    const EntryType* type = std::ranges::find(kEntryTypes, Buff_TypeName[slot], &EntryType::name);
    if (type == std::end(kEntryTypes) || (type->immune && this->*type->immune)) {
      left = 0;
      continue;
    }
    const float value = Buff_Value[slot] + (type->name == "SuperPoison" ? 0.01f * float(Hp_max) : 0);
    if (type->rate) this->*type->rate += value;
    if (type->points) this->*type->points = toInt(double(this->*type->points) + toInt(value));
    if (type->timer) this->*type->timer = std::max(this->*type->timer, std::trunc(left));
    left -= float(seconds);
  }
}

void RoleAttributes::tickShield(int seconds) {
  const RoleAttributes* whole = host();
  if (!runs(Buff_AThood_timer, seconds) && !(whole && whole->Buff_AThood_timer > 0)) {
    Buff_AThood_Value = 0;
    if (Buff_AThood_obj) Buff_AThood_obj->activate(false);
    return;
  }

  if (!Buff_AThood_obj) {
    Buff_AThood_obj = wear("AThood_obj", 2.56f);
  } else if (!Buff_AThood_obj->ownActive()) {
    Buff_AThood_obj->activate(true);
    playState(Buff_AThood_obj->find<Animator>(), "AThood_on");
  }
  if (Buff_AThood_Value < 1) {
    Buff_AThood_Value = 0;
    Buff_AThood_timer = 0;
  }
}

void RoleAttributes::tickParalysis(int seconds) {
  Debuff_Engine_on = !Immune_Debuff_Engine && runs(Debuff_Engine_timer, seconds);
  Debuff_Auto_on = !Immune_Debuff_Auto && runs(Debuff_Auto_timer, seconds);
  Debuff_Dizzy_on = !Immune_Debuff_Dizzy && runs(Debuff_Dizzy_timer, seconds);
  Debuff_Sleep_on = !Immune_Debuff_Dizzy && runs(Debuff_Sleep_timer, seconds);
  Debuff_Freeze_on = !Immune_Debuff_Ice && BodySize < 4 && runs(Debuff_Freeze_timer, seconds);
  Debuff_Emp_on = !Immune_Debuff_Emp && runs(Debuff_Emp_timer, seconds);

  // Nobody climbs out of a frozen vehicle.
  if (Debuff_Freeze_on && Debuff_TankNoDown_timer <= 0) Debuff_TankNoDown_timer += 1;
  Debuff_TankNoDown_on = runs(Debuff_TankNoDown_timer, seconds);

  const auto show = [this](Ref<Object>& effect, bool shown, std::string_view name, float size, float ownSize) {
    if (!shown) return destroy(std::exchange(effect, nullptr));
    if (!effect && mainPicture()) effect = wear(name, size, ownSize);
    if (effect) effect->layer(object().layer());
  };
  show(Debuff_Freeze_obj, Debuff_Freeze_on, "Freeze_obj", 2.56f, Sprite_size * 0.01f);
  show(Debuff_Electric_obj, Debuff_Emp_on, "Electric_obj", 1.28f, 0);
}

void RoleAttributes::tickConfusion(int seconds) {
  noteSides();
  Debuff_Confusion_on = runs(Debuff_Confusion_timer, seconds);
  const auto restore = [this](std::string& side, const std::string& start) {
    const std::string& now = Debuff_Confusion_on ? oppositeSide(start) : start;
    if (!now.empty()) side = now;
  };
  if (auto* finder = object().find<Find_TagObj>()) restore(finder->Tag_tagName, Start_FindTag);
  restore(HitTag, Start_HitTag);
}

void RoleAttributes::tickWounds(int seconds) {
  const auto ache = [&](bool& on, float timer, int value, const char* prefix) {
    on = timer > 0;
    if (on && seconds >= 1) HpDownIsReal(value, UI_fire::Color_Purple, prefix);
  };
  ache(Debuff_Corrosion_on, Debuff_Corrosion_timer, Debuff_Corrosion_value, "腐蚀 -");
  ache(Debuff_Poison_on, Debuff_Poison_timer, Debuff_Poison_value, "中毒 -");
  ache(Debuff_SuperPoison_on, Debuff_SuperPoison_timer, Debuff_SuperPoison_value, "剧毒 -");
  ache(Debuff_Fire_on, Debuff_Fire_timer, Debuff_Fire_value, "灼烧 -");
  ache(Debuff_Blood_on, Debuff_Blood_timer, Debuff_Blood_value, "出血 -");
  if (Debuff_Fire_on) BeHitCancel_Debuff_Ice(seconds);
}

void RoleAttributes::tickDrag(int seconds) {
  Body* body = dynamicBodyOf(object());
  if (!body || !hasStarted()) return;  // the base drags are not known before
  if (!runs(Drag_SetRate_timer, seconds)) Drag_SetRate = 1;
  body->drag = Drag_SetRate * Start_LinearDrag;
  body->angularDrag = Drag_SetRate * Start_AngularDrag;
}
