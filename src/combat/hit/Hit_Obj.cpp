#include "combat/hit/Hit_Obj.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Shots.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/Markers.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"

COMPONENT(Hit_Obj);

void Hit_Obj::fields(Fields& f) {
  f("User_obj", User_obj);
  f("UserName", UserName);
  f("Tag_UserType", Tag_UserType);
  f("Tag_Obj", Tag_Obj);
  f("IsFixed", IsFixed);
  f("Fixed_TimerMax", Fixed_TimerMax);
  f("Atk_Value", Atk_Value);
  f("Crit", Crit);
  f("SuperCrit", SuperCrit);
  f("SuperCrit_Value", SuperCrit_Value);
  f("Effect_BeHit_obj", Effect_BeHit_obj);
  f("Zhendong_Value", Zhendong_Value);
  f("Zhendong_HeiOff", Zhendong_HeiOff);
  f("Penetrate", Penetrate);
  f("ToSky", ToSky);
  f("IsHitByScene", IsHitByScene);
  f("IsInWater", IsInWater);
  f("IsAllHit", IsAllHit);
  f("IsOnlyFloor", IsOnlyFloor);
  f("Buff_Tag", Buff_Tag);
  f("Buff_HpUp_value", Buff_HpUp_value);
  f("Buff_InSmoke_timer", Buff_InSmoke_timer);
  f("Buff_MoveSpeed_timer", Buff_MoveSpeed_timer);
  f("Buff_MoveSpeed_rateUp", Buff_MoveSpeed_rateUp);
  f("Buff_Def_rateUp_timer", Buff_Def_rateUp_timer);
  f("Buff_Def_rateUp_value", Buff_Def_rateUp_value);
  f("Buff_AtkUp_timer", Buff_AtkUp_timer);
  f("Buff_AtkUp_value", Buff_AtkUp_value);
  f("Buff_AtkRateUp_timer", Buff_AtkRateUp_timer);
  f("Buff_AtkRateUp_value", Buff_AtkRateUp_value);
  f("Buff_AThood_timer", Buff_AThood_timer);
  f("Buff_AThood_value", Buff_AThood_value);
  f("DeBuff_Tag", DeBuff_Tag);
  f("Debuff_Def_timer", Debuff_Def_timer);
  f("Debuff_Def_rateDown", Debuff_Def_rateDown);
  f("Debuff_Def_IsAbs", Debuff_Def_IsAbs);
  f("Debuff_Engine_timer", Debuff_Engine_timer);
  f("Debuff_Engine_IsAbs", Debuff_Engine_IsAbs);
  f("Debuff_Move_timer", Debuff_Move_timer);
  f("Debuff_MoveSpeed_rateDown", Debuff_MoveSpeed_rateDown);
  f("Debuff_MoveSpeed_MultipleMax", Debuff_MoveSpeed_MultipleMax);
  f("Debuff_Move_IsAbs", Debuff_Move_IsAbs);
  f("Debuff_Auto_timer", Debuff_Auto_timer);
  f("Debuff_Auto_IsAbs", Debuff_Auto_IsAbs);
  f("Debuff_Dizzy_timer", Debuff_Dizzy_timer);
  f("Debuff_Dizzy_IsAbs", Debuff_Dizzy_IsAbs);
  f("Debuff_Sleep_timer", Debuff_Sleep_timer);
  f("Debuff_Sleep_IsAbs", Debuff_Sleep_IsAbs);
  f("Debuff_Corrosion_timer", Debuff_Corrosion_timer);
  f("Debuff_Corrosion_value", Debuff_Corrosion_value);
  f("Debuff_Corrosion_IsAbs", Debuff_Corrosion_IsAbs);
  f("Debuff_Poison_timer", Debuff_Poison_timer);
  f("Debuff_Poison_value", Debuff_Poison_value);
  f("Debuff_Poison_IsAbs", Debuff_Poison_IsAbs);
  f("Debuff_SuperPoison_timer", Debuff_SuperPoison_timer);
  f("Debuff_SuperPoison_value", Debuff_SuperPoison_value);
  f("Debuff_SuperPoison_IsAbs", Debuff_SuperPoison_IsAbs);
  f("Debuff_Fire_timer", Debuff_Fire_timer);
  f("Debuff_Fire_value", Debuff_Fire_value);
  f("Debuff_Fire_IsAbs", Debuff_Fire_IsAbs);
  f("Debuff_Blood_timer", Debuff_Blood_timer);
  f("Debuff_Blood_value", Debuff_Blood_value);
  f("Debuff_Blood_IsAbs", Debuff_Blood_IsAbs);
  f("Debuff_UnMiss_timer", Debuff_UnMiss_timer);
  f("Debuff_UnMiss_value", Debuff_UnMiss_value);
  f("Debuff_UnMiss_IsAbs", Debuff_UnMiss_IsAbs);
  f("Debuff_Ice_timer", Debuff_Ice_timer);
  f("Debuff_Ice_value", Debuff_Ice_value);
  f("Debuff_Ice_IsAbs", Debuff_Ice_IsAbs);
  f("Debuff_Emp_timer", Debuff_Emp_timer);
  f("Debuff_Emp_IsAbs", Debuff_Emp_IsAbs);
  f("Debuff_Confusion_timer", Debuff_Confusion_timer);
  f("Debuff_Confusion_IsAbs", Debuff_Confusion_IsAbs);
  f("Debuff_SuckBlood_value", Debuff_SuckBlood_value);
  f("Debuff_SuckBlood_UserObj", Debuff_SuckBlood_UserObj);
  f("Debuff_Deadly_Rate", Debuff_Deadly_Rate);
  f("Debuff_Destroy_Rate", Debuff_Destroy_Rate);
  f("Debuff_Destroy_Value", Debuff_Destroy_Value);
  f("Debuff_SuperCritResist_value", Debuff_SuperCritResist_value);
  f("Debuff_Damage_value", Debuff_Damage_value);
  f("Debuff_velocityDown", Debuff_velocityDown);
  f("Debuff_Scene_Move_timer", Debuff_Scene_Move_timer);
  f("Debuff_Scene_MoveSpeed_rateDown", Debuff_Scene_MoveSpeed_rateDown);
  f("Drag_SetRate", Drag_SetRate);
  f("Drag_SetRate_timer", Drag_SetRate_timer);
}

void Hit_Obj::Input(Ref<Object> user, const std::string& side, Ref<Object> soleTarget, bool isFixed, int attack,
                    int crit, bool superCrit, bool toSky, bool penetrate, int superCritValue) {
  User_obj = user;
  Tag_UserType = side;
  tagShot(object(), side);
  if (soleTarget) Tag_Obj = soleTarget->find<RoleAttributes>() ? soleTarget : nullptr;
  IsFixed = isFixed;
  Atk_Value = attack;
  Crit = crit;
  SuperCrit = superCrit;
  ToSky = Start_ToSky = toSky;
  Penetrate = toSky || penetrate;
  SuperCrit_Value = superCritValue;
}

void Hit_Obj::enabled() {
  if (IsFixed) forgetHits();
}

void Hit_Obj::started() {
  if (object().layer() == Layer::Default) object().layer(Layer::Carrier);
  if (Fixed_TimerMax <= 0) Fixed_TimerMax = 0.3f;
  if (Atk_Value > 500) SmallWater_value = Atk_Value / 500;
  Start_ToSky = ToSky;
  tagShot(object(), Tag_UserType);
}

void Hit_Obj::forgetHits() {
  TagValue.clear();
  TagValueBuff.clear();
}

void Hit_Obj::contactBegin(const Contact& contact) { ToObj(contact.other); }
void Hit_Obj::contactStay(const Contact& contact) { ToObj(contact.other); }

void Hit_Obj::contactEnd(const Contact& contact) {
  // Its own end breaks off every contact too, and is no way out of the water.
  if (Game::ActionStop || object().isDoomed()) return;
  if (contact.object.tag() == Tag::Water) IsInWater_Check = IsBaozhaInWater = false;
}

void Hit_Obj::ToObj(Collider& other) {
  if (Game::ActionStop) return;
  Object& target = other.object();
  const std::string& tag = target.tag();
  if (tag == Tag::Water) {
    IsInWater_Check = IsBaozhaInWater = true;
    return;
  }

  if (tag != Tag::Land && User_obj != target) {
    auto* stats = target.find<RoleAttributes>();
    IsNpcView = User_obj && User_obj == Game::Player_obj;
    if (carriesBuff() && isFriend(tag)) meetFriend(target, stats);
    if (stats && stats->IsBeAllHit) meetAnybodysFoe(other, *stats);
    if (tag == Tag::Apc) meetCompanion(target, stats);
    if (isFoe(tag)) meetFoe(other, stats);
    if (IsHitByScene && tag == Tag::Scene) Hit_on();
  }
  if (IsInWater && (isSceneTag(tag) || tag == Tag::Land || target.layer() == Layer::StopsTorpedoes)) Hit_on();
}

bool Hit_Obj::fightsForParty() const { return Tag_UserType == Side::Apc || Tag_UserType == Side::Player; }

bool Hit_Obj::isFriend(const std::string& tag) const {
  return isUnitTag(tag) && (Tag_UserType == Side::All || Tag_UserType == (tag == Tag::Npc ? Side::Npc : Side::Apc));
}

bool Hit_Obj::isFoe(const std::string& tag) const {
  const bool isScenery = !Penetrate && isSceneTag(tag);
  if ((isScenery || tag == Tag::Npc) && fightsForParty()) return true;
  if ((isScenery || isPartyTag(tag)) && Tag_UserType == Side::Npc) return true;
  return (isScenery || isUnitTag(tag)) && Tag_UserType == Side::All;
}

bool Hit_Obj::isFor(const Object& target) const { return !Tag_Obj || Tag_Obj == target; }

void Hit_Obj::stopAtFriend(const RoleAttributes* stats) {
  if (!(stats && stats->RemoveTeamHitInFiring && Game::IsFire)) Hit_on();
}

void Hit_Obj::meetFriend(Object& target, RoleAttributes* stats) {
  if (!Penetrate && !IsHitByScene) stopAtFriend(stats);
  if (TagValueBuff.add(target) && stats && stats->Hp > 0 && isFor(target) && (!Buff_Tag || Buff_Tag == target))
    giveBuffs(*stats);
}

void Hit_Obj::meetCompanion(Object& target, RoleAttributes* stats) {
  if (!fightsForParty() || Penetrate || IsHitByScene) return;
  stopAtFriend(stats);
  if (TagValue.add(target) && stats) stats->MistakenHit_Say();
}

void Hit_Obj::meetAnybodysFoe(Collider& other, RoleAttributes& stats) {
  if (!TagValue.add(other.object()) || !isFor(other.object()) || !reaches(stats) || !canHurt(stats)) return;
  if (!stats.IsImmune_Hit || stats.IsImmune_Hit_Tip) hurt(other, stats, false);
  giveDebuffs(stats);
}

void Hit_Obj::meetFoe(Collider& other, RoleAttributes* stats) {
  Object& target = other.object();
  // A fast shell's last step may have carried it through the wall that stopped it.
  if (const auto* shell = object().find<Bullet_Fly>(); shell && shell->IsInScene && isUnitTag(target.tag())) return;

  if (target.tag() != Tag::SceneEdge && !ToSky && !IsHitByScene) Hit_on();
  if (!TagValue.add(target) || !stats || !isFor(target) || !reaches(*stats) || !canHurt(*stats)) return;
  if (!IsHitByScene || stats->BodySize >= 3) Hit_on();
  if (!stats->IsImmune_Hit || stats->IsImmune_Hit_Tip) {
    hurt(other, *stats, IsNpcView);
    taunt(target);
  }
  giveDebuffs(*stats);
}

// Are the two at the same height? A shot that passes under a flyer says so.
bool Hit_Obj::reaches(const RoleAttributes& stats) {
  const auto* airborne = stats.object().find<Buff_EarthquakeUp>();
  bool inSky = stats.IsInSky || (airborne && (IsOnlyFloor || airborne->isFlying()));
  if (Game::InSide_on && !IsOnlyFloor) inSky = ToSky = false;
  if (inSky == ToSky || IsAllHit) return true;
  if (inSky && User_obj) UI_fire::Tip(UI_fire::Color_White, "无法击中", object().place(), 0);
  return false;
}

// The world goes on while somebody speaks or a gate takes the player away. Without buttons, he comes to no harm.
bool Hit_Obj::canHurt(const RoleAttributes& stats) const {
  if ((UI_NpcSay::NpcSay_on || Game::InTown) && stats.UserType == UnitKind::Player) return false;
  return stats.Hp > 0 && (!stats.IsHide || (stats.IsInWater && IsInWater) || IsAllHit);
}

void Hit_Obj::hurt(Collider& other, RoleAttributes& stats, bool isNpcView) {
  if (Buff_HpUp_value >= 1 || stats.IsInvincible || Debuff_Scene_Move_timer > 0 || Drag_SetRate != 1) return;
  stats.HpDown(Atk_Value, Crit, SuperCrit, isNpcView, User_obj, SuperCrit_Value);
  if (Effect_BeHit_obj) instantiate(*Effect_BeHit_obj, other.nearestPoint(object().place()), other.object().angle());
}

void Hit_Obj::taunt(Object& target) {
  if (!User_obj || target.tag() != Tag::Npc || !(isPartyTag(User_obj->tag()) || User_obj->tag() == Side::All)) return;
  if (auto* finder = target.find<Find_TagObj>(); finder && !finder->Taunt_Tag_obj) finder->Taunt_Tag_obj = User_obj;
}

void Hit_Obj::Hit_on() {
  Hit_tip = true;
  endShot(object());
  if (Zhendong_Value > 0) return ShakeCamera::SetZhendong(Zhendong_HeiOff, Zhendong_Value, 1);
  if (Atk_Value <= 1000) return;

  const float away = distance(object().place(), MainCamera::MainCamera_Pos), attack = float(Atk_Value);
  if (away > 10) return;
  ShakeCamera::tremble(clamp(away * 100000 / attack, 30, 100), away > 0 ? clamp(attack / (away * 1000), 0.01f, 1) : 1);
  if (Game::BulletTime_on) return;
  Game::BulletTime_on = true;
  Game::BulletTime = 0.9f;
}

void Hit_Obj::step() {
  if (IsFixed && !Game::ActionStop && hasPassed(Fixed_Timer, Fixed_TimerMax)) forgetHits();
  if (Game::IsReactionTime_CD >= 1) IsReactionTime = true;
  if (Game::IsReactionTime_on || Game::InstantaneousReaction_Useing) warnPlayer();
  if (!IsInWater) return;
  if (std::exchange(IsInWater_Check, false)) {
    IsInWater_CheckTimer = 0;
  } else if (hasPassed(IsInWater_CheckTimer, 0.5f)) {
    Hit_on();
  }
}

// The reaction skills slow time for a heavy shot that is about to hit the player, and show its path.
void Hit_Obj::warnPlayer() {
  const Object& self = object();
  if (Hit_TipLine_obj || (self.tag() != Tag::NpcHit && self.tag() != Tag::AllHit)) return;
  const int* strength = strengthOf(self);
  if (!strength) return;
  const Vec2 toPlayer = Game::Player_Pos - self.place();

  const bool canReact =
      Game::IsReactionTime_on && !IsReactionTime && !Game::Dead && !Game::Player_State_Inaction && !Game::BulletTime_on;
  if (canReact && *strength > 9 && length(toPlayer) <= 5 && isWithinAngle(toPlayer, self.up(), 20)) {
    IsReactionTime = Game::IsReactionTiming = Game::BulletTime_on = true;
    Game::IsReactionTime_CD = 5;
    Game::BulletTime = 0.1f;
    showPath();
  } else if (Game::InstantaneousReaction_Useing && *strength > 4 && length(toPlayer) <= 8) {
    showPath();
  }
}

void Hit_Obj::showPath() {
  Object& self = object();
  Object& path = spawnPrefab("Line_SetTag_obj", self.toWorld({0, 1000}));
  path.parent(&self);
  path.get<Line_SetTag>().StartTag_obj = path;
  path.get<Line_SetTag>().EndTag_obj = self;
  if (const auto* collider = self.find<Collider>()) path.get<Line>().width = collider->bounds().width * self.scale().x;
  Hit_TipLine_obj = path;
}

void Hit_Obj::lateFrame() {
  if (Game::InSide_on && !IsOnlyFloor) {
    Start_ToSky = ToSky = false;
  } else {
    ToSky = Start_ToSky || object().find<Buff_EarthquakeUp>();
  }
}

void Hit_Obj::destroyed() {
  if (!IsBaozhaInWater || closing()) return;
  const int splashes = std::min(SmallWater_value, 40);  // an absurd attack must not flood the world with them
  for (int i = 0; i < splashes; ++i) {
    const Vec2 offset = randomOffset(2 * splashes);
    spawnPrefab("baozha_InWater_Chongji_S", object().place() + offset / 7);
  }
}
