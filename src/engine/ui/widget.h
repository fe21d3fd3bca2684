#pragma once
// Panels, and the widgets that only show something. Places are pixels of the logical screen, with y up;
// the place of an outermost panel counts from the middle of the screen.
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/text.h"
#include "engine/object.h"

namespace engine {
class Camera;
}

namespace engine::ui {

// Where and how a widget stands on the screen in this frame.
struct Placement {
  Rect box;  // from the top left of the screen, y down
  Rect clip;
  float scale = 1, angle = 0, alpha = 1;

  Color faded(Color colour) const { return colour.withAlpha(colour.a * alpha); }
  // A box around a point given from the widget's middle, y up.
  Rect part(Vec2 centre, Vec2 size) const {
    return Rect::around(box.centre() + Vec2{centre.x, -centre.y} * scale, size * scale);
  }
};

inline constexpr Color kTextColour = Color::rgb(0xF3E6C8);
inline constexpr float kLegibleOnTheSkin = 0.58f;  // darker colour tags are paled to this lightness

class Widget : public Component {
 public:
  Vec2 size{100, 100};
  Vec2 pivot{0.5f, 0.5f};  // the point of the box that lies on the object's place; [0, 1] is the top left
  Vec2 stretch;            // [1, 1]: it grows by as much as the screen is wider and higher than the layout
  Color colour;
  bool blocks = false;  // presses on it reach nothing behind it

  void fields(Fields& f) override;

  // The rest is between the toolkit and its widgets.
  virtual Rect bounds() const;  // around the object's place, y up
  virtual void draw(const Placement&) {}
  virtual void drawOverChildren(const Placement&) {}
  virtual void listTexts(std::vector<std::string>&) const {}
  virtual bool isControl() const { return false; }
  virtual bool catches(const Placement& at, Vec2 point) const {
    return (blocks || isControl()) && at.box.contains(point);
  }
  virtual void hover(bool /*over*/) {}
  virtual void pointerDown(const Placement&, Vec2 /*point*/) {}
  virtual void pointerHeld(const Placement&, Vec2 /*point*/) {}
  virtual void pointerUp(bool /*inside*/) {}
};

// The root of everything that is drawn in the interface, or a group within it.
class Panel final : public Widget {
 public:
  int depth = 0;    // higher ones lie on top; 0: that of the panel it stands in
  float alpha = 1;  // of everything in it; at 0 it also takes no presses
  float shade = 0;  // darkens all that lies behind it; above 0, no press gets past it
  bool clips = false;
  bool covers = false;  // the widgets behind it are left out altogether
  Vec2 hold;            // the edges that it keeps its distance from: [-1, 1] is the top left, 0 the middle
  bool fills = false;   // enlarged, with all in it, until the layout leaves no margin: for whole pictures

  Panel() { size = {1280, 720}; }
  int shownDepth() const;

  void fields(Fields& f) override;
  void enabled() override;
  void disabled() override;
  void draw(const Placement&) override;
  bool catches(const Placement&, Vec2) const override { return shade > 0 || blocks; }

  static const std::vector<Ref<Panel>>& running();  // in the order in which they appeared
};

class Image final : public Widget {
 public:
  enum class Fill { FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };

  std::string art;   // empty: nothing; "square" is plain white
  float border = 0;  // so many pixels of the picture's rim are not stretched
  float amount = 1;  // the share that is drawn
  Fill fill = Fill::FromLeft;
  bool late = false;  // it may appear a few frames late, so that none waits for it: for large pictures, or many

  void fields(Fields& f) override;
  void validate(Problems&) override;
  void draw(const Placement&) override;
};

// A text that is too long for its box is set smaller. With a height of 0 it grows down from its place instead.
class Label final : public Widget {
 public:
  enum class Anchor { Top, Middle, Bottom };

  std::string text;
  float font = 22;
  Align align = Align::Centre;
  Anchor anchor = Anchor::Middle;
  bool bold = false;
  float outline = 0;  // for texts that stand before the world
  float lineHeight = 1.3f;

  Label();
  void fields(Fields& f) override;
  Rect bounds() const override;
  void draw(const Placement&) override;
  void listTexts(std::vector<std::string>&) const override;

 private:
  TextStyle style() const;
};

// `colour` tints the filling.
class Bar final : public Widget {
 public:
  float value = 1;  // 0 to 1
  std::string art, fillArt;
  float inset = 2;      // between track and filling
  bool glides = false;  // the filling follows the value smoothly, and a loss lingers as a pale strip

  void fields(Fields& f) override;
  void validate(Problems&) override;
  void enabled() override { shown_ = -1; }
  void draw(const Placement&) override;

 private:
  float shown_ = -1;
  double drawnAt_ = 0;
};

// A window that shows what a camera sees.
class CameraView final : public Widget {
 public:
  Ref<Object> camera;
  bool still = false;  // a photograph, taken when it appears or its camera moves: for wide views of a paused world

  void fields(Fields& f) override;
  void enabled() override { takenFrom_.reset(); }
  void draw(const Placement&) override;

 private:
  std::optional<Vec2> takenFrom_;
};

}  // namespace engine::ui
