#pragma once
// What arranges and scrolls the children of an object.
#include <string>

#include "engine/ui/widget.h"

namespace engine::ui {

// Puts the active children of its object in rows, by itself, whenever they are shown.
class Grid final : public Component {
 public:
  Vec2 cell{100, 100};  // a height of 0 makes it a table: each row is as high as its tallest widget
  Vec2 gap;
  int columns = 1;      // 0: all in one row
  Vec2 pivot{0.5f, 1};  // the point of the whole block that lies on the object's place

  void reposition();  // only needed to read the children's places at once
  void fields(Fields& f) override;
};

// Shows its object's children through its box and lets the player drag or wheel them up and down.
// The children's places count from the middle of its top edge.
class ScrollView final : public Widget {
 public:
  float offset = 0;   // how far it is scrolled down
  std::string thumb;  // picture of the mark that shows where

  void toTop() { offset = speed_ = 0; }
  void scrollBy(float pixels);

  void fields(Fields& f) override;
  void lateFrame() override;
  void drawOverChildren(const Placement&) override;
  bool catches(const Placement& at, Vec2 point) const override { return at.box.contains(point); }
  void pointerDown(const Placement&, Vec2 point) override;
  void pointerHeld(const Placement&, Vec2 point) override;
  void pointerUp(bool) override { held_ = false; }

  void measure();  // finds how far its children reach, and stays within them
  bool canScroll() const { return range_ > 0; }

 private:
  float range_ = 0, speed_ = 0, fingerY_ = 0;
  bool held_ = false;
};

}  // namespace engine::ui
