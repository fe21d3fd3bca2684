/*
 * A still scene of sprites is drawn again and again, and the time reported is the one the screen
 * keeps for its own work. The sprites hang under one stage object, which also carries the camera,
 * so destroying it clears the scene.
 */
#include <benchmark/benchmark.h>

#include "engine/draw/draw.h"
#include "engine/draw/screen.h"
#include "support/stage.h"

namespace {

// 5,000 turned sprites in view. The time is our own, without the graphics driver's: at most 2 ms.
void FiveThousandSprites(benchmark::State& state) {
  screen::open(false);
  Object& stage = spawn("{camera: {}}");
  const char* pictures[] = {"rock_1", "bush_1", "barrel_red", "crate", "soft"};
  Dice dice;
  for (int i = 0; i < 5000; ++i) {
    Object& thing = createObject("Thing", &stage);
    thing.pose({dice.between(-8.5f, 8.5f), dice.between(-4.8f, 4.8f)}, dice.between(0, 360));
    thing.depth(float(dice.whole(-5, 5)));
    Sprite& sprite = thing.add<Sprite>();
    sprite.art = pictures[i % 5];
    sprite.size = 0.4f;
    // Every fifth sprite, the one with the soft picture, is additive: 1,000 of the 5,000,
    // scattered over the same depths as the rest.
    sprite.additive = i % 5 == 4;
  }
  // A first draw outside the loop keeps one-time work out of the measured frames.
  screen::draw({});
  for (auto _ : state) {
    screen::draw({});
    screen::present();
    state.SetIterationTime(screen::statistics().ownSeconds);
  }
  state.counters["draw calls"] = screen::statistics().drawCalls;
  destroy(stage);
  runFrames(1);
}
BENCHMARK(FiveThousandSprites)->UseManualTime()->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace
