// Whether a debuff lands, for how long and how strongly.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hud/UI_fire.h"

namespace {
enum Spared : unsigned { Nobody = 0, Scenery = 1, Flyers = 2, Machines = 4, TheLiving = 8 };
}

struct RoleAttributes::Ailment {
  const char* name;
  bool immune;
  unsigned spared;
};

float RoleAttributes::strengthLeft() const { return 1 - clamp(float(Debuff_resist) / 200, 0, 1); }

// An enraged unit shakes things off faster.
float RoleAttributes::durationLeft(float seconds) const {
  return seconds > 0 ? clamp(seconds / Rage_power * strengthLeft(), 1, 1e9f) : 1;
}

// The effect is called with the seconds that resistance leaves, if the debuff takes hold.
template <class Effect>
void RoleAttributes::afflict(const Ailment& ailment, float Timer, bool isNpcView, bool IsAbs, Effect effect) {
  if (!On || TagObj || (IsScene && ailment.spared & Scenery) || (IsInSky && ailment.spared & Flyers)) return;
  if (!IsAbs && !oneIn(Debuff_resist)) return;
  if (!(ailment.spared & (IsMechanics ? Machines : TheLiving))) {
    if (!ailment.immune && !IsInvincible) {
      effect(durationLeft(Timer));
    } else if (ailment.name) {
      say(UI_fire::Color_Red, join("免疫", ailment.name));
    }
  }
  if (isNpcView) NpcView();
}

void RoleAttributes::prolong(float& timer, float seconds, const char* name) {
  if (timer <= 0) say(UI_fire::Color_Red, name);
  timer = std::max(timer, seconds);
  ReTurn_Buff(0);
}

void RoleAttributes::addDebuff(std::string_view type, float value, float seconds, const std::string& user,
                               const std::string& tip) {
  const int slot = value > 0 ? slotFor(user, type) : -1;
  if (slot < 0) return;
  if (isFresh(slot)) say(UI_fire::Color_Red, tip);
  fill(slot, user, type, std::max(Buff_Value[slot], value), seconds);
}

void RoleAttributes::Debuff_Def(float Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName) {
  afflict({"破甲", Immune_Debuff_Def, Nobody}, Timer, isNpcView, IsAbs, [&](float seconds) {
    const float rate = strengthLeft() * Value;
    addDebuff("DefRateDown", rate, seconds, UserName, "破甲" + percent(rate));
  });
}

void RoleAttributes::Debuff_Engine(float Timer, bool isNpcView, bool IsAbs) {
  afflict({"引擎损坏", Immune_Debuff_Engine, Scenery | TheLiving}, Timer, isNpcView, IsAbs,
          [&](float seconds) { prolong(Debuff_Engine_timer, seconds, "引擎损坏"); });
}

void RoleAttributes::Debuff_Move(float Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName,
                                 float MultipleMax) {
  afflict({"减速", Immune_Debuff_Move, Scenery}, Timer, isNpcView, IsAbs, [&](float seconds) {
    float rate = strengthLeft() * Value * (IsMechanics && !IsAbs ? 0.5f : 1);
    const int slot = rate > 0 ? slotFor(UserName, "MoveSpeedRateDown") : -1;
    if (slot < 0) return;
    if (isFresh(slot)) say(UI_fire::Color_Red, "减速" + percent(rate));
    if (Buff_Value[slot] < MultipleMax) {
      rate = clamp(rate + Buff_Value[slot], 0, MultipleMax);
      say(UI_fire::Color_Red, "减速" + percent(rate));
    }
    fill(slot, UserName, "MoveSpeedRateDown", std::max(Buff_Value[slot], rate), seconds);
  });
}

void RoleAttributes::Debuff_Auto(float Timer, bool isNpcView, bool IsAbs) {
  afflict({"零件损坏", Immune_Debuff_Auto, Scenery | TheLiving}, Timer, isNpcView, IsAbs,
          [&](float seconds) { prolong(Debuff_Auto_timer, seconds, "零件损坏"); });
}

void RoleAttributes::Debuff_Dizzy(float Timer, bool isNpcView, bool IsAbs) {
  afflict({"昏眩", Immune_Debuff_Dizzy, Scenery | Flyers | Machines}, Timer, isNpcView, IsAbs, [&](float seconds) {
    prolong(Debuff_Dizzy_timer, seconds, "昏眩");
    if (oneIn(5)) Debuff_Sleep(3 * seconds, false, true);
  });
}

void RoleAttributes::Debuff_Sleep(float Timer, bool isNpcView, bool IsAbs) {
  afflict({"昏睡", Immune_Debuff_Dizzy, Scenery | Flyers | Machines}, Timer, isNpcView, IsAbs,
          [&](float seconds) { prolong(Debuff_Sleep_timer, seconds, "昏睡"); });
}

void RoleAttributes::Debuff_Corrosion(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName) {
  afflict({"腐蚀", Immune_Debuff_Corrosion, Scenery}, Timer, isNpcView, IsAbs, [&](float seconds) {
    addDebuff("Corrosion", pointsLeft(Value), seconds, UserName, "腐蚀");
    Sprite_ReTurn(Sprite_Color_purple, Debuff_Corrosion_timer);
  });
}

void RoleAttributes::Debuff_Poison(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName) {
  afflict({"中毒", Immune_Debuff_Poison, Scenery | Machines}, Timer, isNpcView, IsAbs, [&](float seconds) {
    addDebuff("Poison", pointsLeft(Value), seconds, UserName, "中毒");
    Sprite_ReTurn(Sprite_Color_purple, Debuff_Poison_timer);
  });
}

void RoleAttributes::Debuff_SuperPoison(int Value, float Timer, bool isNpcView, bool IsAbs,
                                        const std::string& UserName) {
  afflict({"剧毒", Immune_Debuff_Poison, Scenery | Machines}, Timer, isNpcView, IsAbs, [&](float seconds) {
    addDebuff("SuperPoison", pointsLeft(Value), seconds, UserName, "剧毒");
    Sprite_ReTurn(Sprite_Color_purple, Debuff_SuperPoison_timer);
  });
}

void RoleAttributes::Debuff_Fire(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName) {
  if (On && !TagObj && oneIn(3)) BeHitCancel_Debuff_Ice(1);
  afflict({"灼烧", Immune_Debuff_Fire, Nobody}, Timer, isNpcView, IsAbs, [&](float seconds) {
    addDebuff("Fire", std::trunc(pointsLeft(Value) * (IsMechanics || IsScene ? 0.25f : 1)), seconds, UserName, "灼烧");
    Sprite_ReTurn(Sprite_Color_red, Debuff_Fire_timer);
  });
}

void RoleAttributes::Debuff_Blood(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName) {
  afflict({"出血", Immune_Debuff_Blood, Scenery | Machines}, Timer, isNpcView, IsAbs, [&](float seconds) {
    addDebuff("Blood", pointsLeft(Value), seconds, UserName, "出血");
    Sprite_ReTurn(Sprite_Color_red, Debuff_Blood_timer);
  });
}

void RoleAttributes::Debuff_UnMiss(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName) {
  afflict({nullptr, false, Scenery}, Timer, isNpcView, IsAbs,
          [&](float seconds) { addDebuff("UnMiss", pointsLeft(Value), seconds, UserName, "降低闪避"); });
}

void RoleAttributes::Debuff_Ice(float Timer, int Value, bool isNpcView, bool IsAbs, const std::string& UserName) {
  if (!On || TagObj || IsInSky) return;
  Debuff_Move(0.2f, Timer, isNpcView, false, UserName, 0);
  if (oneIn(3)) BeHitCancel_Debuff_Fire(1);

  afflict({"冰冻", Immune_Debuff_Ice, Flyers}, Timer, isNpcView, IsAbs, [&](float seconds) {
    const float chill = pointsLeft(Value);
    if (chill < 1) return;
    prolong(Debuff_Ice_timer, seconds, "冰冻");
    Sprite_ReTurn(Sprite_Color_blue, Debuff_Ice_timer);
    if (BodySize > 3) return;
    Debuff_Freeze_Value = toInt(float(Debuff_Freeze_Value) + chill);
    if (Debuff_Freeze_Value < 50 * BodySize) return;
    Debuff_Freeze_Value = 0;
    Debuff_Freeze(10);
  });
}

void RoleAttributes::Debuff_Emp(float Timer, bool isNpcView, bool IsAbs) {
  afflict({"系统失效", Immune_Debuff_Emp, Scenery | Flyers | TheLiving}, Timer, isNpcView, IsAbs, [&](float seconds) {
    prolong(Debuff_Emp_timer, seconds, "系统失效");
    Sprite_ReTurn(Sprite_Color_grey, Debuff_Emp_timer);
  });
}

// Being invincible is no defence against it.
void RoleAttributes::Debuff_Confusion(float Timer, bool, bool IsAbs) {
  if (!On || TagObj || IsBoss || !IsMechanics || (!IsAbs && !oneIn(Debuff_resist))) return;
  prolong(Debuff_Confusion_timer, durationLeft(Timer) * (IsRare ? 0.5f : 1), "混乱状态");
}

void RoleAttributes::Debuff_Freeze(float Timer) {
  if (!On || TagObj || IsInSky) return;
  Debuff_Freeze_timer = std::max(Debuff_Freeze_timer, durationLeft(Timer));
  ReTurn_Buff(0);
  Sprite_ReTurn(Sprite_Color_blue, Debuff_Freeze_timer);
}

void RoleAttributes::Debuff_TankNoDown(float Timer) {
  if (On && !TagObj && IsMechanics) prolong(Debuff_TankNoDown_timer, Timer, "战车被限制");
}

void RoleAttributes::Debuff_Scene_Move(float Value, float Timer) {
  if (!takesBuffs()) return;
  Debuff_Scene_MoveSpeed_rateDown = std::max(Debuff_Scene_MoveSpeed_rateDown, Value);
  Debuff_Scene_Move_timer = std::max(Debuff_Scene_Move_timer, Timer);
  ReTurn_Buff(0);
}

void RoleAttributes::SetDrag_SetRate(float Rate, float Timer) {
  if (!On || TagObj || !dynamicBodyOf(object())) return;
  Drag_SetRate = std::max(0.f, Rate);
  Drag_SetRate_timer = std::max(Drag_SetRate_timer, Timer);
}

void RoleAttributes::Debuff_Damage(int Value) { Debuff_Damage_value = Value; }

void RoleAttributes::ImmuneCaught(float Timer) {
  IsImmuneCaught = true;
  IsImmuneCaught_timer = Timer;
}

void RoleAttributes::Debuff_Deadly(float Rate) {
  if (IsMechanics || TagObj || IsBoss) return;
  Debuff_Deadly_value = toInt(pointsLeft(toInt(float(Hp_max) * Rate)));
  HpDownIsReal(Debuff_Deadly_value, UI_fire::Color_Purple, "致命 -");
}

void RoleAttributes::Debuff_Destroy(float Rate, int Value) {
  if (!IsMechanics || TagObj || IsBoss) return;
  const int whole = Buff_AThood_Value <= 0 && Sp >= 1 ? std::max(Sp, Sp_max) : Hp_max;
  Debuff_Destroy_value = toInt(pointsLeft(toInt(float(whole) * Rate + float(Value))));
  HpDownIsReal(Debuff_Destroy_value, UI_fire::Color_Purple, "破坏 -");
}

void RoleAttributes::Debuff_SuperCritResist(int Value) {
  if (IsMechanics || TagObj || IsBoss || SuperCrit_resist <= 0 || !oneIn(Debuff_resist / 10)) return;
  const int blow = toInt(Game::CritValue * float(Value) * 1.5f * float(SuperCrit_resist) / 100);
  Debuff_SuperCritResist_value = toInt(pointsLeft(blow));
  HpDownIsReal(Debuff_SuperCritResist_value, UI_fire::Color_Purple, "穿透 -");
}
