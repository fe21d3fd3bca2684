#pragma once
// The world that objects live in: making and removing them, finding them, time, scenes.
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"

namespace engine {

Object& createObject(std::string_view name, Object* parent = nullptr);
// An active copy of a template (or of any object), at a place and angle in the world.
Object& instantiate(const Object& source, Vec2 place, float angle = 0, Object* parent = nullptr);
// An active copy below `parent`, with the local pose that the template has.
Object& instantiateIn(const Object& source, Object& parent);
// A template of the caller's own, with copies of the templates it links to (a shell and its blast).
// They go a minute after their owner, when all shots have landed.
Object& ownTemplate(const Object& source, const Component& owner);

// Takes effect at the end of the frame. `after` counts game time; the earliest wish wins.
void destroy(Object&, float after = 0);
void destroy(const Ref<Object>&, float after = 0);  // none is fine
void destroy(Component&);
// Destroys an area: it goes first, and whatever is created during that removal goes with it.
void closeArea(Object& root);
bool closing();  // an area or the scene is being removed right now

// Active objects with this tag, in the order of their creation.
std::vector<Ref<Object>> findTagged(std::string_view tag);
// The same without a copy, for loops that create, retag and switch nothing.
const std::vector<Object*>& peekTagged(std::string_view tag);
const std::vector<Object*>& rootObjects();

inline constexpr float kStepTime = 1 / 60.f;
float frameTime();      // game seconds of this frame; inside a step, of the step
float realFrameTime();  // whatever the time scale
double gameTime();
double realTime();  // the sum of all real frame times
std::uint64_t frameCount();
float timeScale();
void timeScale(float);
float framesPerSecond();

// A scene is a template in data/scenes; it replaces every object at the end of the frame.
void openScene(std::string_view name);
const std::string& sceneName();

// Something that the developer must mend while the game goes on: said once on standard error,
// and a failure in tests and play scripts.
void reportFault(const std::string&);
// Said once on standard error; no failure.
void warnOnce(const std::string&);

}  // namespace engine
