#include "bosses/story/WarTurtle.h"

namespace {

constexpr float kTooClose = 5, kBackingSpeed = 0.2f, kBackingSeconds = 1;

}  // namespace

void WarTurtle::refreshSpeed() {
  Speed = MoveSpeed_rate * (Speed_RD ? -kBackingSpeed : Speed_temp);
  if (!Speed_RD || !hasPassed(RD_timer, kBackingSeconds)) return;
  RD_timer = float(randomInt(-3, 0));
  Speed_RD = false;
}

void WarTurtle::plod() {
  turn(turnRate);
  if (!pointsAtTarget(object(), kCone)) return;
  advance(Speed);
  if (toTag_V3 < kTooClose && RD_timer <= 0) Speed_RD = true;
}

void WarTurtle::shutIn(bool isShut, float mass) {
  object().get<Body>().mass = mass;
  harden(isShut);
}
