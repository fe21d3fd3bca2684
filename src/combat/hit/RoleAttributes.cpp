#include "combat/hit/RoleAttributes.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

COMPONENT(RoleAttributes);

namespace {

constexpr float kLightDrag = 3, kLightAngularDrag = 5;  // of the small and living

void moveToLayer(Object& part, int from, int to) {
  if (part.layer() == Layer::Default || part.layer() == from) part.layer(to);
  for (Object* child : part.children()) moveToLayer(*child, from, to);
}

float withFloor(float drag, bool atLeastOne) { return atLeastOne ? std::max(drag, 1.f) : drag > 0 ? drag : 0.1f; }

}  // namespace

void RoleAttributes::fields(Fields& f) {
  f("On", On);
  f("UserType", UserType);
  f("Name", Name);
  f("ID", ID);
  f("IconName", IconName);
  f("ApcID", ApcID);
  f("Job", Job);
  f("IsInvincible", IsInvincible);
  f("IsBoss", IsBoss);
  f("IsRare", IsRare);
  f("IsElite", IsElite);
  f("IsMechanics", IsMechanics);
  f("IsInSky", IsInSky);
  f("IsScene", IsScene);
  f("IsNeutral", IsNeutral);
  f("IsHide", IsHide);
  f("IsHideInWater", IsHideInWater);
  f("HitTag", HitTag);
  f("GroupingTeamID", GroupingTeamID);
  f("BodySize", BodySize);
  f("IsInLandAndWater", IsInLandAndWater);
  f("IsInHumanAndWater", IsInHumanAndWater);
  f("PosOnlyInWater", PosOnlyInWater);
  f("CanToLand", CanToLand);
  f("CanToSky", CanToSky);
  f("CanToInWater", CanToInWater);
  f("Sp", Sp);
  f("Sp_max", Sp_max);
  f("Hp", Hp);
  f("Hp_max", Hp_max);
  f("Mp", Mp);
  f("Mp_max", Mp_max);
  f("HpUp_ByDead", HpUp_ByDead);
  f("Def_value", Def_value);
  f("BeHit_Down_value", BeHit_Down_value);
  f("Miss_value", Miss_value);
  f("Debuff_resist_value", Debuff_resist_value);
  f("SuperCrit_resist", SuperCrit_resist);
  f("IsImmune_Hit", IsImmune_Hit);
  f("IsImmune_Hit_Tip", IsImmune_Hit_Tip);
  f("IsImmune_Debuff", IsImmune_Debuff);
  f("Immune_Debuff_Def", Immune_Debuff_Def);
  f("Immune_Debuff_Engine", Immune_Debuff_Engine);
  f("Immune_Debuff_Move", Immune_Debuff_Move);
  f("Immune_Debuff_Auto", Immune_Debuff_Auto);
  f("Immune_Debuff_Dizzy", Immune_Debuff_Dizzy);
  f("Immune_Debuff_Corrosion", Immune_Debuff_Corrosion);
  f("Immune_Debuff_Poison", Immune_Debuff_Poison);
  f("Immune_Debuff_Fire", Immune_Debuff_Fire);
  f("Immune_Debuff_Blood", Immune_Debuff_Blood);
  f("Immune_Debuff_Ice", Immune_Debuff_Ice);
  f("Immune_Debuff_Emp", Immune_Debuff_Emp);
  f("Immune_Debuff_InIce", Immune_Debuff_InIce);
  f("Buff_MaxList", Buff_MaxList);
  f("Start_DragSetMin", Start_DragSetMin);
  f("IsLoser", IsLoser);
  f("Sprite_all", Sprite_all);
  f("Sprite_size", Sprite_size);
  f("IsAlpha", IsAlpha);
  f("Sprite_Shadow", Sprite_Shadow);
  f("Sprite_Shadow_other", Sprite_Shadow_other);
  f("an_Rot_obj", an_Rot_obj);
  f("CanLock", CanLock);
  f("IsUseTip_On", IsUseTip_On);
  f("IsCanRideUse", IsCanRideUse);
  f("NpcSay_Num", NpcSay_Num);
  f("NpcSay_List", NpcSay_List);
  f("NpcSay_List_ShowName", NpcSay_List_ShowName);
  f("NpcSay_NeedNear", NpcSay_NeedNear);
  f("MistakenHit_Say_on", MistakenHit_Say_on);
  f("MistakenHit_Say_obj", MistakenHit_Say_obj);
  f("IsKeepFight", IsKeepFight);
  f("RemoveTeamHitInFiring", RemoveTeamHitInFiring);
  f("IsBeAllHit", IsBeAllHit);
  f("TagObj", TagObj);
  f("HitValueToTag_Rate", HitValueToTag_Rate);
  f("Dead_obj", Dead_obj);
  f("Reward_on", Reward_on);
}

void RoleAttributes::Input(const std::string& userType, const std::string& name, const std::string& iconName, int hpMax,
                           bool isInvincible, bool isBoss, bool isMechanics, bool isInSky, int bodySize, int defence,
                           int dodge, int flatReduction, int debuffResist, bool immuneDef, bool immuneEngine,
                           bool immuneMove, bool immuneAuto, bool immuneDizzy, bool immuneCorrosion, bool immunePoison,
                           bool immuneBlood, bool immuneIce, bool immuneEmp) {
  UserType = userType;
  if (!TipTag_obj_on && object().inWorld()) {
    TipTag_obj_on = true;
    if (!TagObj && (UserType == UnitKind::Apc || UserType == UnitKind::Npc)) UI_fire::Tip_otherTagHp(object());
    if (!TagObj && UserType == UnitKind::Apc) UI_fire::Tip_otherPos(object(), Name, true, 999);
  }

  Name = name;
  IconName = iconName;
  Hp_max = hpMax;
  if (Hp <= 0) Hp = Hp_max;
  BeHit_Down_value = flatReduction;
  BodySize = bodySize;
  Def_value = defence;
  Miss_value = dodge;
  Debuff_resist_value = debuffResist;
  IsInvincible = isInvincible;
  IsBoss = isBoss;
  IsMechanics = isMechanics;
  IsInSky = isInSky;
  Immune_Debuff_Def = immuneDef;
  Immune_Debuff_Engine = immuneEngine;
  Immune_Debuff_Move = immuneMove;
  Immune_Debuff_Auto = immuneAuto;
  Immune_Debuff_Dizzy = immuneDizzy;
  Immune_Debuff_Corrosion = immuneCorrosion;
  Immune_Debuff_Poison = immunePoison;
  Immune_Debuff_Blood = immuneBlood;
  Immune_Debuff_Ice = immuneIce;
  Immune_Debuff_Emp = immuneEmp;
  RoleAttributes_ReTurn();
  SetLayer(homeLayer());

  if (IsMechanics || BodySize != 1) return;
  Start_LinearDrag = kLightDrag;
  Start_AngularDrag = kLightAngularDrag;
  // The start takes the base drags from the body.
  if (Body* body = dynamicBodyOf(object()); body && !hasStarted()) {
    body->drag = kLightDrag;
    body->angularDrag = kLightAngularDrag;
  }
}

int RoleAttributes::homeLayer() const {
  const int amphibious = IsInHumanAndWater ? Layer::HumanAndWater : IsInLandAndWater ? Layer::LandAndWater : 0;
  if (UserType == UnitKind::Scene) {
    const Body* body = dynamicBodyOf(object());
    if (!body) return Layer::LargeUnit;
    if (amphibious) return amphibious;
    return body->mass > 50 ? Layer::LargeUnit : Layer::SmallUnit;
  }
  if (PosOnlyInWater) return Layer::WaterUnit;
  if (IsInSky) return Layer::Sky;
  if (BodySize <= 1 && !IsMechanics && !IsInLandAndWater) return Layer::SmallUnit;
  return amphibious ? amphibious : Layer::LargeUnit;
}

void RoleAttributes::SetLayer(int layer) { moveToLayer(object(), object().layer(), layer); }

void RoleAttributes::RoleAttributes_ReTurn() {
  if (Sp > 0 || 2 * std::int64_t(Hp) >= Hp_max) {
    Rage_power = 1;
  } else if (3 * std::int64_t(Hp) >= Hp_max) {
    Rage_power = 2;
  } else {
    Rage_power = Game::InNight_on ? 4 : 3;
  }

  const float hardness = Rage_power * (1 + Buff_DefRateUp_Value - Debuff_Def_rateDown);
  Def_all_temp = clampCount(toInt(hardness * (float(Def_value) + float(Buff_DefUp_Value))));
  const float defence = float(Def_all_temp);
  Def_all = Def_all_temp > 0 ? defence / (defence + float(Game::Game_Def)) : 0;
  Def_view = toInt(defence / (Def_SpHp - Def_all) - defence);
  BeHit_Down = clampCount(toInt(hardness * float(BeHit_Down_value)));
  MoveSpeed_rate =
      clamp((1 + Buff_MoveSpeed_rateUp - Debuff_MoveSpeed_rateDown) * (1 - Debuff_Scene_MoveSpeed_rateDown), 0, 10);
  RotSpeed_rate = clamp(1 + Buff_RotSpeed_rateUp, 0, 10);
  State_Inaction = Debuff_Dizzy_on || Debuff_Sleep_on || Debuff_Freeze_on || Debuff_Emp_on;

  Sp = clampCount(Sp);
  Hp_max = std::max(Hp_max, 0);
  if (Hp_max != 0) Hp = clamp(Hp, 0, Hp_max);
  for (float* cooldown : {&Buff_WeaponCD_Value, &Buff_SpecialWeaponCD_Value, &Buff_AuxiliaryDeviceCD_Value})
    *cooldown = clamp(*cooldown, -1, 1);
  for (float* rate : {&Buff_DefRateUp_Value, &Debuff_Def_rateDown, &Buff_MoveSpeed_rateUp, &Debuff_MoveSpeed_rateDown})
    *rate = clamp(*rate, 0, 10);
  Debuff_Scene_MoveSpeed_rateDown = clamp(Debuff_Scene_MoveSpeed_rateDown, 0, 1);
  BodySize = clamp(BodySize, 1, 4);
  Miss_min = clamp(Miss_min, 0, 100);
  Debuff_resist = clamp(toInt(Rage_power * float(Debuff_resist_value)), 0, 100);

  if (ApcID < 1 || ApcID >= Game_Team::ListMax) return;
  Name = Game_Team::Team_ApcName[ApcID];
  ID = Game_Team::Team_ApcID[ApcID];
  IconName = Game_Team::Team_ApcIconName[ApcID];
  Job = Game_Team::Team_ApcJob[ApcID];
}

void RoleAttributes::noteStuck(Object& projectile) {
  const auto free = std::ranges::find(CanHit_Other_obj, Ref<Object>());
  if (free != CanHit_Other_obj.end()) *free = projectile;
}

RoleAttributes* RoleAttributes::host() const {
  RoleAttributes* whole = statsOf(TagObj);
  return whole == this ? nullptr : whole;
}

// When several do the same to it, one line says it for as long as it stands there. Hits and misses count one by one.
void RoleAttributes::say(const std::string& colour, const std::string& text, int lifeLevel) const {
  struct Line {
    Ref<Object> unit;
    std::string text;
    double until;
  };
  static std::vector<Line> shown;
  if (lifeLevel > 0) {
    std::erase_if(shown, [](const Line& line) { return line.until <= gameTime(); });
    const auto isThis = [&](const Line& line) { return line.unit == object() && line.text == text; };
    if (std::ranges::any_of(shown, isThis)) return;
    shown.push_back({object(), text, gameTime() + lifeLevel});
  }
  UI_fire::Tip(colour, text, object().place(), lifeLevel);
}

void RoleAttributes::enabled() {
  if (givenTag.empty()) givenTag = object().tag();
  RoleAttributes_ReTurn();
  MovePos = {};
}

void RoleAttributes::started() {
  if (const Body* body = dynamicBodyOf(object())) {
    Start_LinearDrag = body->drag;
    Start_AngularDrag = body->angularDrag;
  }
  Start_LinearDrag = withFloor(Start_LinearDrag, Start_DragSetMin);
  Start_AngularDrag = withFloor(Start_AngularDrag, Start_DragSetMin);
  Start_localScale = object().localScale();
  SavePos = Game::Null_V3;
  CanHit_Other_obj.resize(30);
  findPictures();
  TipType(object().tag());
}

void RoleAttributes::frame() {
  Object& self = object();
  if (NowScene_obj != Game::Scene_TagObj) {
    enterArea();
  } else if (self.tag() != Tip_Type || IsNeutral != IsNeutral_before || IsHide != IsHide_before ||
             IsHideInWater != IsHideInWater_before) {
    TipType(self.tag());
  }

  if (PosOnlyInWater) {
    if (self.layer() != Layer::WaterUnit) SetLayer(Layer::WaterUnit);
  } else if (IsInSky) {
    if (self.layer() != Layer::Sky) SetLayer(Layer::Sky);
  } else if (self.layer() == Layer::Sky && UserType != UnitKind::Scene) {
    SetLayer(BodySize <= 1 ? Layer::SmallUnit : IsInLandAndWater ? Layer::LandAndWater : Layer::LargeUnit);
  }

  noteSides();
  if (self.depth() != 0 && !TagObj && isFighter()) self.depth(0);
}

bool RoleAttributes::isFighter() const {
  return UserType == UnitKind::Npc || UserType == UnitKind::Apc || UserType == UnitKind::Player;
}

// What it hunts and hits when it is not confused.
void RoleAttributes::noteSides() {
  if (!Start_FindTag.empty()) return;
  const auto* finder = object().find<Find_TagObj>();
  if (!finder) return;
  Start_FindTag = finder->Tag_tagName;
  if (const std::string& own = oppositeSide(Start_FindTag); !own.empty()) Start_HitTag = own;
}

void RoleAttributes::enterArea() {
  NowScene_obj = Game::Scene_TagObj;
  object().localScale(Start_localScale);
  TipType(object().tag());
  MovePos = {};
  forgetGround();
  SavePos = Game::Null_V3;
  IsInIce = false;
  InIce_Forward = {};
  InIce_Value = 0;
}

void RoleAttributes::forgetGround() {
  SavePos_on = false;
  IsInHuman = IsInLand = IsInWater = IsInAirFall = IsStay_SceneAndSceneBian_on = false;
}

void RoleAttributes::disabled() {
  ClearTip();
  Tip_Type.clear();  // so that it gets its map marker back when it returns
  if (closing() || object().isDoomed()) return;
  if (Hp > 0 && !Game::ActionStop) tick(kMostCount);
  tickDrag(kMostCount);
  RoleAttributes_ReTurn();
}

void RoleAttributes::destroyed() { ClearTip(); }
