#pragma once
// The rewarded video service. On the desktop it is a short house clip; the game draws its screen
// from `clipSecondsLeft` and offers `skip`. Answers come at the end of the frame.
#include <string>

#include "engine/object.h"

namespace engine::adverts {

class Listener : public Component {
 public:
  virtual void advertsInitialised(bool /*success*/) {}
  virtual void advertLoaded(const std::string& /*placement*/, bool /*success*/) {}
  virtual void advertStarted(const std::string& /*placement*/) {}
  virtual void advertEnded(const std::string& /*placement*/, bool /*completed*/) {}
};

inline constexpr float kClipSeconds = 8;

void initialise(const std::string& gameId, Listener&);
void load(const std::string& placement, Listener&);
void show(const std::string& placement, Listener&);

bool isShowing();
float clipSecondsLeft();
void skip();

void advance();  // the loop's call, once a frame

}  // namespace engine::adverts
