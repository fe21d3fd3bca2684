#pragma once

#include <vector>

#include "combat/hit/RoleAttributes.h"

// How a swimmer is drawn: whole on land, faint where the water covers it, and as a shadow when it has dived.
struct Waterline {
  enum class Depth { Dry, Awash, Dived };

  std::vector<Ref<Sprite>> body;  // the pictures that the water covers
  Ref<Object> above;              // what stands out of it, until it dives
  Ref<Object> below;              // what gives it away then
  float shadowAlpha = 0.2f;

  void fields(Fields& f) {
    f("body", body);
    f("above", above);
    f("below", below);
    f("shadowAlpha", shadowAlpha);
  }

  void show(Depth depth, const RoleAttributes& stats) const {
    const bool isDived = depth == Depth::Dived;
    for (const Ref<Sprite>& picture : body) {
      picture->colour = isDived ? Color{0, 0, 0, 1} : stats.Sprite_Color;
      picture->fade = isDived ? shadowAlpha : depth == Depth::Awash ? 0.3f : 1;
    }
    if (above) above->activate(!isDived);
    if (below) below->activate(isDived);
  }
};
