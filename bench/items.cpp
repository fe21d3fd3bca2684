#include <benchmark/benchmark.h>

#include "items/Catalogue.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "items/PartCatalogue.h"

namespace {

void updateCatalogues() {
  for (const parts::Kind kind : parts::Kinds) PartCatalogue::of(kind).update();
  Game_Items::catalogue().update();
  Human_Weapon_all::catalogue().update();
}

}  // namespace

// The first start, with the reading of the tables: under 50 ms.
static void CatalogueRewrite(benchmark::State& state) {
  plain().clear();
  secure().clear();
  for (auto _ : state) updateCatalogues();
  state.counters["keys"] = double(plain().keys().size() + secure().keys().size());
}
BENCHMARK(CatalogueRewrite)->Iterations(1)->Unit(benchmark::kMillisecond);

// Any other start only compares the versions.
static void CatalogueUpToDate(benchmark::State& state) {
  updateCatalogues();
  for (auto _ : state) updateCatalogues();
}
BENCHMARK(CatalogueUpToDate);

// One drop, which tidies the whole bag list.
static void GainAnItem(benchmark::State& state) {
  updateCatalogues();
  for (auto _ : state) Game_Items::Get_Items("Items_Rag", 1, false);
}
BENCHMARK(GainAnItem)->Unit(benchmark::kMicrosecond);
