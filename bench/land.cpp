#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "engine/draw/canvas.h"
#include "engine/draw/draw.h"
#include "engine/draw/screen.h"
#include "support/stage.h"

namespace {

// A drive from west to east through an area at the usual zoom, with the small map. The time is our own for a frame; the
// counters are those of the worst one. `load` runs from the unread file to the first picture: under 200 ms.
void DrawingOf(benchmark::State& state, const char* name, float halfWidth, float y) {
  constexpr int kFrames = 60;
  screen::open(false);
  screen::measureOverdraw(true);
  Object& camera = spawn("{camera: {}}", {-halfWidth, y});
  const Camera& map = spawn("{camera: {size: 40, onScreen: false, smallest: 2}}").get<Camera>();
  const auto draw = [&] {
    map.object().place(camera.place());
    screen::draw([&] { canvas::view(map, {0, 0, 168, 168}); });
  };
  draw();

  const auto start = std::chrono::steady_clock::now();
  Object& area = spawn(name);
  const std::chrono::duration<double> loading = std::chrono::steady_clock::now() - start;
  draw();
  state.counters["load ms"] = 1000 * (loading.count() + screen::statistics().ownSeconds);

  screen::Statistics worst;
  for (auto _ : state) {
    camera.move({2 * halfWidth / kFrames, 0});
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

#define AREA(name, halfWidth, y)                          \
  BENCHMARK_CAPTURE(DrawingOf, name, #name, halfWidth, y) \
      ->UseManualTime()                                   \
      ->Iterations(60)                                    \
      ->Unit(benchmark::kMillisecond)
AREA(Scene_Start, 26, 0);
AREA(Scene_Lado, 46, -13);
AREA(Scene_Lado_inRoom, 12, 4);
AREA(Scene_Lado_AntB1F, 26, 18);
AREA(Scene_Lado_AntB2F, 24, -4);
AREA(Scene_Lado_North1, 46, 22);

}  // namespace
