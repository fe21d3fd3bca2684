// The benchmarks' entry, and those of the program as a whole: each of them plays in a fresh process.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <sstream>

#include "app/script.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/audio/mixer.h"
#include "engine/draw/screen.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "support/stage.h"

namespace {

// One clock for all processes.
double now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

void play(const std::string& script) {
  if (const std::string failure = runScript(script); !failure.empty()) throw std::runtime_error(failure);
}

void showFrame() {
  loop::draw();
  screen::present();
}

double momentOfTitle() {
  screen::open(false);
  play("start");
  showFrame();
  return now();
}

double timesRealTime() {
  constexpr int kSeconds = 120;
  play("protected Town_Save_Lado 1\nstart world\nuntil area Scene_Lado within 10\nwait 3");
  const double start = now();
  play(join("wait ", kSeconds));
  return kSeconds / (now() - start);
}

double peakMegabytes() {
  audio::listenWithoutDevice();
  momentOfTitle();
  play("start world\nuntil area Scene_Start within 10");
  for (const std::string& arrival : dataFilesIn("arrivals")) {
    const std::string area = "Scene_" + arrival.substr(arrival.find("_To_") + 4);
    if (!Location{area, arrival}.exists()) continue;
    showFrame();
    UI_NpcSay::NpcSay_on = false;
    Game_ToScene::ToScene(area, arrival, kByLand, kArea);
    runSeconds(3);
  }
  showFrame();
  const std::string status = platform::readFile("/proc/self/status").value();
  return std::stod(status.substr(status.find("VmHWM:") + 6)) / 1024;
}

const std::map<std::string, double (*)()> kMeasures = {
    {"title", momentOfTitle}, {"speed", timesRealTime}, {"memory", peakMegabytes}};

[[noreturn]] void measureHere(const std::string& name) {
  const std::string folder = makeTemporaryFolder();
  loop::persistentFolder(folder);
  openStores(folder);
  std::printf("%f\n", kMeasures.at(name)());
  std::fflush(stdout);
  std::filesystem::remove_all(folder);
  _exit(0);
}

double measureApart(benchmark::State& state, const char* name) {
  FILE* output = popen(join("/proc/", getpid(), "/exe --measure ", name).c_str(), "r");
  double result = 0;
  if (!output || std::fscanf(output, "%lf", &result) != 1) state.SkipWithError("the program failed");
  if (output) pclose(output);
  return result;
}

// From the start of the process to the first picture: under 1 s.
void StartToTitle(benchmark::State& state) {
  for (auto _ : state) {
    const double start = now();
    state.SetIterationTime(measureApart(state, "title") - start);
  }
}

// Two minutes in the largest area, stores on the disk: at least 50 times faster than real time.
void QuietAreaByScript(benchmark::State& state) {
  for (auto _ : state) state.counters["times real time"] = measureApart(state, "speed");
}

// The title and every area, drawn and with their music: under 300 MB. A software renderer's textures count too.
void PeakMemory(benchmark::State& state) {
  for (auto _ : state) state.counters["MB"] = measureApart(state, "memory");
}

// A benchmark leaves objects and statics behind that would falsify the next, so each function has a process of its own.
bool runAllApart() {
  std::set<std::string> functions;
  FILE* list = popen(join("/proc/", getpid(), "/exe --benchmark_list_tests").c_str(), "r");
  if (!list) return false;
  for (char name[256]; std::fscanf(list, "%255[^/\n]%*[^\n]", name) == 1; std::fgetc(list)) functions.insert(name);
  pclose(list);

  bool allRan = !functions.empty();
  for (const std::string& function : functions) {
    if (fork() == 0) {
      std::ostringstream machine;  // the same description of it for each
      benchmark::ConsoleReporter table(benchmark::ConsoleReporter::OO_None);
      table.SetErrorStream(&machine);
      benchmark::RunSpecifiedBenchmarks(&table, join('^', function, "(/|$)"));
      std::fflush(nullptr);
      _exit(0);
    }
    if (int status = 0; wait(&status) < 0 || status != 0) {
      std::fprintf(stderr, "%s failed\n", function.c_str());
      allRan = false;
    }
  }
  return allRan;
}

}  // namespace

BENCHMARK(StartToTitle)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(QuietAreaByScript)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK(PeakMemory)->Iterations(1)->Unit(benchmark::kSecond);

int main(int count, char** arguments) {
  if (count == 3 && arguments[1] == std::string_view("--measure")) measureHere(arguments[2]);
  const bool isAll = count == 1;
  benchmark::Initialize(&count, arguments);
  if (isAll) return runAllApart() ? 0 : 1;
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  benchmark::RunSpecifiedBenchmarks();
  benchmark::Shutdown();
}
