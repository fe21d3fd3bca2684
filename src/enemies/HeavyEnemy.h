#pragma once

#include "enemies/Enemy.h"

// What machines and bosses have in common. They are too big to slip round an obstacle, so one that is stuck may back
// off for a moment and try the other side.
class HeavyEnemy : public Enemy {
 public:
  enum class Reversal {
    Never,
    AfterPushing,   // three seconds of pushing decide it, and three seconds later it reverses, free by then or not
    WhileTouching,  // after three seconds against something; it forgets about it as soon as it is free
  };

  Reversal reversal = Reversal::Never;
  float reverseSpeed = 1;
  float reverseSeconds = 1;
  float homeTurnRate = 100;

  bool Speed_RD = false;  // reversing

  void fields(Fields& f) override;

 protected:
  void prepare() override;
  void refreshSpeed() override { Speed = MoveSpeed_rate * (Speed_RD ? -reverseSpeed : Speed_temp); }
  void alive() override;
  void bumped(Object& other) override;
  void touching(Object& other) override;
  void parted(Object& other) override;

  float headingHome() const;
  void drive(float rate);  // a step toward Rot_z, unless its engine has failed

 private:
  bool isBlockedBy(const Object& other) const;

  bool RD_on = false;     // it is stuck and will reverse
  float RD_on_timer = 0;  // s of pushing, and then of being stuck
  float RD_timer = 0;     // s of reversing
};
