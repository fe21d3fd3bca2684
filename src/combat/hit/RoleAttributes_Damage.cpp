// Hits, real damage and healing.
#include <algorithm>
#include <limits>

#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

namespace {

constexpr float kArmourlessFactor = 1.5f;

int saturated(std::int64_t n) {
  return int(clamp(n, -std::numeric_limits<int>::max(), std::numeric_limits<int>::max()));
}
void lose(int& points, int amount) { points = saturated(std::int64_t(points) - amount); }

// So many thousandths of the value, drawn from a range.
int spreadOf(std::int64_t value, int least, int below) { return saturated(value * randomInt(least, below) / 1000); }

// Heavy blows carry a part that no defence takes away.
int flatBonus(int blow) { return clamp(blow / 10 - 10, 0, 9'999'999); }

int asDamage(double amount) { return clamp(toInt(amount), 1, 99'999'999); }
int damageToShield(int blow, int reduction) { return asDamage(double(blow) + flatBonus(blow) - reduction); }

// The text is put together in one buffer: a battle shows hundreds a second.
void showNumber(const Object& unit, const std::string& colour, std::string_view prefix, int amount) {
  static std::string text;
  text.assign(prefix);
  text += std::to_string(amount);
  UI_fire::Tip(colour, text, unit.place(), 0);
}

void showDamage(const Object& unit, int kind, int amount) {
  switch (kind) {
    case RoleAttributes::CriticalHit: return showNumber(unit, UI_fire::Color_Yellow, "暴击 -", amount);
    case RoleAttributes::SuperCriticalHit: return showNumber(unit, UI_fire::Color_Orange, "间不容发 -", amount);
    case RoleAttributes::ShieldedHit: return showNumber(unit, UI_fire::Color_Blue, "-", amount);
    default: return showNumber(unit, UI_fire::Color_White, "-", amount);
  }
}

// All units share one emitter for each sort of hit.
void spray(const Object& unit, std::string_view sort, int count, std::string_view clip, float volume) {
  static Ref<Object> emitters;
  if (!emitters) emitters = spawnPrefab("hit_sprays", {});
  Object& emitter = emitters->at(sort);
  emitter.place(unit.place());
  emitter.get<Particles>().emit(count);
  sound::playAt(clip, unit.place(), volume);
}

void flashShield(const Ref<Object>& shield) {
  if (shield) playState(shield->find<Animator>(), "AThood_on");
}

void addForCompanion(std::array<int, 4>& totals, int row, int amount) {
  if (const int slot = Game_Team::slotOf(row)) totals[slot] = clampCount(std::int64_t(totals[slot]) + amount);
}

}  // namespace

void RoleAttributes::HpDown(int Value, int Crit, bool SuperCrit, bool isNpcView, Ref<Object> HitByObj,
                            int SuperCrit_Value) {
  if (!On) return;
  BeHit_Atk = 0;
  if (IsInvincible || IsImmune_Hit) return say(UI_fire::Color_White, "攻击无效", 0);

  if (RoleAttributes* whole = host()) {
    const int share = toInt(HitValueToTag_Rate * float(Value));
    if (whole->Buff_AThood_Value <= 0) {
      whole->HpDown(share, Crit, SuperCrit, isNpcView, HitByObj, SuperCrit_Value);
      return tintHit();
    }
    BeHit_Atk = damageToShield(share, BeHit_Down);
    whole->Buff_AThood_Value -= BeHit_Atk;
    return flashShield(Buff_AThood_obj);
  }

  BeHit_On = true;
  if (Value >= 1 && UserType != UnitKind::Pet) {
    const bool armoured = Sp > 0;
    takeHit(spreadOf(Value, 950, 1050), Crit, SuperCrit, isNpcView, SuperCrit_Value);
    showHit(armoured);
  }
  if (!Game::IsInDream_on) recordHit(HitByObj);
}

void RoleAttributes::takeHit(int blow, int Crit, bool SuperCrit, bool isNpcView, int SuperCrit_Value) {
  const bool isPlayer = UserType == UnitKind::Player;
  const bool inParty = isPlayer || UserType == UnitKind::Apc;
  if (Buff_AThood_Value > 0) {
    BeHit_TipType = ShieldedHit;
    BeHit_Atk = damageToShield(blow, BeHit_Down);
    Buff_AThood_Value -= BeHit_Atk;
    flashShield(Buff_AThood_obj);
    if (isNpcView) NpcView();
    return;
  }
  if (isFighter() && randomInt(0, 100) < Miss_min) {
    BeHit_TipType = DodgedHit;
    return;
  }

  const float raw = float(blow), bonus = float(flatBonus(blow));
  const float share = (isPlayer ? Def_SpHp : 1) - Def_all;
  const bool inTank = Game::User_Num == kOwnTank || Game::User_Num == kRentedTank;
  if (!inParty && SuperCrit && inTank && randomInt(1, 100) <= std::int64_t(SuperCrit_Value) - SuperCrit_resist) {
    BeHit_TipType = SuperCriticalHit;
    BeHit_Atk = asDamage(Game::CritValue * raw);
  } else if (randomInt(0, 100) <= Crit) {
    BeHit_TipType = CriticalHit;
    BeHit_Atk = asDamage(1.5f * bonus + (inParty ? 1 : Game::CritValue) * raw * share - float(BeHit_Down));
  } else {
    BeHit_TipType = NormalHit;
    BeHit_Atk = asDamage(share * raw + bonus - float(BeHit_Down));
  }

  if (isPlayer && Sp != 0) {
    loseArmour(blow);
  } else {
    lose(Hp, BeHit_Atk);
  }
  if (isNpcView) NpcView();
  tintHit();

  if (UserType == UnitKind::Npc && Hp <= 0 && !Game::IsFire && !DeadBySnipe && Game::User_Num == kOwnTank &&
      Game::Player_Sniper) {
    DeadBySnipe = true;
    MainCamera::LookAtTag(object().place());
  }
}

void RoleAttributes::loseArmour(int blow) {
  if (Sp > 0) Sp -= BeHit_Atk;
  if (Sp >= 0) return;

  // What broke through meets a hull without armour.
  const int rest = toInt(-float(Sp) / float(BeHit_Atk) * float(blow));
  const int loss = asDamage((kArmourlessFactor - Def_all) * float(rest) + float(flatBonus(rest)) - float(BeHit_Down));
  Sp = 0;
  lose(Hp, loss);
  showDamage(object(), BeHit_TipType, loss);
}

void RoleAttributes::showHit(bool armoured) {
  const Object& self = object();
  if (BeHit_TipType == DodgedHit) {
    say(UI_fire::Color_White, "闪避", 0);
    return spray(self, "Dodge", 4, "throw", 0.6f);
  }
  showDamage(self, BeHit_TipType, BeHit_Atk);
  if (BeHit_TipType == ShieldedHit) return;  // the shield flashes and rings by itself

  if (armoured) {
    spray(self, "Armour", 7, "ricochet", 0.6f);
  } else if (IsMechanics || IsScene) {
    spray(self, "Metal", 3, "hit_metal", 0.6f);
  } else {
    spray(self, "Flesh", 5, "hit_flesh", 0.6f);
  }
  if (BeHit_TipType == CriticalHit) spray(self, "Critical", 1, "critical", 0.5f);
  if (BeHit_TipType == SuperCriticalHit) spray(self, "SuperCritical", 1, "critical", 1);
}

void RoleAttributes::recordHit(Ref<Object> HitByObj) {
  const auto add = [this](int& total) { total = clampCount(std::int64_t(total) + BeHit_Atk); };
  if (object().tag() == Tag::Player) return add(Game::Dps_behit[0]);
  if (object().tag() == Tag::Apc) return addForCompanion(Game::Dps_behit, ApcID, BeHit_Atk);
  if (!HitByObj) return;
  if (HitByObj->tag() == Tag::Player) {
    add(Game::Dps_atk[0]);
    Game::Player_IsKeepHit = true;
  } else if (HitByObj->tag() == Tag::Apc) {
    if (const auto* attacker = HitByObj->find<RoleAttributes>())
      addForCompanion(Game::Dps_atk, attacker->ApcID, BeHit_Atk);
  }
}

void RoleAttributes::HpDownIsReal(int Value, const std::string& color, const std::string& Tip) {
  if (!On || IsInvincible || IsImmune_Hit) return;
  if (RoleAttributes* whole = host()) {
    whole->HpDownIsReal(toInt(HitValueToTag_Rate * float(Value)), color, Tip);
    return tintHit();
  }

  BeHit_On = true;
  const int blow = spreadOf(Value, 900, 1100);
  if (UserType == UnitKind::Player && Sp > 0) {
    lose(Sp, blow);
  } else if (UserType == UnitKind::Player && Sp < 0) {
    lose(Hp, -Sp);
    showNumber(object(), color, Tip, -Sp);
    Sp = 0;
  } else if (UserType != UnitKind::Pet) {
    lose(Hp, UserType == UnitKind::Apc ? blow / 2 : blow);
  }
  tintHit();
  if (blow >= 1) showNumber(object(), color, Tip, blow);
}

void RoleAttributes::HpUp(int Value) {
  if (!On || IsScene || IsImmune_Hit || TagObj) return;
  if (Hp < 1 && !HpUp_ByDead) return;

  if (!IsMechanics && Debuff_Blood_timer > 0) Value /= 2;
  const int gain = spreadOf(std::int64_t(Value) * (IsMechanics ? 1 : 10), 950, 1050);
  if (IsMechanics && UserType == UnitKind::Player) {
    Sp = saturated(Sp + clamp(std::int64_t(gain), 0, std::int64_t(Sp_max) - Sp));
  } else {
    Hp = int(clamp(std::int64_t(Hp) + gain, 0, Hp_max));
  }
  if (gain >= 0) showNumber(object(), UI_fire::Color_Green, IsMechanics ? "装甲恢复 +" : "生命恢复 +", gain);
}

void RoleAttributes::NpcView() {
  if (UserType == UnitKind::Player || UserType == UnitKind::Apc || UserType == UnitKind::Pet || TagObj) return;
  Hp = clamp(Hp, 0, Hp_max);
  Roles_Type1 = IsBoss ? "领主" : IsRare ? "特殊" : IsElite ? "精英" : "";
  Roles_Type2 = IsScene ? "建筑" : IsMechanics ? "机械" : "生物";
  if (Buff_AThood_Value >= 1) {
    showInTargetBar(Name + "[护盾]", UI_fire::Color_Blue);
  } else {
    showInTargetBar(Name, UI_fire::Color_Red);
  }
}

void RoleAttributes::showInTargetBar(const std::string& name, const std::string& colour) const {
  UI_fire::ViewNpcStateTip(name, IconName, Hp, Hp_max, colour, Roles_Type1, Roles_Type2, Debuff_Def_on,
                           Debuff_Engine_on, Debuff_Move_on, Debuff_Auto_on, Debuff_Corrosion_on, Debuff_Poison_on,
                           Debuff_Blood_on, Debuff_Ice_on, Debuff_Emp_on, Debuff_Fire_on, Debuff_Dizzy_on,
                           Debuff_Sleep_on, Debuff_Confusion_on, Debuff_SuperPoison_on);
}

void RoleAttributes::MistakenHit_Say() {
  if (!On) return;
  BeHit_On = true;
  BeHitCancelBuff();
  if (State_Inaction || !MistakenHit_Say_on || !oneIn(50)) return;
  const auto& lines = MistakenHit_Say_obj;
  say(UI_fire::Color_White, lines.empty() ? "战斗中，不要分心" : anyOf(lines));
}

void RoleAttributes::BeHitCancelBuff() { Debuff_Sleep_timer = std::min(Debuff_Sleep_timer, 0.f); }
