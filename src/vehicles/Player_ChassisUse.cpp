#include "vehicles/Player_ChassisUse.h"

#include <algorithm>

#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "engine/draw/art.h"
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

// A piece with a painter has a picture of its own for every colour; the others get a livery.
void Player_ChassisUse::paint(const std::string& colour) {
  Paint = colour;
  const auto spray = [&](const Ref<Object>& piece, const char* state, const std::string& art) {
    if (!piece) return;
    if (Animator* painter = piece->find<Animator>()) return painter->play(Paint + state);
    piece->get<Sprite>().art = Paint == kFactoryPaint ? art : join(art.substr(0, art.find('+')), '+', Paint);
  };
  spray(Top_obj, "_Top", Top_art);
  spray(Di_obj, "_Di", Di_art);
}

void Player_ChassisUse::rememberFactoryLook() {
  if (Top_obj) Top_art = Top_obj->get<Sprite>().art;
  if (Di_obj) Di_art = Di_obj->get<Sprite>().art;
}

void Player_ChassisUse::validate(Problems& problems) {
  for (const std::vector<std::string>& pictures : Skin)
    for (const std::string& picture : pictures) Art::require(problems, picture);
}

void Player_ChassisUse::play(const std::string& state) {
  if (Animator* animator = object().find<Animator>()) animator->play(state);
}

void Player_ChassisUse::deploy(const Player& tank) {
  const bool wanted = Game::Player_Sniper && tank.isDriven();
  if (!Supports_an || wanted == Deployed) return;
  Deployed = wanted;
  Supports_an->play(Deployed ? Supports_out : Supports_in);
  if (Deployed) ShakeCamera::tremble(100);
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

  const std::string colour = Paint;
  paint(kFactoryPaint);

  // The animators first: one that lets go of its frames puts the old picture back.
  const auto& animators = Skin_Animator[Skin_Animator[SkinID].empty() ? 0 : SkinID];
  for (std::size_t i = 0; i < std::min(Skin_UseAnimator.size(), animators.size()); ++i)
    Skin_UseAnimator[i]->takeStatesOf(*animators[i]);

  const auto& pictures = Skin[Skin[SkinID].empty() ? 0 : SkinID];
  for (std::size_t i = 0; i < std::min(Skin_Use.size(), pictures.size()); ++i) Skin_Use[i]->art = pictures[i];
  rememberFactoryLook();
  paint(colour);
}
