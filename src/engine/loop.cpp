/*
 * Drives the program frame by frame. The window loop opens screen and sound, then repeats timing,
 * window events, one frame, drawing and presenting until something is requested. Within a frame
 * the world's steps come before presses and the late frame, while removals, a scene change and the
 * stores wait until the end.
 */
#include "engine/loop.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/adverts.h"
#include "engine/audio/mixer.h"
#include "engine/data.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/physics_state.h"
#include "engine/platform.h"
#include "engine/store.h"
#include "engine/ui/interface.h"
#include "engine/window.h"
#include "engine/world_state.h"

namespace engine::loop {
namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<float>;

// Only a pointer that went down and is not taken reaches the world, and only while a main camera
// can turn its place into a world place.
void deliverPresses(World& world) {
  world.beginPhase();
  guarded(nullptr, ui::deliverPresses);
  for (const input::Pointer& pointer : input::pointers())
    if (pointer.wentDown && !pointer.taken && Camera::main()) world.press(Camera::main()->toWorld(pointer.place));
}

void changeScene(World& world) {
  // Emptied before the work starts, so a scene requested while the old one closes or the new one
  // is built is not wiped out here.
  const std::string name = *std::exchange(world.nextScene, std::nullopt);
  const Object& scene = load("Scenes/" + name);  // first: a broken file must end the program before anything is saved
  world.closeScene();
  Physics::get().resetLayers();
  world.scene = name;
  instantiate(scene, scene.place(), scene.angle());
}

// Holds frames to the target rate, with or without vertical sync, and measures it.
class Pace {
 public:
  float nextFrame() {
    const auto length = std::chrono::duration_cast<Clock::duration>(Seconds(1.f / platform::frameRateTarget()));
    std::this_thread::sleep_until(due_);
    const Clock::time_point now = Clock::now();
    // Normally the next frame is due one length after the last due time, so small delays do not
    // add up. After a stall that time has passed, and half a length from now is used instead of
    // rushing to catch up: at 60 frames a second, about 8 ms.
    due_ = std::max(due_ + length, now + length / 2);
    const float seconds = Seconds(now - std::exchange(last_, now)).count();
    ++frames_;
    // A single frame counts for at most 0.1 s here, though the caller gets its full length. 30
    // frames in 0.5 s are reported as 60.
    if ((measured_ += std::min(seconds, 0.1f)) >= 0.5f)
      World::get().framesPerSecond = std::exchange(frames_, 0) / std::exchange(measured_, 0);
    return seconds;
  }

 private:
  Clock::time_point last_ = Clock::now(), due_ = last_;
  float measured_ = 0, frames_ = 0;
};

}  // namespace

void frame(float realSeconds) {
  World& world = World::get();
  world.beginFrame(realSeconds);
  input::feed::beginFrame();
  guarded(nullptr, ui::takeInput);
  world.runSteps();
  world.runFrame();
  deliverPresses(world);
  world.runLateFrame();
  guarded(nullptr, ui::advance);
  guarded(nullptr, screen::advance);
  adverts::advance();
  world.removals();
  if (world.nextScene) changeScene(world);
  audio::advance();
  flushStores();
}

void draw() {
  screen::draw([] { guarded(nullptr, ui::draw); });
}

void shutDown() {
  // Comes before the stores are cleared, so whatever closing the scene writes to them is cleared
  // too.
  World::get().closeScene();
  if (request() == Request::StartAfresh) {
    plain().clear();
    secure().clear();
  }
  closeStores();
}

void runWindow() {
  platform::spareMemory();
  World::get().inRealTime = true;
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  screen::open(true);
  screen::spreadWork(true);
  SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
  SDL_StopTextInput();
  audio::open();
  // The pace is made only now, so the time spent opening window and sound is not part of the first
  // frame. A request made during a frame still lets that frame be drawn.
  for (Pace pace; request() == Request::None;) {
    const float seconds = pace.nextFrame();
    if (!readWindowEvents()) platform::quit();
    frame(seconds);
    draw();
    screen::present();
  }
  audio::close();
}

}  // namespace engine::loop
