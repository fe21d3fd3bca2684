#include "party/allies/Apc_RwSister.h"

#include <algorithm>

#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "hud/UI_fire.h"

COMPONENT(Apc_RwSister);

namespace {

constexpr float kAtHisSide = 0.5f, kWalksWithin = 1.5f, kCallsFrom = 8, kLostFrom = 10;
constexpr float kFullBreath = 100, kBreathToRun = 3;
constexpr int kEndOfTheDream = 100102;

const script::Questions questions{{"sisterDistance", {}, [](const script::Call&) { return Apc_RwSister::ToPlayer; }}};

}  // namespace

void Apc_RwSister::prepare() { always(); }

// Also while she is too dizzy to follow: he cannot bring her to the end of the way by leaving her behind.
void Apc_RwSister::always() { ToPlayer = distance(object().place(), Game::Player_Pos); }

void Apc_RwSister::refreshSpeed() {
  const float pace = Run_on ? (Game::Safe_on ? 0.8f : 1.1f) : Game::Safe_on ? 0.5f : 0.8f;
  Speed = MoveSpeed_rate * pace;
}

void Apc_RwSister::wasHit() { UI_fire::Tip(UI_fire::Color_White, "啊……", object().place(), 2); }

void Apc_RwSister::alive() {
  breathe();
  call();
}

void Apc_RwSister::breathe() {
  Tili = std::min(Tili + frameTime() * (Run_on ? -3.f : 1.f), kFullBreath);
  if (!Run_on || Tili > 0) return;
  Run_on = false;
  UI_fire::Tip(UI_fire::Color_White, "跑不动了……", object().place(), 2);
  if (oneIn(7)) stats().Debuff_Dizzy(float(randomInt(5, 15)), false, true);
}

void Apc_RwSister::call() {
  RoleAttributes& own = stats();
  if (ToPlayer <= kCallsFrom) {
    if (toTag_V3 > float(See_Num)) own.IsNeutral = true;
    return;
  }
  own.IsNeutral = false;
  if (hasPassed(CallSay_timer, 3)) UI_fire::Tip(UI_fire::Color_White, "等等我……", object().place(), 2);
}

void Apc_RwSister::act() {
  Run_on = ToPlayer > kWalksWithin && (Run_on || Tili > kBreathToRun);
  if (ToPlayer > kAtHisSide && ToPlayer < kLostFrom) {
    Rot_z = headingTo(footprints.next(object(), Game::Player_Pos));
  } else if (ToPlayer >= kLostFrom && Tag_obj && toTag_V3 <= float(See_Num)) {
    Rot_z = headingTo(Tag_obj->place()) + 180;
  } else {
    Run_on = false;
    return idle();
  }
  stride(Run_on ? movingState : "Move");
}

void Apc_RwSister::die() {
  MainCamera::LookAtTag(object().place());
  UI_NpcSay::Say(kEndOfTheDream);
  Fighter::die();
}
