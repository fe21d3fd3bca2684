#pragma once
// Members that many bosses hold, wanted ones and those of the story alike. `Boss` works them.
#include <optional>

#include "engine/engine.h"

// How a boss without a home passes its time: it walks to a point, and draws another every so often.
struct Wander {
  float speed = 1;
  bool bySpeed = false;  // `speed` is a share of its running speed
  float turnRate = 100;
  float cone = 180;       // it walks only while the point lies within so many degrees of straight ahead
  float arrival = 0.5f;   // so near is there
  bool restless = false;  // once there it draws the next point at once, instead of waiting
  bool shies = false;     // and so it does when it bumps into something
  float seconds = 10;
  int reach = 10;              // of the next point, on either axis
  std::optional<Rect> bounds;  // the points lie within these

  Vec2 run_on_tag;

  void fields(Fields& f);
  void pass(Vec2 middle);  // a step of its clock; the next point is drawn round `middle`
  void giveUp() { timer_run = INFINITY; }
  void hasten(float by) { timer_run += by; }  // the next point comes sooner by so many seconds

 private:
  float timer_run = INFINITY;  // a file that gives less sends it to the middle of the world first
};

// The clock of one skill. It runs on while anything else keeps the skill from beginning.
struct Skill {
  // The wait is seconds + overRage / Rage_power - lessRage * Rage_power.
  float seconds = 0, overRage = 0, lessRage = 0;
  int headStart = 0;                 // the next wait is shorter by a whole number below this
  float from = 0, reach = INFINITY;  // how far off the target may be
  float cone = 180;                  // and how far from straight ahead
  bool needsClearLine = false;
  float lasts = 0;  // s for which it is `on`; 0: it is over as it begins

  bool on = false;
  float timer = 0;  // of the wait; a file may give it a start
  float age = 0;    // s since it began

  void fields(Fields& f);
  float wait(float Rage_power) const { return seconds + overRage / Rage_power - lessRage * Rage_power; }
  void begin();
  bool ends();  // a step of it; yes in its last
};
