#include <unistd.h>

#include <chrono>
#include <cstdio>

#include "engine/draw/screen.h"
#include "engine/engine.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "save/StoredSettings.h"

static void playGame() {
  seedRandom(std::chrono::system_clock::now().time_since_epoch().count());
  const auto firstScene = setting<std::string>("firstScene");
  load("Scenes/" + firstScene);
  screen::open(true);
  openStores(platform::persistentFolder());  // last: a start that fails leaves the save alone
  openScene(firstScene);
  applyStoredScreenMode();
  loop::runWindow();
  loop::shutDown();
  screen::close();
}

// Leaves by _exit: threads may still be computing sounds, and a failed frame must not be saved.
int main(int, char** arguments) {
  loop::printStackOnCrash();
  try {
    playGame();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "Gearfall cannot go on: %s\n", error.what());
    _exit(1);
  }
  if (loop::request() == loop::Request::StartAfresh) {
    execv("/proc/self/exe", arguments);
    std::perror("Gearfall cannot start anew");
    _exit(1);
  }
  _exit(0);
}
