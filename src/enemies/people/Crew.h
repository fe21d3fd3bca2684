#pragma once

#include "engine/draw/animator.h"
#include "engine/engine.h"

// The soldiers aboard a raiders' machine. They come out one by one, spoiling for a fight, and then live on their own.
struct Crew {
  Ref<Object> soldier;
  int size = 0;
  float seconds = 5;               // from one to the next
  Ref<Object> Npc_Predator1_csys;  // where they come out
  Ref<Animator> tip_an;            // the hatch, with the state "on"

  int Npc_Predator1_obj_max = 0;  // sent so far
  float Npc_Predator1_obj_timer = 0;

  void fields(Fields& f);
  void validate(Problems& problems) const;

  bool isDue();  // a step of the wait for the next one
  void send(const Object& carrier, Vec2 place);
  void work(const Object& carrier);           // a step of both
  void bailOut(const Object& carrier) const;  // all who are left, at once

 private:
  Vec2 exitOf(const Object& carrier) const;
};

// A copy of this unit that goes for the player at once.
Object& sendIntoFight(const Object& unit, Vec2 place);
