#pragma once

#include <string>
#include <vector>

#include "core/Pacing.h"
#include "engine/engine.h"
#include "hud/UI_fire.h"

// The people on the stands of an arena. They know everything better, and every few seconds somebody says so.
class Crowd : public Component {
 public:
  void fields(Fields& f) override { f("cries", cries); }
  void validate(Problems& problems) override { problems.require(!cries.empty(), "nobody says a word"); }

 protected:
  virtual Vec2 seat() const = 0;  // of the next one who cannot hold his tongue

  bool isDue() { return hasPassed(silence, kBreath); }
  void shout(const std::vector<std::string>& words) {
    UI_fire::Tip(UI_fire::Color_White, anyOf(words), seat(), 1);
    silence = -float(randomInt(3, 7));
  }

  std::vector<std::string> cries;
  float silence = 0;  // up to the next cry

 private:
  static constexpr float kBreath = 0.5f;
};
