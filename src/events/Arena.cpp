#include "events/Arena.h"

#include <utility>

#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/Vocabulary.h"
#include "engine/draw/animator.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

namespace {

constexpr Vec2 kMiddle = {6.353f, 5.682f}, kChallenger = {3.29f, 2.94f}, kGate = {-3.746f, -2.071f};
constexpr float kRadius = 6.1f;

const script::Effects effects{{"enterRing", {}, [](const script::Call&) { arena::enter(); }}};

// The people on the stands. A herald opens every fight; from then on they know everything better.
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
    const bool isFight = Game::Sectorise_Pos == kMiddle;
    if (!std::exchange(isWatching, isFight) && isFight) announce();
    if (isFight && hasPassed(silence, 0)) shout(anyOf(cries), object().place() + direction(float(randomInt(0, 360))) * seats);
  }

 private:
  void announce() {
    herald->restart("Announce");
    sound::playAt("arena_fanfare", herald->object().place());
    shout(announcement, herald->object().place());
  }

  void shout(const std::string& words, Vec2 place) {
    UI_fire::Tip(UI_fire::Color_White, words, place, 1);
    silence = -float(randomInt(3, 7));
  }

  Ref<Animator> herald;
  std::string announcement;
  std::vector<std::string> cries;
  float seats = 0;  // how far they sit from the middle
  bool isWatching = false;
  float silence = 0;  // counts up to the next cry
};
COMPONENT(ArenaCrowd);

}  // namespace

void arena::enter() {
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
}
