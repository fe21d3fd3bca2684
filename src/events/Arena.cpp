#include "events/Arena.h"

#include <utility>

#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "engine/draw/animator.h"
#include "engine/sound.h"
#include "events/Crowd.h"

namespace {

constexpr Vec2 kMiddle = {6.353f, 5.682f}, kChallenger = {3.29f, 2.94f}, kGate = {-3.746f, -2.071f};
constexpr float kRadius = 6.1f;

const script::Effects effects{{"enterRing", {}, [](const script::Call&) { arena::enter(); }}};

constexpr const char* kZoom = "MC_Human";
int ownZoom = 0;  // what the player had chosen

// The people on the stands. When the two have greeted each other the herald opens the fight, and the whole ring comes
// into view; from then on they know everything better.
class ArenaCrowd : public Crowd {
 public:
  void fields(Fields& f) override {
    Crowd::fields(f);
    f("herald", herald);
    f("announcement", announcement);
    f("seats", seats);
  }

  void validate(Problems& problems) override {
    Crowd::validate(problems);
    requireStates(problems, "herald", herald, {"Announce"});
  }

  void lateFrame() override {
    if (Game::ActionStop || UI_NpcSay::NpcSay_on) return;
    if (Game::Sectorise_Pos != kMiddle) {
      isWatching = false;
      silence = 0;
    } else if (isDue()) {
      std::exchange(isWatching, true) ? shout(cries) : announce();
    }
  }

 private:
  static constexpr int kWholeRing = -1;

  void announce() {
    MainCamera::MC_Set(kWholeRing);
    herald->restart("Announce");
    sound::playAt("arena_fanfare", herald->object().place());
    UI_fire::Banner(announcement);
  }

  // Those who sit behind the player are the loudest.
  Vec2 seat() const override {
    const float side = heading(object().place(), Game::Player_Pos, 0) + float(randomInt(-50, 50));
    return object().place() + direction(side) * seats;
  }

  Ref<Animator> herald;
  std::string announcement;
  float seats = 0;  // how far they sit from the middle
  bool isWatching = false;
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
