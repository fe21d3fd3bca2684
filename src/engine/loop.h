#pragma once
// The program's side of the engine: frames, the window, the end. Behaviours have no use for it.
#include <ctime>
#include <string>

namespace engine::loop {

// One whole frame without drawing: input, steps, frame, presses, late frame, animation, removals, stores.
void frame(float realSeconds);
void draw();  // the world and the interface; the screen must be open

enum class Request { None, Quit, StartAfresh };
Request request();
// Closes the scene, does what was requested to the stores, and closes them.
void shutDown();

// Plays in a window, with sound, until something is requested.
void runWindow();

void persistentFolder(const std::string&);
// From now on the device clock starts here and follows the real frame time.
void simulateClock(std::time_t start);
int faultCount();
void printStackOnCrash();

}  // namespace engine::loop
