#pragma once
#include <deque>
#include <string>
#include <vector>

#include "engine/draw/drawable.h"

namespace engine {

struct Rib;

// What lines and trails share: a band whose picture runs along it from left to right.
class Ribbon : public Drawable {
 public:
  std::string art;  // empty: plain with smooth edges; "beam": bright core, soft edges
  float width = 0.1f;
  float endWidth = -1;  // negative: as `width`
  Color colour{1, 1, 1, 1};
  Color endColour{1, 1, 1, -1};  // negative alpha: as `colour`
  bool additive = false;
  float tile = 0;        // the picture repeats every so many units; 0: stretched over the whole
  std::string material;  // see Material

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  // The ribs come with their way from the beginning, in units, as `along`.
  void paintBand(Painter& painter, std::vector<Rib>& ribs) const;
  Color lastColour() const { return endColour.a < 0 ? colour : endColour; }
  float lastWidth() const { return endWidth < 0 ? width : endWidth; }
};

// A band through points: beams, ropes, aiming lines.
class Line : public Ribbon {
 public:
  std::vector<Vec2> points;
  bool local = false;  // the points move with the object; else they are places in the world

  void fields(Fields& f) override;
  void paint(Painter& painter) override;
  void between(Vec2 from, Vec2 to) { points = {from, to}; }
};

// A band along the way its object came; the end is the oldest part, and fades unless told otherwise.
class Trail : public Ribbon {
 public:
  float seconds = 0.5f;  // how long a piece stays
  float spacing = 0.15f;
  bool emitting = true;

  void fields(Fields& f) override;
  void disabled() override;
  void paint(Painter& painter) override;
  void advance(float elapsed) override;
  void clear() { marks_.clear(); }

 private:
  struct Mark {
    Vec2 place;
    float born;
    float way;    // travelled up to here
    bool joined;  // to the mark before it
  };
  bool advances() const override { return true; }
  std::deque<Mark> marks_;
  float clock_ = 0;
  bool broken_ = true;
};

}  // namespace engine
