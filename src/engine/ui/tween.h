#pragma once
#include <optional>

#include "engine/object.h"

namespace engine::ui {

// Slides, fades, grows or spins its object between a start and an end, in real time.
// It goes on from where it stands, so it may be told its direction in every frame.
class Tween final : public Component {
 public:
  enum class Style { Once, Loop, PingPong };

  std::optional<Vec2> away;  // at the start the object stands so far from `home`
  std::optional<Vec2> fade;  // alpha at start (x) and end (y): of the object's panel, else of its first widget
  std::optional<Vec2> grow;  // scale at start and end
  std::optional<Vec2> spin;  // angle at start and end
  float seconds = 0.25f;
  Style style = Style::Once;
  bool autoplay = false;  // plays from the start whenever the object appears
  float progress = 0;     // 0 at the start, 1 at the end
  Vec2 home;              // the place at the end: where the object stood when it was created

  void play(bool forward) { heading_ = forward ? 1 : -1; }
  void jump(bool toEnd);
  bool isForward() const { return heading_ > 0 || (heading_ == 0 && progress >= 1); }

  void fields(Fields& f) override;
  void created() override;
  void enabled() override;
  void disabled() override;

  static void advanceAll(float seconds);

 private:
  void advance(float by);
  void apply();
  int heading_ = 0;
};

}  // namespace engine::ui
