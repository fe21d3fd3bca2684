/*
 * Runs two clocks that their owner advances step by step: one draws new points to walk to, the
 * other times a skill from its beginning to its end.
 */
#include "bosses/Habits.h"

#include "core/Pacing.h"

void Wander::fields(Fields& f) {
  f("speed", speed);
  f("bySpeed", bySpeed);
  f("turnRate", turnRate);
  f("cone", cone);
  f("arrival", arrival);
  f("restless", restless);
  f("shies", shies);
  f("seconds", seconds);
  f("reach", reach);
  f("bounds", bounds);
  f("timer_run", timer_run);
}

void Wander::pass(Vec2 middle) {
  // The clock stands at INFINITY by default, so the first call draws a point at once.
  if (!hasPassed(timer_run, seconds)) return;
  run_on_tag = middle;
  run_on_tag.x += float(randomInt(-reach, reach));
  run_on_tag.y += float(randomInt(-reach, reach));
  if (!bounds) return;
  run_on_tag.x = clamp(run_on_tag.x, bounds->x, bounds->x + bounds->width);
  run_on_tag.y = clamp(run_on_tag.y, bounds->y, bounds->y + bounds->height);
}

void Skill::fields(Fields& f) {
  f("seconds", seconds);
  f("overRage", overRage);
  f("lessRage", lessRage);
  f("headStart", headStart);
  f("from", from);
  f("reach", reach);
  f("cone", cone);
  f("needsClearLine", needsClearLine);
  f("lasts", lasts);
  f("timer", timer);
}

void Skill::begin() {
  on = lasts > 0;
  // With headStart 3 this is 0, 1 or 2, which leaves 9, 8 or 7 s of a wait of 9.
  timer = float(randomInt(0, headStart));
  age = 0;
}

bool Skill::ends() {
  if (!on || !hasPassed(age, lasts)) return false;
  on = false;
  return true;
}
