#include "hud/buttons/HudButton.h"

#include <algorithm>

#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"

COMPONENT(CloseKey);

namespace {

std::vector<Ref<CloseKey>> closeKeys;

}  // namespace

bool keysDrive() { return Game::KeyCode_Num == kKeyboard; }

bool keysAreFree() { return !CloseKey::topmost() && !UI_All::SetDevice_on && !UI_NpcSay::NpcSay_on; }

void HudButton::frame() {
  const Key bound = keysDrive() ? key() : Key();
  if (std::exchange(hinted, bound) != bound) button().keyHint = UI_2Jqv_SetKeyCode::keyCap(bound);
  for (const Key each : {bound, keysDrive() ? pad() : Key()})
    if (each && input::wentDown(each) && button().usable && hearsKey() && input::take(each)) return button().click();
}

Key HudButton::pad() const { return padButton() == kNoPad ? Key() : UI_2Jqv_SetKeyCode::sparePadButton(padButton()); }

bool HudButton::isKeyDown() const { return keysDrive() && (input::isDown(key()) || input::isDown(pad())); }

void HudButton::slide(bool in) {
  if (auto* tween = object().find<ui::Tween>()) tween->play(in);
}

bool HudButton::isSlidIn() const {
  const auto* tween = object().find<ui::Tween>();
  return !tween || tween->isForward();
}

void ActionButton::fields(Fields& f) {
  f("label_cd", label_cd);
  f("sweep", sweep);
}

bool ActionButton::hearsKey() const { return !Game::ActionStop; }

void ActionButton::pressed() {
  ReTurnCD = 1;
  if (!Game::ActionStop && !Game::Dead && !Game::Player_State_Inaction && !(Game::User_Observer && restsForObserver()))
    act();
}

void ActionButton::lateFrame() {
  if (Game::ActionStop) return;
  countDown();
  if (hasPassed(ReTurnCD, 0.5f)) Check();
}

void ActionButton::countDown() {
  if (timer <= 0 && longest <= 0) return;
  longest = std::max(longest, timer);
  timer -= frameTime();
  if (sweep) sweep->amount = std::max(timer, 0.f) / longest;
  if (label_cd) label_cd->text = timer > 0 ? "[FFFFFFFF]" + withDecimals(timer, 2) : "";
  if (timer > 0) return;
  timer = longest = 0;
  ReTurnCD = 1;  // it is ready at once
}

bool ActionButton::lock() { return !std::exchange(on, true); }

void ActionButton::lockFor(float seconds) {
  timer = seconds;
  on = true;
  ReTurnCD = 1;
}

void ActionButton::releaseLock() {
  if (!on) return;
  on = timer > 0;
  button().usable = !on;
}

void ActionButton::warn(std::string_view warning) {
  if (!label_cd) return;
  const bool shown = !warning.empty() && timer <= 0;
  label_cd->font = shown ? 14 : 20;
  if (timer <= 0) label_cd->text = shown ? join("[FFA300FF]", warning) : "";
}

CloseKey* CloseKey::topmost() {
  CloseKey* top = nullptr;
  for (const Ref<CloseKey>& key : closeKeys)
    if (key->listens() && (!top || key->depth() >= top->depth())) top = key.get();
  return top;
}

int CloseKey::depth() const {
  const auto* panel = object().findAbove<ui::Panel>();
  return panel ? panel->shownDepth() : 0;
}

void CloseKey::enabled() { closeKeys.emplace_back(this); }

void CloseKey::disabled() {
  std::erase(closeKeys, Ref<CloseKey>(this));
  UI_All::Panel_DepthMax = 0;
}

void CloseKey::lateFrame() {
  const bool isTop = topmost() == this;
  auto& button = object().get<ui::Button>();
  button.keyHint = isTop && keysDrive() ? UI_2Jqv_SetKeyCode::keyCap(UI_2Jqv_SetKeyCode::UI) : "";
  if (!isTop) return;
  UI_All::Panel_DepthMax = depth();
  if (input::take(UI_2Jqv_SetKeyCode::UI)) button.click();
}
