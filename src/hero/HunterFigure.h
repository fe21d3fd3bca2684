#pragma once

#include <string>

#include "engine/draw/draw.h"
#include "engine/engine.h"

// The hunter as he is seen. Legs and trunk are one animator; his arms come in pairs, one for each way to hold a weapon.
// A state such as "Run-Jian" is played by both, and where one of them lacks it, by its first word: "Run".
class HunterFigure : public Component {
 public:
  Ref<Animator> Player_an;  // legs and trunk
  Ref<Object> Grips;        // the pairs of arms, named after the families of animations
  Ref<Object> FreeHands;    // the pair for all that he does without his weapon,
  Ref<Sprite> Slung;        // which then hangs on his back
  Ref<Object> Aura;

  void carry(int weapon, const std::string& family);
  void play(const std::string& state);     // safe to call every step
  void restart(const std::string& state);  // also when it is running
  void flinch();
  void glow(float strength);  // 0 to 1: what he has gathered for a charged attack
  void pace(float speed);

  void fields(Fields& f) override;
  void started() override;
  void frame() override;

 private:
  int weapon_ = 0, steps_ = 0;
  std::string state_;
  Ref<Object> grip, shown;
};
