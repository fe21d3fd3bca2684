#include "vehicles/Player_ChassisUse.h"

#include "core/Game.h"
#include "core/ShakeCamera.h"
#include "engine/draw/draw.h"
#include "items/Player_Chassis.h"
#include "vehicles/Player.h"

COMPONENT(Player_ChassisUse);

void Player_ChassisUse::fields(Fields& f) {
  static constexpr const char* skins[kSkins] = {"Skin_0", "Skin_1", "Skin_2", "Skin_3", "Skin_4"};
  static constexpr const char* animators[kSkins] = {"Skin_Animator_0", "Skin_Animator_1", "Skin_Animator_2",
                                                    "Skin_Animator_3", "Skin_Animator_4"};
  f("Di_obj", Di_obj);
  f("Top_obj", Top_obj);
  f("Light_obj", Light_obj);
  f("Track_obj", Track_obj);
  f("TopLight_on", TopLight_on);
  f("Size", Size);
  f("Supports_an", Supports_an);
  f("Supports_out", Supports_out);
  f("Supports_in", Supports_in);
  f("Skin_Use", Skin_Use);
  f("Skin_UseAnimator", Skin_UseAnimator);
  for (int skin = 0; skin < kSkins; ++skin) {
    f(skins[skin], Skin[skin]);
    f(animators[skin], Skin_Animator[skin]);
  }
}

// A box with its corners cut, so that it glances off what it brushes.
std::vector<Vec2> Player_ChassisUse::outline() const {
  const float x = Size.x / 2, y = Size.y / 2, cut = x * 0.45f;
  return {{x, y - cut},  {x - cut, y},  {cut - x, y},  {-x, y - cut},
          {-x, cut - y}, {cut - x, -y}, {x - cut, -y}, {x, cut - y}};
}

void Player_ChassisUse::show(bool shown) {
  object().activate(shown);
  Top_obj->activate(shown);
  Awake = Deployed = false;
}

void Player_ChassisUse::paint(const std::string& colour) {
  if (Animator* Tank_Top = Top_obj->find<Animator>()) Tank_Top->play(colour + "_Top");
  if (Animator* Tank_Di = Di_obj->find<Animator>()) Tank_Di->play(colour + "_Di");
}

void Player_ChassisUse::play(const std::string& state) {
  if (Animator* animator = object().find<Animator>()) animator->play(state);
}

void Player_ChassisUse::deploy(const Player& tank) {
  const bool wanted = Game::Player_Sniper && tank.isDriven();
  if (!Supports_an || wanted == Deployed) return;
  Deployed = wanted;
  Supports_an->play(Deployed ? Supports_out : Supports_in);
  if (Deployed) ShakeCamera::SetZhendong(true, 100, 1);
}

void Player_ChassisUse::runSpecial(Player& tank) {
  if (Awake == tank.isDriven()) return;
  Awake = !Awake;
  play(Awake ? "ToOn" : "ToOff");
}

void Player_ChassisUse::frame() {
  if (Player_Chassis::Use_Skin != SkinID) applySkin();
}

void Player_ChassisUse::applySkin() {
  SkinID = UseSkinID = Player_Chassis::Use_Skin;
  if (Skin_Use.empty() || SkinID < 0 || SkinID >= kSkins) return;

  // The animators first: one that lets go of its frames puts the old picture back.
  const auto& animators = Skin_Animator[Skin_Animator[SkinID].empty() ? 0 : SkinID];
  for (std::size_t i = 0; i < std::min(Skin_UseAnimator.size(), animators.size()); ++i)
    Skin_UseAnimator[i]->takeStatesOf(*animators[i]);

  const auto& pictures = Skin[Skin[SkinID].empty() ? 0 : SkinID];
  for (std::size_t i = 0; i < std::min(Skin_Use.size(), pictures.size()); ++i) Skin_Use[i]->art = pictures[i];
}
