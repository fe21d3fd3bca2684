#include "events/Arena.h"

#include "core/Game.h"
#include "dialogue/Vocabulary.h"

namespace {

constexpr Vec2 kMiddle = {6.353f, 5.682f}, kChallenger = {3.29f, 2.94f}, kGate = {-3.746f, -2.071f};
constexpr float kRadius = 6.1f;

const script::Effects effects{{"enterRing", {}, [](const script::Call&) { arena::enter(); }}};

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
