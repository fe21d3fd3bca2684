#pragma once
// What the buttons of the HUD and of its popups share. Each sits on an object with a `button`; a click, or the
// bound key, arrives as `pressed()`.

#include "engine/engine.h"
#include "engine/input.h"
#include "engine/ui/ui.h"

// The keys drive the game, and the buttons show and obey their own.
bool keysDrive();
// No popup, device panel or conversation has the keyboard.
bool keysAreFree();

// A button that a key can press and that can slide in and out with the `tween` on its object.
class HudButton : public Component {
 public:
  ui::Button& button() const { return object().get<ui::Button>(); }

  void frame() override;

 protected:
  // clang-format off
  enum PadButton { kNoPad = -1, kPadA, kPadB, kPadX, kPadY, kPadBack, kPadLeftShoulder = 9, kPadRightShoulder, kPadUp, kPadDown };
  // clang-format on

  virtual PadButton padButton() const { return kNoPad; }  // presses it as well as its key does
  virtual Key key() const { return {}; }
  virtual bool hearsKey() const { return keysAreFree(); }
  bool isKeyDown() const;

  void slide(bool in);
  bool isSlidIn() const;

 private:
  Key pad() const;

  Key hinted;
};

// A button that a press locks until its countdown has run out. It refreshes its look twice a second, and stands
// still with the world.
class ActionButton : public HudButton {
 public:
  float ReTurnCD = 1;  // s since the last refresh
  float timer = 0;     // s left of the countdown
  bool on = false;     // locked
  Ref<ui::Label> label_cd;
  Ref<ui::Image> sweep;  // a shade that clears as the countdown runs

  virtual void Check() = 0;  // the refresh
  void lockFor(float seconds);

  void fields(Fields& f) override;
  void enabled() override { ReTurnCD = 1; }
  void lateFrame() override;
  void pressed() final;

 protected:
  virtual void act() = 0;  // a press while the body can act
  virtual bool restsForObserver() const { return true; }
  bool hearsKey() const override;

  bool lock();         // false when it was locked already
  void releaseLock();  // greys a locked button, and frees it once the countdown is over
  // An orange warning in place of the countdown; an empty one takes it away.
  void warn(std::string_view warning);

 private:
  void countDown();
  float longest = 0;  // what the countdown began with
};

// Lets the menu key press a panel's close button. Of all that are showing, only the topmost gets the key.
class CloseKey : public Component {
 public:
  static CloseKey* topmost();

  void enabled() override;
  void lateFrame() override;
  void disabled() override;

 protected:
  virtual bool listens() const { return keysDrive(); }

 private:
  int depth() const;
};
