#pragma once

#include "engine/engine.h"

// How a unit that is too big to slip round an obstacle gets free: it backs off for a moment and tries the other side.
struct Reversal {
  enum class When {
    Never,
    AfterPushing,   // three seconds of pushing decide it, and three seconds later it reverses, free by then or not
    WhileTouching,  // after three seconds against something; it forgets about it as soon as it is free
  };

  When when = When::Never;
  float speed = 1;
  float seconds = 1;
  float swerve = 30;  // degrees off its target meanwhile

  bool Speed_RD = false;  // reversing; a unit may also decide that for reasons of its own

  void fields(Fields& f);
  void reset();
  void pass();                      // every frame
  void stop();                      // ends a reverse at once
  void request() { RD_on = true; }  // it is too close, say

  bool isStuck() const { return RD_on; }
  float secondsStuck() const { return RD_on_timer; }

  bool isBlockedBy(const Object& other) const;
  // For contacts with what blocks it.
  void bumped();
  void pushing();
  void parted();

 private:
  bool RD_on = false;     // it is stuck and will reverse
  float RD_on_timer = 0;  // s of pushing, and then of being stuck
  float RD_timer = 0;     // s of reversing
};
