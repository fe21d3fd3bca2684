#pragma once
// Widgets that take a value from the player.
#include <functional>
#include <string>

#include "engine/ui/widget.h"

namespace engine::ui {

// One line of typed text; Ctrl+V pastes. What it holds is shown as it stands, brackets and all.
class TextInput final : public Widget {
 public:
  std::string text;
  std::string placeholder;
  int limit = 32;  // characters
  float font = 24;
  std::string art;
  bool autoFocus = false;          // takes the keyboard whenever it appears
  std::function<void()> onSubmit;  // the return key

  void focus();
  void blur();
  static TextInput* focused();
  void takeTyping(const Placement&);

  void fields(Fields& f) override;
  void enabled() override;
  void disabled() override { blur(); }
  void draw(const Placement&) override;
  void listTexts(std::vector<std::string>&) const override;
  bool isControl() const override { return true; }
  void pointerDown(const Placement&, Vec2) override { focus(); }

 private:
  void insert(const std::string& typed);
  bool erasing();
  float eraseIn_ = 0;  // s until a held backspace takes the next character
};

// The stick on the screen. There is one at most, so the game speaks to the class. While no finger holds it,
// it follows the pad's left stick.
class Joystick final : public Widget {
 public:
  struct Layout {
    Vec2 offset;
    float zoneRadius, touchSize, deadZone;
  };
  static inline Layout layout{{}, 100, 40, 20};
  static inline bool releaseOnExit = false;  // a finger that leaves the zone lets go

  static Vec2 value();         // y up, at most 1 long; none while it rests or is hidden
  static bool isMoving();      // in every frame in which it is pushed
  static bool justReleased();  // in the frame after the last of those
  static void settle();        // the toolkit's call, once a frame

  std::string art, knob;

  void fields(Fields& f) override;
  void enabled() override;
  void disabled() override;
  Rect bounds() const override;
  void draw(const Placement&) override;
  bool isControl() const override { return true; }
  void pointerDown(const Placement&, Vec2 point) override;
  void pointerHeld(const Placement&, Vec2 point) override;
  void pointerUp(bool) override { held_ = false; }

 private:
  bool held_ = false;
  Vec2 pushed_;  // the finger, in zone radii from the middle
};

}  // namespace engine::ui
