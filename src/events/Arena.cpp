#include "events/Arena.h"

#include <utility>

#include "core/Game.h"
#include "core/MainCamera.h"
#include "core/Pacing.h"
#include "dialogue/Vocabulary.h"
#include "engine/draw/animator.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

namespace {

constexpr Vec2 kMiddle = {6.353f, 5.682f}, kChallenger = {3.29f, 2.94f}, kGate = {-3.746f, -2.071f};
constexpr float kRadius = 6.1f;

const script::Effects effects{{"enterRing", {}, [](const script::Call&) { arena::enter(); }}};

constexpr const char* kZoom = "MC_Human";
int ownZoom = 0;  // what the player had chosen

// The people on the stands. When the two have greeted each other the herald opens the fight, and the whole ring comes
// into view; from then on they know everything better.
class ArenaCrowd : public Component {
 public:
  void fields(Fields& f) override {
    f("herald", herald);
    f("announcement", announcement);
    f("cries", cries);
    f("seats", seats);
  }

  void validate(Problems& problems) override {
    requireStates(problems, "herald", herald, {"Announce"});
    problems.require(!cries.empty(), "nobody says a word");
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    if (Game::Sectorise_Pos != kMiddle) {
      isWatching = false;
      silence = 0;
    } else if (hasPassed(silence, kPrelude)) {
      std::exchange(isWatching, true) ? shout() : announce();
    }
  }

 private:
  static constexpr float kPrelude = 0.5f;
  static constexpr int kWholeRing = -1;

  void announce() {
    MainCamera::MC_Set(kWholeRing);
    herald->restart("Announce");
    sound::playAt("arena_fanfare", herald->object().place());
    UI_fire::Tip(UI_fire::Color_Yellow, announcement, Game::Player_Pos + Vec2{0, 1.5f}, 2);
  }

  // Those who sit behind the player are the loudest.
  void shout() {
    const float side = heading(object().place(), Game::Player_Pos, 0) + float(randomInt(-50, 50));
    const Vec2 seat = object().place() + direction(side) * seats;
    UI_fire::Tip(UI_fire::Color_White, anyOf(cries), seat, 1);
    silence = -float(randomInt(3, 7));
  }

  Ref<Animator> herald;
  std::string announcement;
  std::vector<std::string> cries;
  float seats = 0;  // how far they sit from the middle
  bool isWatching = false;
  float silence = 0;  // up to the next cry
};
COMPONENT(ArenaCrowd);

}  // namespace

void arena::enter() {
  ownZoom = plain().getInt(kZoom);
  Game::User_OnlyOne_State(true);
  Game::SectorisePos(kMiddle, kRadius, kChallenger);
  Game::BGM_specificID = "Colosseum";
}

void arena::leave() {
  if (Game::Player_obj) Game::Player_obj->place(kGate);
  callOff();
}

void arena::callOff() {
  Game::SectorisePos(Game::Null_V3, 0, Game::Null_V3);
  Game::User_OnlyOne_State(false);
  Game::BGM_specificID.clear();
  plain().setInt(kZoom, ownZoom);
}
