#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/engine.h"

namespace engine {
class Animator;
class Sprite;
}  // namespace engine
class Player;

// The picture of one chassis model on the own tank: hull and turret in their skin, lamps, tracks, and the parts that
// fold out for sniping. Its own animator plays "ToOn" when the hunter gets in and "ToOff" when he leaves.
class Player_ChassisUse : public Component {
 public:
  static constexpr int kSkins = 5;
  static constexpr const char* kFactoryPaint = "Default";

  Ref<Object> Di_obj, Top_obj;  // the hull, and the turret, which moves to the tank's turning ring
  Ref<Object> Light_obj, Track_obj;
  bool TopLight_on = true;
  Vec2 Size{1, 1};  // of what is solid
  int SkinID = 0, UseSkinID = 0;

  std::vector<Vec2> outline() const;
  void show(bool shown);
  void paint(const std::string& colour);
  // Folds its supports out or in, as the sniper mode asks.
  void deploy(const Player& tank);
  virtual void runSpecial(Player& tank);

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void created() override { rememberFactoryLook(); }
  void started() override { applySkin(); }
  void frame() override;

 protected:
  bool Awake = false;  // its state "ToOn" is in force

  void play(const std::string& state);

 private:
  std::vector<Ref<Sprite>> Skin_Use;
  std::array<std::vector<std::string>, kSkins> Skin;  // a picture for each of those
  std::vector<Ref<Animator>> Skin_UseAnimator;
  std::array<std::vector<Ref<Animator>>, kSkins> Skin_Animator;  // whose states each of those takes

  Ref<Animator> Supports_an;
  std::string Supports_out, Supports_in;  // its two states
  bool Deployed = false;

  std::string Paint = kFactoryPaint;
  std::string Di_art, Top_art;  // as they left the factory, in their skin

  void rememberFactoryLook();
  void applySkin();
};
