#pragma once
// What must stay fast, and how fast.
#include <benchmark/benchmark.h>

#include <string_view>

struct Aim {
  std::string_view benchmark, counter;  // without a counter: the time, in the benchmark's own unit
  double most;
};

inline constexpr double kMostForAFight = 1.5;  // ms a frame, for every benchmark that is not named here

inline constexpr Aim kAims[] = {
    {"StartToTitle", "", 600},
    {"AreaChange", "", 33},
    {"AreaChange", "ready ms", 150},
    {"PeakMemory", "MB", 300},
    {"QuietAreaByScript", "", 2.4},
    {"DrawingOf", "worst ms", 3},
    {"DrawingOf", "draw calls", 100},
    {"FightAgainstBareBox2D/continuous:0", "ratio", 0.55},
    {"Battle/400", "", 8},
    {"HunterAgainstTwentyAnts", "", 0.5},
    {"PartyAgainstFiftyAnts", "", 1},
    {"ShipFiringEverything", "", 0.3},
    {"GearRace", "", 2},
    {"FrogRaceRunning", "", 2},
    {"HudFrame", "", 0.5},
    {"MenuPage", "", 0.5},
    {"MenuPage", "open_ms", 30},
    {"FiveThousandSprites", "", 2},
    {"WorldUpkeep", "", 0.3},
    {"TankFiringEverything", "", 200},
    {"TankRebuild", "", 2000},
    {"GainAnItem", "", 100},
    {"CatalogueRewrite", "", 50},
    {"CatalogueUpToDate", "", 100'000},
    {"StoreRead", "", 100},
    {"StoreFrameOf200Writes", "", 1},
    {"SaveExport", "", 200},
    {"SaveImport", "", 200},
    {"SaveImportOfAMillionObjects", "", 1000},
};

// Prints the usual table, and below it which aims were missed. The first prints its head for all.
class Judge : public benchmark::ConsoleReporter {
 public:
  explicit Judge(bool isFirst) : ConsoleReporter(OO_None), isFirst_(isFirst) {}

  bool ReportContext(const Context&) override {
    name_field_width_ = 60;
    printed_header_ = !isFirst_;
    return true;
  }

  void ReportRuns(const std::vector<Run>& runs) override {
    ConsoleReporter::ReportRuns(runs);
    for (const Run& run : runs) {
      allHeld &= !run.error_occurred;
      if (!run.error_occurred && (run.run_type == Run::RT_Iteration || run.aggregate_name == "median")) judge(run);
    }
  }
  bool allHeld = true;

 private:
  const bool isFirst_;

  void judge(const Run& run) {
    const std::string name = run.run_name.str();
    const bool isByClock = !run.run_name.time_type.empty();
    const double time = isByClock ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime();
    bool isNamed = false;
    for (const Aim& aim : kAims) {
      if (!(name + '/').starts_with(std::string(aim.benchmark) + '/')) continue;
      isNamed = true;
      check(name, aim, aim.counter.empty() ? time : double(run.counters.at(std::string(aim.counter))));
    }
    if (!isNamed) check(name, {"", "", kMostForAFight}, time);
  }

  void check(const std::string& name, const Aim& aim, double value) {
    if (value <= aim.most) return;
    allHeld = false;
    std::printf("MISSED: %s: %s %.4g, at most %.4g\n", name.c_str(),
                aim.counter.empty() ? "time" : std::string(aim.counter).c_str(), value, aim.most);
  }
};
