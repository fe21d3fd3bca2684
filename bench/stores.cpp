/*
 * Single reads and batches of writes are timed on two stores that hold the same 5,000 keys in a
 * temporary folder. FullStores fills and flushes them before the timing and removes the folder
 * afterwards.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/script.h"
#include "support/stage.h"

namespace {

// As full as a late save, on the disk.
struct FullStores {
  FullStores() {
    openStores(folder);
    for (int i = 0; i < 5000; ++i) {
      keys.push_back(join("Zhupao_", i, "_Durability"));
      plain().setInt(keys.back(), i);
      secure().setInt(keys.back(), i);
    }
    flushStores();
  }
  ~FullStores() {
    closeStores();
    std::filesystem::remove_all(folder);
  }
  std::string folder = makeTemporaryFolder();
  std::vector<std::string> keys;
};

void StoreRead(benchmark::State& state) {
  const FullStores stores;
  std::size_t next = 0;
  // Steps of 7 wrap round: read 714 takes key 4998 and read 715 key 5. As 7 does not divide 5000,
  // every key is read before one comes up again.
  for (auto _ : state) benchmark::DoNotOptimize(secure().getInt(stores.keys[next++ * 7 % stores.keys.size()]));
}

// With the way to the disk.
void StoreFrameOf200Writes(benchmark::State& state) {
  const FullStores stores;
  int value = 10000;
  for (auto _ : state) {
    // Even i write to the secure store and odd i to the plain one, 100 each, up to key 597. Values
    // start above 10000 and keep rising, so no write repeats what is stored.
    for (int i = 0; i < 200; ++i) (i % 2 ? plain() : secure()).setInt(stores.keys[i * 3], ++value);
    flushStores();
  }
}

}  // namespace

BENCHMARK(StoreRead);
BENCHMARK(StoreFrameOf200Writes)->UseRealTime()->Unit(benchmark::kMillisecond);
