#include "hud/buttons/FootButton.h"

#include <algorithm>

#include "core/Game.h"

void FootButton::fields(Fields& f) {
  f("Num", Num);
  f("label_CD", label_CD);
  f("sweep", sweep);
}

void FootButton::started() {
  button().onPress = [this](bool down) {
    if (!down) return;
    touched = true;
    click();
  };
}

void FootButton::pressed() {
  if (!touched) click();
}

void FootButton::lateFrame() { touched = button().isHeld(); }

bool FootButton::coolsDown(float time) {
  if (timer <= 0) return false;
  timer = std::max(timer - time, 0.f);
  button().usable = false;
  sweep->amount = timer / longest;
  label_CD->text = "[FFFFFF]" + (timer >= 1 ? join(toInt(timer)) : withDecimals(timer, 2));
  return true;
}

void FootButton::offerGrab() { slide(bool(Game::IsScene_Catch_obj)); }

void FootButton::offerUse(float x, float besideGrab) {
  slide(Game::IsUse_obj && !Game::IsScene_Catch_on);
  object().get<ui::Tween>().home.x = Game::IsScene_Catch_obj ? besideGrab : x;
}

bool FootButton::endsGrip(bool byHand, bool& Firing) {
  if (!Game::IsScene_Catch_on) return false;
  (byHand ? Game::IsScene_Catch_on : Firing) = !byHand;
  return true;
}
