// The HUD in a fight, with a popup open, has half a millisecond a frame.
#include <benchmark/benchmark.h>

#include <chrono>

#include "combat/hit/RoleAttributes.h"
#include "engine/draw/screen.h"
#include "engine/ui/interface.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "support/stage.h"

namespace {

// Everything the interface does in a frame, down to the triangles it hands to the graphics driver.
void HudFrame(benchmark::State& state) {
  if (!screen::isOpen()) screen::open(false);
  Object& main = spawn("{UI_All: {}, UI_fire: {}}");
  Object& units = createObject("Units");
  runFrames(2);
  for (int i = 0; i < 100; ++i) {
    Object& unit = createObject("Unit", &units);
    unit.add<RoleAttributes>().enable(false);
    UI_fire::Tip_otherTagHp(unit);
  }
  ui::show(UI_fire::Camera_Tag->root(), "Common");
  instantiateIn(load("playing_tank_skill"), units);
  UI_All::OpenOrClose_UI(UI_All::ItemsBuy, true);

  runFrames(1);
  screen::draw(ui::draw);  // fonts are opened once
  for (auto _ : state) {
    UI_fire::ViewNpcStateTip("巨蚁", "Npc_0", 17, 40, "Red", "普通", "生物", true, true);
    const auto begun = std::chrono::steady_clock::now();
    runFrames(1);
    const std::chrono::duration<double> logic = std::chrono::steady_clock::now() - begun;
    screen::draw(ui::draw);
    state.SetIterationTime(logic.count() + screen::statistics().ownSeconds);
  }
  destroy(main);
  destroy(units);
  runFrames(1);
}
BENCHMARK(HudFrame)->UseManualTime()->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
