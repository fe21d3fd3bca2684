#pragma once
#include <string>

#include "engine/draw/drawable.h"
#include "engine/draw/text.h"

namespace engine {

// A text that stands in the world: damage numbers, names, signs.
class WorldText : public Drawable {
 public:
  std::string text;
  float size = 0.3f;  // height of a character in units; 0.3 is 22 pixels at the usual zoom
  Color colour{1, 1, 1, 1};
  float outline = 0.09f;  // in sizes
  Color outlineColour{0.1f, 0.07f, 0.05f, 1};
  bool bold = true;
  Align align = Align::Centre;
  float width = 0;  // wraps at so many units; 0: never

  void fields(Fields& f) override;
  bool inView(const Painter& painter) const override;
  void paint(Painter& painter) override;
};

}  // namespace engine
