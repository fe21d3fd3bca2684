/*
 * Decides when a blocked unit backs off, and leaves the driving to whoever reads Speed_RD.
 * Contacts or request() set RD_on; pass() turns that into Speed_RD after three seconds and ends
 * the reverse after `seconds`.
 */
#include "units/Reversal.h"

#include "combat/aim/Sides.h"
#include "core/Pacing.h"

namespace {
constexpr float kStuckSeconds = 3;
}

void Reversal::fields(Fields& f) {
  f("when", when, {"never", "afterPushing", "whileTouching"});
  f("speed", speed);
  f("seconds", seconds);
  f("swerve", swerve);
}

void Reversal::reset() {
  Speed_RD = RD_on = false;
  RD_on_timer = RD_timer = 0;
}

void Reversal::pass() {
  expire(Speed_RD, RD_timer, seconds);
  if (!RD_on || !hasPassed(RD_on_timer, kStuckSeconds)) return;
  RD_on = false;
  RD_on_timer = float(randomInt(0, 2));  // two that block each other do not give way in step
  Speed_RD = true;
}

// RD_on is left as it is, so a unit that is still stuck can reverse again.
void Reversal::stop() {
  Speed_RD = false;
  RD_timer = 0;
}

bool Reversal::isBlockedBy(const Object& other) const {
  return when != When::Never && (other.tag() == Tag::Scene || isUnitTag(other.tag()));
}

void Reversal::bumped() {
  if (when == When::WhileTouching) RD_on = true;
}

void Reversal::pushing() {
  if (!RD_on) RD_on = hasPassed(RD_on_timer, kStuckSeconds);
}

void Reversal::parted() {
  if (when != When::WhileTouching) return;
  RD_on = false;
  RD_on_timer = 0;
}
