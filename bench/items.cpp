#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/script.h"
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

// The first start, from the unread tables to the disk.
static void CatalogueRewrite(benchmark::State& state) {
  const std::string folder = makeTemporaryFolder();
  openStores(folder);
  for (auto _ : state) {
    updateCatalogues();
    flushStores();
  }
  state.counters["keys"] = double(plain().keys().size() + secure().keys().size());
  closeStores();
  std::filesystem::remove_all(folder);
}
BENCHMARK(CatalogueRewrite)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);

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
