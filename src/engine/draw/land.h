#pragma once
// What makes a Region visible. Both use the region of their own object, or of the nearest one above it.
#include <string>
#include <vector>

#include "engine/draw/drawable.h"
#include "engine/draw/region.h"

namespace engine {

class Art;

// One coat of a Surface.
struct Coat {
  std::string art = "square";  // a seamless picture, repeated at its own size
  Color colour{1, 1, 1, 1};
  float scale = 1;      // of the picture
  float inset = 0;      // it begins so far inside the region; negative: outside
  float width = 0;      // only a band along that edge; 0: all the rest
  float rough = 0;      // how far the edge frays, in units,
  float grain = 1;      // and the size of its teeth
  float soft = 0;       // width of the fading at the edge
  float mottle = 0.1f;  // lighter and darker clouds that hide the repetition
  float slope = 0;      // width of a rock face along the edge, lit from the upper left
  float height = 0;     // with a slope, a cliff: so much more of its face shows toward the south
  float lift = 0;       // it lies on top of a cliff of this height
  Color rim{0, 0, 0, 0};
  Vec2 shift;  // for shadows
  Vec2 drift;  // units a second: water
  void fields(Fields& f);
};

// Ground, roads, water, cliffs: coats of paint on a region, later ones on top.
class Surface : public Drawable {
 public:
  std::vector<Coat> coats;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void created() override;
  void destroyed() override;
  void paint(Painter& painter) override;
};

// One kind of thing of a Scatter.
struct Growth {
  std::vector<std::string> art;  // one of these
  float every = 3;               // units between two
  float chance = 1;
  bool row = false;        // along the region's outlines and paths, facing along them; else all over it
  float side = 0;          // a row's distance to the left of its line
  float stray = 0;         // and how far each may lie beside its place
  Vec2 within{0, 1000};    // how deep in the region, least and most; not for rows
  float lift = 0;          // they stand on top of a cliff of this height
  float clumps = 0;        // they gather in groups about so far apart
  Vec2 scale{0.8f, 1.2f};  // least and most
  float turn = 180;        // degrees at most, either way
  Color colour{1, 1, 1, 1};
  float shade = 0.1f;  // by how much some are darker
  float shadow = 0;
  float sway = 0;  // degrees, in the wind
  bool additive = false;
  void fields(Fields& f);
};

// Grass, pebbles, trees, fence posts: thousands of pictures without an object. They lie the same at every visit, and
// differently in every area.
class Scatter : public Drawable {
 public:
  std::vector<Growth> growths;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void paint(Painter& painter) override;

 private:
  struct Spot {
    Vec2 place;
    float angle;
    int x, y;  // what its looks are drawn from
  };
  struct Prepared {
    std::vector<Art*> pictures;
    float largest = 0;
    std::vector<Spot> row;
  };
  void prepare(Region& region);
  void paintGrowth(Painter& painter, Region& region, std::size_t index);
  std::vector<Prepared> prepared_;
};

}  // namespace engine
