#pragma once
// Turns shapes of the world, or of the logical screen, into quads of the window.
#include <span>

#include "engine/draw/art.h"

namespace engine {

class Camera;
struct Material;

// A rectangle that may be turned or mirrored: its middle, and the ways from there to its right and its top edge.
struct Frame {
  Vec2 centre, right, up;

  static Frame of(Vec2 centre, Vec2 size, float angle);
};

// One cross-section of a band.
struct Rib {
  Vec2 place;
  float width;
  Color colour;
  float along;  // place in the picture: 0 is its left edge, 1 its right
};

class Painter {
 public:
  // `window`: the pixels that the camera's view, or the logical screen, is to fill.
  Painter(const Camera& camera, Rect window);
  explicit Painter(Rect window);

  // Everything the camera sees, far to near.
  static void paintView(const Camera&, Rect window);
  // The logical screen of the frame being drawn.
  static Painter& canvas();

  const Camera& camera() const { return *camera_; }
  float scale() const { return scale_; }  // pixels a unit
  Rect bounds() const { return bounds_; }
  bool sees(Vec2 centre, float radius) const {
    return centre.x + radius >= bounds_.x && centre.x - radius <= bounds_.x + bounds_.width &&
           centre.y + radius >= bounds_.y && centre.y - radius <= bounds_.y + bounds_.height;
  }
  Vec2 toPixels(Vec2 place) const { return origin_ + wayInPixels(place - centre_); }
  Vec2 wayInPixels(Vec2 way) const { return xAxis_ * way.x + yAxis_ * way.y; }
  Rect toPixels(Rect box) const;  // of the logical screen

  void picture(Art&, const Frame&, Color, bool additive = false);
  void repeated(Art&, const Frame&, const Material&, Color, bool additive);
  void shadow(Art&, const Frame&, float fall, float alpha);
  // `repeats`: `along` may leave 0 to 1.
  void band(Art&, std::span<const Rib>, bool repeats, bool additive);
  void fill(const atlas::Region&, const Frame&, gpu::Tint);

 private:
  float scaleFor(const Art&, const Frame&) const;

  const Camera* camera_ = nullptr;
  Vec2 centre_, origin_, xAxis_, yAxis_;
  float scale_;
  Rect bounds_;
};

}  // namespace engine
