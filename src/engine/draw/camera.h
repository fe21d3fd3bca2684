#pragma once
#include <vector>

#include "engine/object.h"

namespace engine {

// Looks straight down on its object's place; the object's angle rolls the view.
class Camera : public Component {
 public:
  float size = 5;          // half the height of the view, in units
  float nearest = -100;    // sees the depths from here
  float farthest = 1000;   // to here
  std::vector<int> only;   // layers it sees; empty: all
  std::vector<int> hides;  // layers it does not
  float widest = 0;        // it draws nearer rather than show more units from side to side: for painted scenes
  Rect viewport;           // empty: the whole screen
  Color background{0.07f, 0.06f, 0.05f, 1};  // alpha 0: drawn over the cameras before it
  int order = 0;                             // higher ones are drawn later
  bool onScreen = true;                      // false: seen only through canvas::view
  float smallest = 0;                        // sprites narrower than so many units are left out: for maps

  Camera() = default;
  Camera(const Camera&) = delete;
  ~Camera() override;
  void fields(Fields& f) override;
  void enabled() override;
  void disabled() override;

  Rect box() const;  // where it stands on the logical screen
  float sizeIn(Rect box) const;
  // Between the logical screen (origin top left, y down) and the world.
  Vec2 toWorld(Vec2 onScreen) const;
  Vec2 toScreen(Vec2 inWorld) const;
  bool sees(const Object& object) const;  // by layer and depth, wherever it stands

  static std::vector<Camera*> shown();  // running and on the screen, in their order
  static Camera* main();                // the first of them, if any
};

// While it runs, it changes the picture of the world; the interface stays as it is.
class ScreenEffect : public Component {
 public:
  float grey = 0;      // 0 to 1
  float blur = 0;      // 0 to 1, streaks away from the middle
  float vignette = 0;  // 0 to 1, darker corners

  ScreenEffect() = default;
  ScreenEffect(const ScreenEffect&) = delete;
  ~ScreenEffect() override;
  void fields(Fields& f) override;
  void enabled() override;
  void disabled() override;

  static const std::vector<ScreenEffect*>& running();
};

}  // namespace engine
