#include "core/Game.h"
#include "engine/sound.h"

namespace {

// The sound on its object is heard only in some hours of the day; it swells and fades when they begin and end.
class SoundHours : public Component {
 public:
  int from = 6, until = 19;  // may reach over midnight

  void fields(Fields& f) override {
    f("from", from);
    f("until", until);
  }

  void validate(Problems& problems) override {
    problems.require(object().find<Sound>(), "there is no sound to keep the hours");
    problems.require(from >= 0 && from < 24 && until >= 0 && until <= 24, "hours run from 0 to 24");
  }

  void started() override {
    full = object().get<Sound>().volume;
    object().get<Sound>().volume = wanted();
  }

  void frame() override {
    constexpr float kFadeSeconds = 6;
    float& volume = object().get<Sound>().volume;
    volume = moveToward(volume, wanted(), full * frameTime() / kFadeSeconds);
  }

 private:
  float wanted() const {
    const int hour = Game::Game_date_hour;
    return (from <= until ? hour >= from && hour < until : hour >= from || hour < until) ? full : 0;
  }

  float full = 0;
};

}  // namespace

COMPONENT(SoundHours);
