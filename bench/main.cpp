// The benchmarks' entry, and those of the program as a whole: each of them plays in a fresh process.
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "aims.h"
#include "app/script.h"
#include "areas.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/audio/mixer.h"
#include "engine/draw/screen.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "engine/world_state.h"
#include "hud/UI_fire.h"
#include "menus/UI_2Jqv.h"
#include "support/stage.h"

namespace {

constexpr const char* kList = "--benchmark_list_tests";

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
  screen::spreadWork(true);
  play("start");
  showFrame();
  return now();
}

double secondsForTwoMinutes() {
  play("protected Town_Save_Lado 1\nstart world\nuntil area Scene_Lado within 10\nwait 3");
  const double start = now();
  play("wait 120");
  return now() - start;
}

// Three frames of play to each that is drawn.
void playOn(float seconds) {
  for (int frame = 0; float(frame) < 20 * seconds; ++frame) {
    runFrames(3);
    showFrame();
  }
}

void visit(const std::string& area, const std::string& arrival) {
  UI_NpcSay::NpcSay_on = false;
  Game_ToScene::ToScene(area, arrival, kByLand, kArea);
  for (int frame = 0; frame < 300 && Game::Scene_TagObj; ++frame) runFrames(1);
  playOn(3);
}

void lookThrough(const std::vector<int>& pages) {
  for (const int page : pages) {
    UI_2Jqv::open(page);
    playOn(0.5f);
    UI_2Jqv::on = false;
    playOn(0.1f);
  }
}

// The program code of a renderer that draws with the processor: a compiler as large as the game. It is there from the
// first frame on. Its textures are not left out.
double softwareRendererMegabytes() {
  double kilobytes = 0;
  bool isRenderer = false;
  for (const std::string& line : split(platform::readFile("/proc/self/smaps").value(), '\n')) {
    if (line.find('-') < line.find(' '))  // another range of addresses
      isRenderer = line.find("libLLVM") != line.npos || line.find("swrast_dri") != line.npos;
    else if (isRenderer && line.starts_with("Rss:"))
      kilobytes += std::stod(line.substr(4));
  }
  return kilobytes / 1024;
}

// As in the window, with its threads and its sounds.
double peakMegabytes() {
  platform::spareMemory();
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  World::get().inRealTime = true;
  momentOfTitle();
  audio::open();
  play("start world\nuntil area Scene_Start within 10");
  for (const auto& [area, arrival] : oneArrivalOfEachArea()) {
    visit(area, arrival);
    lookThrough({UI_2Jqv::kMap});
  }
  lookThrough({UI_2Jqv::kWarehouse, UI_2Jqv::kFax, UI_2Jqv::kTaskList, UI_2Jqv::kHunterPage, UI_2Jqv::kPetPage,
               UI_2Jqv::kMail, UI_2Jqv::kKeys, UI_2Jqv::kEquipment, UI_2Jqv::kSettings});
  const std::string status = platform::readFile("/proc/self/status").value();
  return std::stod(status.substr(status.find("VmHWM:") + 6)) / 1024 - softwareRendererMegabytes();
}

const std::map<std::string, double (*)()> kMeasures = {
    {"title", momentOfTitle}, {"speed", secondsForTwoMinutes}, {"memory", peakMegabytes}};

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

// From the start of the process to the first picture.
void StartToTitle(benchmark::State& state) {
  for (auto _ : state) {
    const double start = now();
    state.SetIterationTime(measureApart(state, "title") - start);
  }
}

// Two minutes in the largest area, stores on the disk.
void QuietAreaByScript(benchmark::State& state) {
  for (auto _ : state) state.SetIterationTime(measureApart(state, "speed"));
}

// The title, every area and its map, and the pages of the menu. Of a software renderer only its code does not count.
void PeakMemory(benchmark::State& state) {
  for (auto _ : state) state.counters["MB"] = measureApart(state, "memory");
}

std::vector<std::string> chosenBenchmarks() {
  setenv("BENCHMARK_FILTER", benchmark::GetBenchmarkFilter().c_str(), true);
  std::vector<std::string> names;
  FILE* list = popen(join("/proc/", getpid(), "/exe ", kList).c_str(), "r");
  for (char name[256]; list && std::fscanf(list, "%255[^\n]%*c", name) == 1;) names.push_back(name);
  if (list) pclose(list);
  return names;
}

// A benchmark leaves objects and statics behind that would falsify the next, so each has a process of its own.
bool allHoldApart() {
  const std::vector<std::string> names = chosenBenchmarks();
  std::vector<std::string> missed;
  for (const std::string& name : names) {
    if (fork() == 0) {
      Judge judge(name == names.front());
      UI_fire::m_FPS = 60;  // some bosses hold back when the machine is slow
      benchmark::RunSpecifiedBenchmarks(&judge, join('^', name, '$'));
      std::fflush(nullptr);
      _exit(!judge.allHeld || loop::faultCount() > 0);
    }
    if (int status = 0; wait(&status) < 0 || status != 0) missed.push_back(name);
  }
  for (const std::string& name : missed) std::fprintf(stderr, "%s is too slow, too large or failed\n", name.c_str());
  return !names.empty() && missed.empty();
}

}  // namespace

BENCHMARK(StartToTitle)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(QuietAreaByScript)->Iterations(1)->UseManualTime()->Unit(benchmark::kSecond);
BENCHMARK(PeakMemory)->Iterations(1)->Unit(benchmark::kSecond);

int main(int count, char** arguments) {
  if (count == 3 && arguments[1] == std::string_view("--measure")) measureHere(arguments[2]);
  const bool isList = std::ranges::count(arguments, arguments + count, std::string_view(kList)) > 0;
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  if (isList) return benchmark::RunSpecifiedBenchmarks() == 0;
  return allHoldApart() ? 0 : 1;
}
