#pragma once

#include "engine/draw/animator.h"
#include "engine/engine.h"

// A dog that belongs to a place. A stray runs up to whoever comes near, and barks; a town dog strolls round its home,
// and comes when it is tapped or called.
class Apc_Dog : public Component {
 public:
  enum Kind : int { kStray, kTownDog };

  static inline Vec2 ApcCallCome_v3;  // where all of them are called to; the origin and the null place: nowhere

  int Num = kStray;
  float See_Num = 0;  // a stray notices the player so far off
  float Speed = 1;
  Ref<Animator> Apc_an;  // with the states Move and Wait
  Ref<Object> Dog_say;   // the look and sound of a bark

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;
  void step() override;
  void contactBegin(const Contact& contact) override;

 private:
  void beg();
  void keepHouse();
  void wander();
  bool hasArrived() const;  // beside the player
  void trot(Vec2 goal, float turnRate = INFINITY);
  bool isPeriodOver(float& timer);
  void bark();
  void answerTap();

  float ReTurnCD = 1;
  float toPlayer_V3 = 0;  // as of the last second
  float timer_temp = 0;   // s between barks, and between the goals of its stroll
  float Say_timer = 0, timer_run = 0, ApcCallCome_timer = 0;
  Vec2 Start_v3;         // its home: where it last stood by the player
  Vec2 run_on_tag;       // the goal of its stroll
  bool Come_on = false;  // it was tapped, and comes
};
