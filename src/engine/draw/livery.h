#pragma once
// Paint for pictures: "hull_2+Blue" is the picture hull_2 in the livery Blue of data/art/liveries.yaml.
// A picture lists its paintwork on its root, the plain tone first: data-paint="#746c8a #c5bcc0 #47404f".
#include <functional>
#include <string>
#include <vector>

#include "engine/draw/gpu.h"
#include "engine/fields.h"

namespace engine {

struct Livery {
  enum class Pattern { Blotches, Stripes };

  std::vector<Color> colours;  // the ground colour, then those of the pattern
  Pattern pattern = Pattern::Blotches;

  void fields(Fields& f);
  static const Livery* named(const std::string& name);

  // `rasterise` draws a picture's text at `scale` pixels for one of its canvas.
  gpu::Image cover(const std::string& svg, float scale,
                   const std::function<gpu::Image(const std::string&)>& rasterise) const;
};

}  // namespace engine
