#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "engine/sound.h"
#include "events/Crowd.h"
#include "events/Map_MonaPort_Colosseum.h"

namespace {

// The house of Mona port. It talks money before a match, shouts during it, and roars whenever somebody falls.
class StadiumCrowd : public Crowd {
 public:
  void fields(Fields& f) override {
    Crowd::fields(f);
    f("forecasts", forecasts);
    f("verdicts", verdicts);
    f("seats", seats);
  }

  void validate(Problems& problems) override {
    Crowd::validate(problems);
    problems.require(!forecasts.empty() && !verdicts.empty() && !seats.empty(),
                     "it needs forecasts, verdicts and seats");
  }

  void lateFrame() override {
    const Map_MonaPort_Colosseum* arena = Map_MonaPort_Colosseum::present();
    if (!arena || Game::ActionStop) return;
    const int standing = arena->ATeam.standing() + arena->BTeam.standing();
    if (arena->Colosseum_Start && standing < lastStanding) {
      sound::playAt("arena_roar", seat());
      shout(verdicts);
    } else if (isDue()) {
      shout(arena->Colosseum_Start ? cries : forecasts);
    }
    lastStanding = standing;
  }

 private:
  // One of those that are on the screen, if any is.
  Vec2 seat() const override {
    std::vector<Vec2> inView;
    for (const Vec2 place : seats)
      if (distance(place, MainCamera::MainCamera_Pos) < kInView) inView.push_back(place);
    return anyOf(inView.empty() ? seats : inView);
  }

  static constexpr float kInView = 7;

  std::vector<std::string> forecasts, verdicts;  // before a match, and when somebody has fallen
  std::vector<Vec2> seats;
  int lastStanding = 0;
};
COMPONENT(StadiumCrowd);

}  // namespace
