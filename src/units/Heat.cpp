/*
 * Times the fire of a gun up to its overheating, and with the same timer the cooling that pass()
 * ends.
 */
#include "units/Heat.h"

#include "core/Pacing.h"
#include "hud/UI_fire.h"

void Heat::fields(Fields& f) {
  f("overheatsAfter", overheatsAfter);
  f("steam", steam);
}

void Heat::pass() {
  expire(Hot_on, Hot_timer, 5);
  if (steam) steam->activate(Hot_on);
}

void Heat::gather(const Object& owner) {
  if (!hasPassed(Hot_timer, overheatsAfter)) return;
  Hot_on = true;
  UI_fire::Tip(UI_fire::Color_White, "武器过载", owner.place(), 1);
}
