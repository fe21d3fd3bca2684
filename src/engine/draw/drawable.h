#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/object.h"

namespace engine {

class Painter;

// Whatever a camera can see. Drawn far to near by its object's depth; at equal depth the one
// first switched on lies below, so children cover their parents.
class Drawable : public Component {
 public:
  Drawable() = default;
  Drawable(const Drawable&) = delete;
  ~Drawable() override;

  void enabled() override;
  void disabled() override;

  // A quick test that may err toward yes.
  virtual bool inView(const Painter&) const { return true; }
  virtual void paint(Painter& painter) = 0;
  // Asked by a Darkness: paints the light it gives.
  virtual void shine(Painter&) {}
  // Once a frame, seen or not, for those that ask for it with `advances`.
  virtual void advance(float /*seconds*/) {}

  std::uint64_t serial() const { return serial_; }
  static const std::vector<Drawable*>& all();
  static void advanceAll(float seconds);

 protected:
  virtual bool advances() const { return false; }

 private:
  void withdraw();
  std::uint64_t serial_ = 0;
  int slot_ = -1, advancingSlot_ = -1;
};

// How a picture repeats and scrolls; shared by all sprites and lines that name it.
struct Material {
  Vec2 tiling{1, 1};
  Vec2 offset;
};
Material& material(const std::string& name);

}  // namespace engine
