// Tints, shadows, the map marker and whatever else a unit wears.
#include <algorithm>

#include "areas/objects/Scene_Catch_obj.h"
#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Pacing.h"
#include "core/view/VisualEffects.h"

namespace {

constexpr float kFlashSeconds = 0.07f;
constexpr float kFlashRest = 0.4f;  // without a hit before the next flash: a burst lights its victim up once

float widthOf(const Sprite& picture) {
  const Vec2 size = scaled(picture.extent(), picture.object().scale());
  return std::max(size.x, size.y);
}

// A copy of the template that shows the same picture, just behind it.
Object& echo(std::string_view name, const Sprite& picture, float scale) {
  const Object& original = picture.object();
  Object& copy = spawnPrefab(name, original.place(), original.angle());
  copy.get<Sprite>().showSameAs(picture);
  copy.localScale(original.scale() * scale);
  copy.depth(original.depth() + 1);
  return copy;
}

// A picture that has a shadow of its own needs no second one.
void castShadow(const Sprite& picture, Ref<Object>& shadow, bool make, bool shown, int bodySize) {
  if (!shadow) {
    if (!make || picture.shadow > 0) return;
    shadow = echo("Shadow_obj", picture, 0.9f);
    shadow->parent(&picture.object());
  }
  shadow->activate(shown);
  if (!shown) return;
  shadow->place(picture.object().place() - Vec2{0, 0.03f * float(bodySize)});
  Sprite& shade = shadow->get<Sprite>();
  shade.showSameAs(picture);
  shade.colour.a = 0.2f * picture.colour.a;
}

}  // namespace

void RoleAttributes::findPictures() {
  Sprite* own = object().find<Sprite>();
  if (own && Sprite_all.empty()) Sprite_all.resize(1);
  if (own && !Sprite_all[0]) Sprite_all[0] = own;
  if (Sprite_all.empty()) {
    // A unit made of parts: all that keep their own colours, the biggest first.
    object().eachBelow<Sprite>([this](Sprite& part) {
      if (part.additive || part.art.empty() || part.colour != Color{} || !part.object().isActive()) return;
      Sprite_all.push_back(part);
      if (widthOf(part) >= widthOf(*Sprite_all[0])) std::swap(Sprite_all.front(), Sprite_all.back());
    });
  }
  if (!Sprite_Shadow) Sprite_Shadow = own ? own : mainPicture();
  if (!mainPicture()) return;

  Sprite_Color = Sprite_Color_default = mainPicture()->colour;
  const Color base = Sprite_Color_default.withAlpha(1);
  for (Color* tint :
       {&Sprite_Color_behit, &Sprite_Color_red, &Sprite_Color_blue, &Sprite_Color_grey, &Sprite_Color_purple})
    *tint = *tint * base;
}

void RoleAttributes::Sprite_Set(Ref<Sprite> sprite) {
  const auto slot = std::ranges::find_if(Sprite_all, [&](const Ref<Sprite>& held) { return !held || held == sprite; });
  if (slot == Sprite_all.end()) {
    Sprite_all.push_back(sprite);
  } else {
    *slot = sprite;
  }
}

void RoleAttributes::Sprite_ReTurn(Color color, float timer) {
  if (!hasStarted()) return;  // its own colour has not been noted yet
  Sprite_timer = timer;
  Sprite_Color = color.withAlpha(Sprite_Alpha);
  for (const Ref<Sprite>& picture : Sprite_all) {
    if (!picture) break;
    picture->colour = Sprite_Color;
  }
}

void RoleAttributes::tintHit() {
  if (Sprite_timer <= 0) Sprite_ReTurn(Sprite_Color_behit, 0.1f);
  flashLeft = flashLeft <= -kFlashRest ? kFlashSeconds : std::max(flashLeft, 0.f);
}

void RoleAttributes::flash() {
  if (flashLeft <= -kFlashRest) return;
  const bool wasLit = flashLeft > 0;
  flashLeft -= realFrameTime();
  if (!wasLit) return;
  const float glare = flashLeft > 0 ? 2.2f : 1;
  for (const Ref<Sprite>& picture : Sprite_all) {
    if (!picture) break;
    picture->colour = (Sprite_Color * Color{glare, glare, glare, 1}).withAlpha(picture->colour.a);
  }
}

void RoleAttributes::mirror(const RoleAttributes& whole) {
  Hp = whole.Hp > 0 ? 1 : 0;
  Hp_max = 1;
  const Sprite* theirs = whole.mainPicture();
  if (mainPicture() && theirs && whole.flashLeft <= 0 && mainPicture()->colour != theirs->colour)
    Sprite_ReTurn(theirs->colour, 1);
}

void RoleAttributes::TipType(const std::string& Type) {
  Tip_Type = Type;
  IsNeutral_before = IsNeutral;
  IsHide_before = IsHide;
  IsHideInWater_before = IsHideInWater;
  destroy(std::exchange(Tip_Type_obj, nullptr));
  if (Type != Tag::Npc && Type != Tag::Apc) return;

  const char* marker = IsNeutral ? "map_NpcIsNeutral" : "map_Npc";
  if (IsBoss || IsRare) marker = IsNeutral ? "map_BossIsNeutral" : "map_Boss";
  Tip_Type_obj = spawnPrefab(Type == Tag::Apc ? "map_Apc" : marker, object().place(), object().angle());
  Tip_Type_obj->localScale(float(clamp(BodySize * 12, 15, 50)));
  Tip_Type_obj->parent(&object());
  Tip_Type_obj->activate(!IsHide && !IsHideInWater && CanLock);
}

// Puts an effect over the unit, scaled from the size it is drawn for to that of the unit's body. That is the picture
// which casts the shadow: the first tinted one of a tank may be a gun barrel.
Object& RoleAttributes::wear(std::string_view effect, float effectSize, float ownSize) {
  Object& worn = spawnPrefab(effect, object().place(), object().angle());
  if (const Sprite* picture = Sprite_Shadow ? Sprite_Shadow.get() : mainPicture()) {
    const float size = ownSize > 0 ? ownSize * picture->object().scale().x : widthOf(*picture);
    if (size > 0) worn.localScale(size / effectSize);
  }
  worn.parent(&object());
  worn.localDepth(worn.depth() - 1);
  return worn;
}

void RoleAttributes::showAilments() {
  const std::pair<bool, std::string_view> ailments[] = {
      {Debuff_Fire_on, "sign_burning"},        {Debuff_Poison_on || Debuff_SuperPoison_on, "sign_poisoned"},
      {Debuff_Corrosion_on, "sign_corroding"}, {Debuff_Blood_on, "sign_bleeding"},
      {Debuff_Ice_on, "sign_chilled"},         {Debuff_Sleep_on, "sign_asleep"},
      {Debuff_Dizzy_on, "sign_stunned"},       {Debuff_Confusion_on && GroupingTeamID == 0, "sign_confused"},
  };
  for (std::size_t i = 0; i < ailmentSigns.size(); ++i) {
    const auto& [ails, sign] = ailments[i];
    if (!ails || Hp < 1) {
      destroy(std::exchange(ailmentSigns[i], nullptr));
    } else if (!ailmentSigns[i] && object().isActive()) {
      ailmentSigns[i] = spawnPrefab(sign, object().place());
      ailmentSigns[i]->localScale(0.6f + 0.35f * float(BodySize));
      ailmentSigns[i]->parent(&object());
    }
  }
}

void RoleAttributes::castShadows() {
  const Sprite* picture = Sprite_Shadow.get();
  if (!picture) return;
  Object& self = object();
  const bool grounded = !IsHide && !IsInWater && picture->object().isActive() && !self.find<Buff_EarthquakeUp>();
  auto* handle = self.find<Scene_Catch_obj>();
  if (!handle && grounded && !IsInSky) self.add<Scene_Catch_obj>();
  if (handle && !grounded) handle->Delete_on = true;

  castShadow(*picture, Shadow_obj, !IsInSky, grounded, BodySize);
  if (Sprite_Shadow_other) castShadow(*Sprite_Shadow_other, Shadow_obj_other, !IsInSky, grounded, BodySize);
}

void RoleAttributes::leaveAfterImages() {
  if (hasPassed(Canying_cd, 0.005f)) {
    for (const Ref<Sprite>& picture : {Sprite_Shadow, Sprite_Shadow_other})
      if (picture) echo("Canying_obj", *picture, 0.99f);
  }
  if (hasPassed(Canying_timer, 0.2f)) Canying_on = false;
}

void RoleAttributes::pulseSuperArmour() {
  if (!hasPassed(SuperArmor_cd, 0.2f)) return;
  SuperArmor_value = Hp < 1 ? 0 : SuperArmor_value - 1;
  const Sprite* picture = Sprite_Shadow_other ? Sprite_Shadow_other.get() : Sprite_Shadow.get();
  if (!picture) return;
  SuperArmor_obj_Tag = echo("SuperArmor_obj", *picture, 1.15f);
  SuperArmor_obj_Tag->parent(&picture->object());
  ScaleSet& growth = SuperArmor_obj_Tag->get<ScaleSet>();
  growth.MinToMax = true;
  growth.Speed = 1;
  growth.min_Scale = SuperArmor_obj_Tag->localScale().x;
}
