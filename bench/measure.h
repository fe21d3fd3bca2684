#pragma once
#include <benchmark/benchmark.h>

#include "combat/aim/Sides.h"
#include "core/Game.h"
#include "support/stage.h"

// Every frame of a fight is measured through here. It is an error if time stands still in one of them, or if no shot is
// fired and no blow struck for longer than a boss ever takes breath.
template <class Frame>
void measureFight(benchmark::State& state, Frame frame) {
  constexpr int kLongestLull = 360;  // frames
  int lull = 0;
  std::vector<Object*> hits, before;  // reused, so that the fight's own allocations can be counted
  auto hurt = Game::Dps_behit;
  for (auto _ : state) {
    const double time = gameTime();
    frame();
    hits.clear();
    for (const std::string* tag : {&Tag::ApcHit, &Tag::NpcHit, &Tag::AllHit})
      hits.insert(hits.end(), peekTagged(*tag).begin(), peekTagged(*tag).end());
    lull = hits == before && hurt == Game::Dps_behit ? lull + 1 : 0;
    before.swap(hits);
    hurt = Game::Dps_behit;
    if (gameTime() > time && lull < kLongestLull) continue;
    state.SkipWithError("the fight has ended");
    break;
  }
}

inline void measureFight(benchmark::State& state) {
  measureFight(state, [] { runFrames(1); });
}
