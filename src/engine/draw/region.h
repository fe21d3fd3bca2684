#pragma once
#include <array>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/object.h"

namespace engine {

// A part of the land: a meadow, a road, the rock round a cave. Surfaces paint it, scatters grow on it, and it may
// be solid. It is the union of its shapes, and stays where it was created.
class Region : public Component {
 public:
  using Points = std::vector<Vec2>;
  struct Circle {
    Vec2 centre;
    float radius = 1;
    void fields(Fields& f);
  };

  std::vector<Points> outlines;
  std::vector<Points> paths;
  std::vector<Circle> circles;
  float width = 1;       // of the paths
  int rounding = 0;      // how often the corners of outlines and paths are cut
  float ragged = 0;      // how far their points stray, in units
  bool outside = false;  // everything but the shapes; without shapes: everywhere
  float patches = 0;     // only blotches of about this size,
  float share = 0.5f;    // which cover so much
  int seed = 0;
  std::vector<Ref<Region>> without;
  float margin = 0;    // kept free round those
  bool solid = false;  // walls along the outlines and paths

  void fields(Fields& f) override;
  void created() override;

  int localSeed();  // `seed` joined with that of the area: for blotches and scatters, never for the shapes
  // How deep inside a place lies; negative outside. Exact only near the edge.
  float depthAt(Vec2 place);
  float depthAtCorner(int x, int y);  // the same for whole numbers, and faster
  bool excludes(Vec2 place) const;    // it lies in one of `without`
  // The part of `box` that lies no farther than `reach` from the region, roughly; its size is negative when none does.
  Rect overlap(Rect box, float reach);
  // The outlines, closed, and the paths, as they lie in the world.
  const std::vector<Points>& lines();

 private:
  static constexpr int kChunk = 8;
  using Chunk = std::array<float, kChunk * kChunk>;
  Points shaped(Points, bool closed, Dice&) const;
  void measure(Chunk&, int left, int bottom);

  std::vector<Points> lines_;
  std::optional<Rect> bounds_;
  std::optional<int> localSeed_;
  std::unordered_map<std::int64_t, Chunk> chunks_;
  std::int64_t lastKey_ = 0;
  const Chunk* last_ = nullptr;
};

// A number below a million, drawn from the name of the object's root: the same all over one area.
int areaSeed(Object&);
// Between 0 and 1: the same for the same numbers, and smooth between whole ones.
float hashed(int x, int y, int seed);
float noise(Vec2 place, int seed);

}  // namespace engine
