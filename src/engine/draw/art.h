#pragma once
// One picture of data/art, rasterised at the sizes at which it is seen.
#include <functional>
#include <future>
#include <string>
#include <vector>

#include "engine/draw/atlas.h"

namespace engine {

class Problems;
struct Livery;

inline constexpr float kUnitsPerArtPixel = 1.5f / 128;

class Art {
 public:
  static Art& named(const std::string& name);  // a missing one is a placeholder; kept to the end
  static bool exists(const std::string& name);
  static void require(Problems&, const std::string& name);  // for validators; no name is fine
  static std::string faultIn(const std::string& svg);       // why it would not look as it is written; mostly empty
  static void releaseAll();
  static void forgetPrepared();  // the repeating pictures that never came into view
  // Pixels of the window for one of the logical screen: pictures are rasterised up to three times as fine.
  static void windowScale(float);

  // With `spreadWork`, no frame waits for a picture that is asked for while a Hurry lives: another thread rasterises
  // it, and until `catchUp` has taken it over it is shown at another fineness, or not at all.
  static void spreadWork(bool on);
  static void catchUp();  // before a frame is drawn
  // Rasterises on all processors what `paint` will want; its first run shows nothing.
  static void prepareFor(const std::function<void()>& paint);
  static int standIns();  // counts how often a picture was not there in time
  struct Hurry {
    Hurry();
    ~Hurry();
  };

  const std::string& name() const { return name_; }
  Vec2 size() const { return size_; }  // of its canvas, in pixels

  // `scale`: pixels of the window for one of the canvas.
  const atlas::Region& region(float scale);
  gpu::Texture repeating(float scale);
  // Begins to rasterise the repeating picture on another thread, so that it is ready when it comes into view.
  void prepareRepeating();

  struct Shadow {
    atlas::Region region;
    Vec2 growth;  // its size over the picture's
  };
  const Shadow& shadow();

 private:
  using Shape = float (*)(Vec2 place, float pixel);
  struct Raster {
    float scale;
    atlas::Region region;
  };
  explicit Art(const std::string& name);
  std::string readSvg() const;
  gpu::Image rasterise(float scale) const;
  gpu::Image rasterise(float scale, const std::string& svg) const;
  void obtain(bool& onItsWay, std::function<gpu::Image()> make, std::function<void(const gpu::Image&)> use);
  gpu::Image rasteriseShadow() const;
  float repeatingScaleFor(float scale) const;
  void dropIfStale();

  std::string name_;
  const std::string* file_ = nullptr;  // none: the placeholder
  Shape shape_ = nullptr;
  const Livery* livery_ = nullptr;
  Vec2 size_{128, 128};
  std::vector<Raster> rasters_;  // coarsest first
  Shadow shadow_;
  int generation_ = 0;
  bool rasterOrdered_ = false, shadowOrdered_ = false, repeatingOrdered_ = false;
  gpu::Texture repeating_ = 0;
  float repeatingScale_ = 0;
  std::future<gpu::Image> prepared_;  // at `repeatingScale_`
};

}  // namespace engine
