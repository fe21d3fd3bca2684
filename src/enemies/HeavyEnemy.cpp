#include "enemies/HeavyEnemy.h"

namespace {
constexpr float kStuckSeconds = 3;
constexpr float kHomewardSwerve = 30;
}  // namespace

void HeavyEnemy::fields(Fields& f) {
  Enemy::fields(f);
  f("reversal", reversal, {"never", "afterPushing", "whileTouching"});
  f("reverseSpeed", reverseSpeed);
  f("reverseSeconds", reverseSeconds);
  f("homeTurnRate", homeTurnRate);
}

void HeavyEnemy::prepare() {
  if (reversal != Reversal::Never) Rot_temp = randomInt(0, 2);
}

void HeavyEnemy::alive() {
  expire(Speed_RD, RD_timer, reverseSeconds);
  if (!RD_on || !hasPassed(RD_on_timer, kStuckSeconds)) return;
  RD_on = false;
  RD_on_timer = float(randomInt(0, 2));  // two that block each other do not give way in step
  Speed_RD = true;
}

bool HeavyEnemy::isBlockedBy(const Object& other) const {
  return reversal != Reversal::Never && (other.tag() == Tag::Scene || isUnitTag(other.tag()));
}

void HeavyEnemy::bumped(Object& other) {
  if (!isBlockedBy(other)) return;
  Rot_temp = 1 - Rot_temp;
  if (reversal == Reversal::WhileTouching) RD_on = true;
}

void HeavyEnemy::touching(Object& other) {
  if (!RD_on && isBlockedBy(other)) RD_on = hasPassed(RD_on_timer, kStuckSeconds);
}

void HeavyEnemy::parted(Object& other) {
  if (reversal != Reversal::WhileTouching || !isBlockedBy(other)) return;
  RD_on = false;
  RD_on_timer = 0;
}

float HeavyEnemy::headingHome() const { return headingTo(Start_v3) + (Speed_RD ? aside(kHomewardSwerve) : 0); }

void HeavyEnemy::drive(float rate) {
  if (stats().Debuff_Engine_on) return play("Wait");
  play("Run");
  turn(rate);
  advance(Speed);
}
