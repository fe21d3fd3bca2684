/*
 * Runs a clip as a countdown and reports on it to listeners. Requests change the state at once but
 * queue their answers, which advance hands out, so no listener is called from within its own
 * request. A placement must be loaded before show, and showing it uses the load up.
 */
#include "engine/adverts.h"

#include <functional>
#include <set>

#include "engine/world_state.h"

namespace engine::adverts {
namespace {

struct Answer {
  Ref<Listener> to;
  std::function<void(Listener&)> give;
};

struct Clip {
  std::string placement;
  Ref<Listener> listener;
  float secondsLeft = kClipSeconds;
};

bool initialised = false;
std::set<std::string> loaded;
std::optional<Clip> showing;
std::vector<Answer> answers;

void end(bool completed) {
  const Clip clip = *std::exchange(showing, std::nullopt);
  answers.push_back({clip.listener, [=](Listener& to) { to.advertEnded(clip.placement, completed); }});
}

}  // namespace

void initialise(const std::string& gameId, Listener& listener) {
  initialised = !gameId.empty();
  answers.push_back({listener, [](Listener& to) { to.advertsInitialised(initialised); }});
}

void load(const std::string& placement, Listener& listener) {
  if (initialised) loaded.insert(placement);
  answers.push_back(
      {listener, [placement, success = initialised](Listener& to) { to.advertLoaded(placement, success); }});
}

void show(const std::string& placement, Listener& listener) {
  // A refused show queues no answer.
  if (showing || !loaded.erase(placement)) return;
  showing = {placement, listener};
  answers.push_back({listener, [placement](Listener& to) { to.advertStarted(placement); }});
}

bool isShowing() { return showing.has_value(); }
float clipSecondsLeft() { return showing ? showing->secondsLeft : 0; }

void skip() {
  if (showing) end(false);
}

void advance() {
  if (showing && (showing->secondsLeft -= realFrameTime()) <= 0) end(true);
  // The queue is swapped out first: what a listener asks for while being answered waits for the
  // next call, and the loop's vector does not change under it.
  for (const Answer& answer : std::exchange(answers, {}))
    if (answer.to) guarded(answer.to.get(), [&] { answer.give(*answer.to); });
}

}  // namespace engine::adverts
