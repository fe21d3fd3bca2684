#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/range.h"
#include "measure.h"
#include "support/allocations.h"

// One frame of a battle between two lines of so many units, each with five shots in the air. More units
// cost no more each.
static void Battle(benchmark::State& state) {
  constexpr float kGap = 20, kSpeed = 12;
  constexpr int kReload = 20;  // frames
  const int perSide = int(state.range(0));
  Range range;
  spawn("{tag: Land, layer: 2, collider: {box: [100, 2000], trigger: true}}");

  struct Gunner {
    Ref<Find_TagObj> finder;
    Ref<Object> shot;
  };
  std::vector<Gunner> gunners;
  for (int i = 0; i < 2 * perSide; ++i) {
    const std::string& side = i % 2 ? Side::Npc : Side::Apc;
    Object& unit =
        Range::unit(side, {i % 2 ? kGap : 0, float(i) * 1.1f + float(i % 2) * 0.4f}, {.health = 1'000'000'000})
            .object();
    auto& finder = unit.add<Find_TagObj>();
    finder.Input(oppositeSide(side), 40);
    Object& shot = ownTemplate(load("bullet"), finder);
    shot.get<Hit_Obj>().Input(unit, side, nullptr, false, 100, 30, false, false, false, 0);
    shot.get<Bullet_Fly>().Input(side, false, false, 0, kSpeed, 30, false);
    gunners.push_back({finder, shot});
  }

  std::size_t frame = 0;
  const auto fight = [&] {
    for (std::size_t i = frame++ % kReload; i < gunners.size(); i += kReload) {
      const Find_TagObj& finder = *gunners[i].finder;
      const Vec2 place = finder.object().place();
      if (finder.Tag_obj) instantiate(*gunners[i].shot, place, heading(place, finder.Tag_obj->place()));
    }
    runFrames(1);
  };
  for (int i = 0; i < 240; ++i) fight();
  const std::size_t asked = allocations();
  measureFight(state, fight);
  state.counters["allocations a shot"] =
      double(allocations() - asked) / double(state.iterations() * gunners.size() / kReload);
  state.counters["shots"] = Range::count("bullet");
}
BENCHMARK(Battle)->Arg(25)->Arg(100)->Arg(400)->Iterations(600)->Unit(benchmark::kMillisecond);
