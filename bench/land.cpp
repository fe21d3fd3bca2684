#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "engine/draw/canvas.h"
#include "engine/draw/draw.h"
#include "engine/draw/screen.h"
#include "support/stage.h"

namespace {

constexpr int kFrames = 60;

// From the westernmost picture to the easternmost, at the height round which they gather.
std::pair<Vec2, Vec2> wayThrough(const Object& area) {
  float west = 0, east = 0, heights = 0, count = 0;
  area.eachBelow<Sprite>([&](const Sprite& sprite) {
    const Vec2 place = sprite.object().place();
    west = std::min(west, place.x);
    east = std::max(east, place.x);
    heights += place.y;
    ++count;
  });
  const float y = heights / std::max(count, 1.f);
  return {{west, y}, {east, y}};
}

// A drive from west to east through an area at the usual zoom, with the small map. The time is our own for a frame; the
// counters are those of the worst one. `load` runs from the unread file to the first picture.
void DrawingOf(benchmark::State& state, const std::string& name) {
  screen::open(false);
  screen::measureOverdraw(true);
  Object& camera = spawn("{camera: {}}");
  const Camera& map = spawn("{camera: {size: 40, onScreen: false, smallest: 2}}").get<Camera>();
  const auto draw = [&] {
    map.object().place(camera.place());
    screen::draw([&] { canvas::view(map, {0, 0, 168, 168}); });
  };
  draw();

  const auto start = std::chrono::steady_clock::now();
  Object& area = spawn(name);
  const std::chrono::duration<double> loading = std::chrono::steady_clock::now() - start;
  const auto [from, to] = wayThrough(area);
  camera.place(from);
  draw();
  state.counters["load ms"] = 1000 * (loading.count() + screen::statistics().ownSeconds);

  const Vec2 step = (to - from) / kFrames;
  for (int i = 0; i < kFrames; ++i) {  // in play the pictures are made ahead, on another thread
    camera.move(step);
    draw();
  }
  camera.place(from);
  screen::Statistics worst;
  for (auto _ : state) {
    camera.move(step);
    Drawable::advanceAll(kStepTime);
    draw();
    screen::present();
    const screen::Statistics& frame = screen::statistics();
    state.SetIterationTime(frame.ownSeconds);
    worst = {std::max(worst.drawCalls, frame.drawCalls), std::max(worst.triangles, frame.triangles),
             std::max(worst.overdraw, frame.overdraw), std::max(worst.ownSeconds, frame.ownSeconds)};
  }
  state.counters["draw calls"] = worst.drawCalls;
  state.counters["overdraw"] = worst.overdraw;
  state.counters["worst ms"] = 1000 * worst.ownSeconds;
  area.activate(false);
  camera.activate(false);
  screen::close();
}

const bool everyAreaIsMeasured = [] {
  for (const std::string& name : dataFilesIn("areas"))
    if (name.starts_with("Scene_"))
      benchmark::RegisterBenchmark(("DrawingOf/" + name).c_str(), DrawingOf, name)
          ->UseManualTime()
          ->Iterations(kFrames)
          ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
