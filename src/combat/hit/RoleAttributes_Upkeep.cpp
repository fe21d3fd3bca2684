// What a unit does by itself: once a second, after every frame, and when it touches something.
#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/Apc_NpcSay.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "party/Game_Hunter.h"

void RoleAttributes::step() {
  if (!hasPassed(ReTurnCD, 1)) return;
  SavePos_on = true;
  if (UserType == UnitKind::Npc && !CanLock && Game::TagLock_NpcObj == object()) Game::TagLock_NpcObj = nullptr;
  if (!On) return;

  ReTurn_Buff(1);
  Move_TipOn = IsStay_on = false;
  if (IconName.empty()) IconName = "Npc_0";
  if (UserType == UnitKind::Npc) {
    // A tag that the unit has chosen itself, dead or buried, stays.
    if (object().tag() == Tag::Npc || object().tag() == givenTag) {
      givenTag = Hp >= 1 || TagObj ? Tag::Npc : BodySize >= 3 ? Tag::Scene : Tag::SceneEdge;
      object().tag(givenTag);
    }
    if (Hp < 1) rollBossMaterial();
  }
  Def_SpHp = IsMechanics && UserType == UnitKind::Player && Sp < 1 ? 1.5f : 1;

  if (!IsMechanics) return;
  if (Hp >= 1) {
    destroy(Dead_Fire_obj);
  } else if (BodySize >= 2 && !Dead_Fire_obj) {
    Dead_Fire_obj = spawnPrefab(join("Dead_Fire_obj", BodySize - 1), object().place(), object().angle());
    Dead_Fire_obj->parent(&object());
  }
}

void RoleAttributes::rollBossMaterial() {
  if (!(IsBoss || IsRare) || BodySize < 2 || !Reward_on || GetItems_on) return;
  GetItems_on = true;
  const int might = clamp(Hp_max / 10'000, 0, 10);
  if (randomInt(might, 15) <= 12) return;
  const int count = randomInt(1, Game_Hunter::Skill_AssistItemsGetNum + might / 3 + 1);
  UI_All::tellAfterFight(
      [&] { Game_Items::Get_Items(IsMechanics ? "Items_BossMaterial1" : "Items_BossMaterial2", count, true); });
}

void RoleAttributes::lateFrame() {
  castShadows();
  if (Canying_on) leaveAfterImages();
  if (SuperArmor_value > 0) pulseSuperArmour();
  if (object().tag() == Tag::Apc) showOrders();
  if (const RoleAttributes* whole = host()) mirror(*whole);
  if (const float alpha = IsAlpha ? 0.7f : 1; alpha != Sprite_Alpha) {
    Sprite_Alpha = alpha;
    Sprite_ReTurn(Sprite_Color_default, 0);
  }
  flash();
  rageAtNight();

  if (!Game::ActionStop) {
    offerUse();
    if (IsCanRideUse) offerBoarding();
    slideOnIce();
    lockRotation();
    if (On && Dead_obj && Hp < 1) {
      spawnAt(Dead_obj, object());
      destroy(object());
    }
    if (!AirFall_SceneID.empty() && !UI_fire::ToNextScene_heidi_on && AirFall_SceneID == Game::TagScene_ID) crashLand();
  }
  keepToOwnGround();
  if (!UI_fire::Npc_Hp_on && Game::TagLock_NpcObj == object()) showInTargetBar(Name, UI_fire::Color_Red);
}

void RoleAttributes::rageAtNight() {
  if (!Game::InNight_on && !Rage_InNight) return;
  if (!On || Hp < 1 || UserType != UnitKind::Npc || Game::IsInDream_on) return;
  if (!Game::InNight_on) {
    Rage_InNight = Rage_InNightByHpDown = false;
    return;
  }

  const auto rage = [this](float rate) {
    constexpr float kSeconds = 1200;
    const std::string source = Name + "Rage";
    MoveSpeedUp(rate, kSeconds, source);
    DefRateUp(rate, kSeconds, source);
    AtkRateUp(rate, kSeconds, source);
  };
  if (!Rage_InNight && Game_Hunter::Hunter_lv >= 10) {
    Rage_InNight = true;
    if (oneIn(3)) rage(0.3f);
  }
  if (Rage_InNight && !Rage_InNightByHpDown && (IsBoss || IsRare) && 5 * std::int64_t(Hp) <= Hp_max) {
    Rage_InNightByHpDown = true;
    if (oneIn(3)) HpUp(toInt(float(Hp_max) * (IsMechanics ? 0.3f : 0.03f)));
    if (oneIn(2)) rage(0.5f);
  }
}

// The way it has driven straight ahead comes back as a slide in that direction.
void RoleAttributes::slideOnIce() {
  Body* body = On && IsInIce && !Immune_Debuff_InIce ? dynamicBodyOf(object()) : nullptr;
  if (!body) {
    InIce_Forward = InIce_LastPos = {};
    InIce_SpeedValue = InIce_Value = 0;
    return;
  }

  const Vec2 place = object().place();
  if (InIce_Forward == Vec2{}) {
    InIce_Forward = object().up();
  } else {
    if (InIce_Value > 0 && InIce_SpeedValue > 0) {
      InIce_Value -= 2 * InIce_SpeedValue;
      body->velocity += InIce_Forward * (InIce_SpeedValue * 2.5f);
    } else {
      InIce_Forward = {};
    }
    if (isWithinAngle(InIce_Forward, object().up(), 20) && InIce_LastPos != Vec2{}) {
      InIce_SpeedValue = clamp(distance(InIce_LastPos, place), 0, 10);
      InIce_Value += InIce_SpeedValue;
    }
  }
  InIce_LastPos = place;
}

void RoleAttributes::lockRotation() {
  Body* body = object().find<Body>();
  if (!body || body->freezeRotation || !On || TagObj || UserType == UnitKind::Scene) return;
  if (!hasPassed(FreezeRotation_timer, 0.2f * float(BodySize))) return;
  body->freezeRotation = true;
  body->angularVelocity = 0;
}

void RoleAttributes::crashLand() {
  Object& self = object();
  State_Inaction = true;
  self.turn(500 * frameTime());
  if (!AirFall_on) {
    AirFall_on = true;
    ShakeCamera::quake(30);
    if (auto* old = self.find<Buff_EarthquakeUp>()) destroy(*old);
    self.add<Buff_EarthquakeUp>().Input({.peak = 3, .rise = 1, .startsAtPeak = true});
  }
  if (!hasPassed(AirFall_timer, 2)) return;
  AirFall_on = false;
  AirFall_SceneID.clear();
  Hp = Sp = 0;
  spawnPrefab(BodySize < 3   ? "baozha3D_FeiShi_S"
              : BodySize < 5 ? "baozha3D_FeiShi_M"
                             : "baozha3D_FeiShi_B",
              self.place());
}

void RoleAttributes::keepToOwnGround() {
  Object& self = object();
  if (self.place() == Game::Null_V3 || NowScene_obj != Game::Scene_TagObj || Game::InTown) {
    forgetGround();
    SavePos = {};
    return;
  }
  const bool walks = self.layer() == Layer::SmallUnit || self.layer() == Layer::LargeUnit;
  if (!SavePos_on || !(walks || self.layer() == Layer::WaterUnit)) return;

  const bool atHome = walks ? IsInLand : IsInWater;
  const bool astray = walks ? IsInWater : IsInLand;
  if (atHome && !astray) SavePos = self.place();
  if (!atHome && (astray || IsInSceneBian) && SavePos != Vec2{} && SavePos != Game::Null_V3) self.place(SavePos);
  if (walks && IsInWater && SavePos == Game::Null_V3 && UserType == UnitKind::Npc && dynamicBodyOf(self)) destroy(self);
}

// A beam or a sensor that the unit carries is not the unit itself.
bool RoleAttributes::isOwn(const Contact& contact) const {
  return &contact.own.object() == &object() || !contact.own.trigger();
}

void RoleAttributes::contactBegin(const Contact& contact) {
  contactStay(contact);
  if (Debuff_Fire_timer > 0 && isOwn(contact)) spreadFire(contact.object);
}

void RoleAttributes::contactStay(const Contact& contact) {
  if (!isOwn(contact)) return;
  Object& other = contact.object;
  const std::string& tag = other.tag();
  if (tag == Tag::Land) {
    IsInLand = true;
  } else if (isUnitTag(tag)) {
    if (tag == Tag::Player && Game::Player_obj == other) IsStay_on = true;
    if (IsLoser && Pressure_on && Hp > 0) beCrushedBy(other);
    return;
  } else if (tag == Tag::OnlyHuman) {
    if (BodySize <= 1 && !IsMechanics && !IsInLandAndWater) IsInHuman = true;
  } else if (tag == Tag::Ice) {
    IsInIce = true;
  } else if (tag == Tag::Water) {
    IsInWater = true;
  } else if (tag == Tag::SceneEdge) {
    IsInSceneBian = true;
  } else if (tag == Tag::AirFall) {
    if (!IsInLand && !IsInHuman && !IsInWater) IsInAirFall = true;
  }

  if (IsStay_SceneAndSceneBian_on || !isBlockedBy(tag) || (isSceneTag(tag) && contact.other.trigger())) return;
  IsStay_SceneAndSceneBian_on = !other.find<RoleAttributes>() && !other.find<Apc_NpcSay>();
}

void RoleAttributes::contactEnd(const Contact& contact) {
  if (!isOwn(contact)) return;
  const std::string& tag = contact.object.tag();
  if (tag == Tag::Player) IsStay_on = false;
  if (tag == Tag::Land) IsInLand = false;
  if (tag == Tag::OnlyHuman) IsInHuman = false;
  if (tag == Tag::Water) IsInWater = false;
  if (tag == Tag::Ice) IsInIce = false;
  if (tag == Tag::SceneEdge) IsInSceneBian = false;
  if (tag == Tag::AirFall) IsInAirFall = false;
  if (isBlockedBy(tag)) IsStay_SceneAndSceneBian_on = false;
}

bool RoleAttributes::isBlockedBy(const std::string& tag) const {
  if (tag == Tag::Land) return PosOnlyInWater;
  if (tag == Tag::Water) return !PosOnlyInWater && !IsInLandAndWater && !IsInHumanAndWater;
  if (tag == Tag::OnlyHuman) return object().layer() == Layer::LargeUnit;
  return isSceneTag(tag);
}

void RoleAttributes::beCrushedBy(Object& other) {
  const bool byParty = isPartyTag(other.tag());
  auto* crusher = other.find<RoleAttributes>();
  if (UserType != (byParty ? UnitKind::Npc : UnitKind::Apc)) return;
  if (!crusher || !crusher->IsMechanics || crusher->BodySize <= BodySize) return;
  Hp = 0;
  if (!byParty || !crusher->IsNeutral || !oneIn(2)) return;
  crusher->IsNeutral_Cancel = true;
  crusher->say(UI_fire::Color_White, "！？");
}

void RoleAttributes::spreadFire(Object& other) {
  const std::string& tag = other.tag();
  const bool isAlly = (UserType == UnitKind::Player && tag == Tag::Apc) ||
                      (UserType == UnitKind::Apc && isPartyTag(tag)) || (UserType == UnitKind::Npc && tag == Tag::Npc);
  auto* ally = isAlly ? other.find<RoleAttributes>() : nullptr;
  if (ally && ally->IsInSky == IsInSky && ally->Debuff_Fire_timer <= 0)
    ally->Debuff_Fire(Debuff_Fire_value, Debuff_Fire_timer, false, false, "Fire");
}
