// A warehouse with 300 items opens within 30 ms and then costs half a millisecond a frame.
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/draw/screen.h"
#include "engine/ui/interface.h"
#include "engine/ui/ui.h"
#include "items/Game_Items.h"
#include "support/stage.h"

namespace {

// The catalogue has fewer items than the bag has entries, so the rest is made up.
void fillBag() {
  if (!screen::isOpen()) screen::open(false);
  Object& catalogue = spawn("{Game_Items: {}}");
  Object& tip = spawn("Panel_3Jqv_Tip");  // the fonts and the skin are in use long before
  runFrames(2);
  screen::draw(ui::draw);
  destroy(catalogue);
  destroy(tip);
  runFrames(1);

  std::vector<std::string> ids;
  for (const std::string& key : plain().keys())
    if (key.starts_with("Items_") && key.ends_with("_name")) ids.push_back(key.substr(0, key.rfind('_')));
  while (ids.size() < Game_Items::ListMax) {
    ids.push_back(join("Items_Scrap", ids.size()));
    plain().setText(ids.back() + "_name", "废铁");
  }
  for (int entry = 0; entry < Game_Items::ListMax; ++entry) {
    plain().setText(Game_Items::listKey(entry), ids[entry]);
    secure().setInt(ids[entry], entry + 1);
  }
}

Object& openPage() { return spawn("{extends: Panel_Items, panel: {depth: 100}}"); }

// A frame that ends with a deed, down to the triangles that are handed to the graphics driver.
template <class Deed>
double secondsOfFrame(Deed last) {
  const auto begun = std::chrono::steady_clock::now();
  runFrames(1);
  last();
  const std::chrono::duration<double> logic = std::chrono::steady_clock::now() - begun;
  screen::draw(ui::draw);
  return logic.count() + screen::statistics().ownSeconds;
}

// The longest frame of an opening in which all buttons are made. The very first also has pictures and glyphs to render.
void WarehouseOpens(benchmark::State& state) {
  fillBag();
  for (auto _ : state) {
    Ref<Object> page;
    double seconds = secondsOfFrame([&] { page = openPage(); });
    for (int frame = 0; frame < 6; ++frame) seconds = std::max(seconds, secondsOfFrame([] {}));
    state.SetIterationTime(seconds);
    state.counters.try_emplace("first_ms", seconds * 1000);
    destroy(page);
    runFrames(1);
  }
}
BENCHMARK(WarehouseOpens)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

void WarehouseFrame(benchmark::State& state) {
  fillBag();
  Object& page = openPage();
  runFrames(6);
  secondsOfFrame([] {});
  for (auto _ : state) state.SetIterationTime(secondsOfFrame([] {}));
  destroy(page);
  runFrames(1);
}
BENCHMARK(WarehouseFrame)->UseManualTime()->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
