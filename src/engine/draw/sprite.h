#pragma once
#include <string>

#include "engine/draw/drawable.h"

namespace engine {

class Art;

// A picture at its object's place.
class Sprite : public Drawable {
 public:
  std::string art;           // stem of a file in data/art; empty draws nothing
  float size = 0;            // width in units; 0: the picture's own, 1.5 units for 128 pixels
  float height = 0;          // 0: in proportion
  Vec2 offset;               // of the picture's middle from the object's place, which it turns about
  Color colour{1, 1, 1, 1};  // multiplied in; above 1 brightens
  bool additive = false;     // light instead of paint
  bool flipX = false, flipY = false;
  float shadow = 0;      // how far its shadow falls to the lower right, in units; 0: none
  std::string material;  // see Material
  float fade = 1;        // the animator's own factor on the alpha

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  bool inView(const Painter& painter) const override;
  void paint(Painter& painter) override;

  Vec2 extent() const;  // width and height before the object's scale
  // Takes over picture, size, offset and flips: for shadows and after-images.
  void showSameAs(const Sprite& other);

 private:
  Art& picture() const;
  mutable Art* picture_ = nullptr;
};

}  // namespace engine
