#pragma once
#include <string>

#include "engine/draw/sprite.h"

namespace engine {

// A lamp. It shows only where a Darkness lies, so by day it may stay switched on.
class Light : public Drawable {
 public:
  float radius = 4;
  Color colour{1, 0.85f, 0.6f, 1};  // alpha is its strength
  bool cone = false;                // a headlight: shines `radius` far along the object's up
  float flicker = 0;                // 0 to 1

  void fields(Fields& f) override;
  bool inView(const Painter&) const override { return false; }
  void paint(Painter&) override {}
  void shine(Painter& painter) override { cast(painter, 1, false); }
  void glow(Painter& painter, float strength);

 private:
  void cast(Painter& painter, float strength, bool additive);
};

// Darkens everything behind it, over the whole view, except where lights shine.
// It is as strong as the alpha of its `colour`; with `deepestAt`, it is whole at that alpha and falls early.
class Darkness : public Sprite {
 public:
  Color tint{0.02f, 0.05f, 0.22f, 1};  // what white becomes at full strength
  float clear = 0;                     // radius round the object that stays bright: a limited view
  Color sight{1, 1, 1, 1};             // how bright; below white, lamps matter there too
  float deepestAt = 0;
  Color haze{0, 0, 0, 1};  // laid over the dark: it turns warm ground cold, which no tint can
  float glow = 0;          // how much of their own colour the lights lay over what they show

  void fields(Fields& f) override;
  bool inView(const Painter&) const override { return colour.a > 0; }
  void paint(Painter& painter) override;
};

}  // namespace engine
