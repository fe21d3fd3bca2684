#pragma once
// Flying machines that a boss leads or calls back.
#include <vector>

#include "enemies/Enemy.h"

class RotAte;

// A turtle under a rotor. It flies straight at its prey with its guns rattling, and overshoots, since it turns slowly
// when it is near. Its carrier may call it to a dock, where it sits until it is let go.
class Npc_TurtleHelicopter : public Enemy {
 public:
  Gun gun;
  Ref<RotAte> Top_obj;  // the rotor

  Ref<Object> ToPos_obj;  // the dock that it is called to; none: it is free
  bool Sit_on = false;    // it has docked

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void faceAtRandom() override {}
  void act() override;
  void chase(Object& target) override;
  void rest() override;

 private:
  void flyToDock();

  Vec2 run_on_tag;             // where it strolls to
  float timer_run = INFINITY;  // s since it chose that
};

// A small saucer in the escort of a big one. It darts round its prey, now and then with its fields burning, and blinks
// away. Without its leader it drifts off backwards and vanishes. It pays nothing.
class Npc_Ufo_1 : public Fighter {
 public:
  Ref<Object> FollowTagObj;         // the leader
  Ref<Object> Baoqi_obj;            // the flash in which it comes and goes
  std::vector<Attack> Skill_1_obj;  // its fields

  bool Skill_1_on = false;  // they burn

  void fields(Fields& f) override;

 protected:
  void prepared() override;
  bool isEngaged() const override;
  void chase(Object& target) override;
  void rest() override;

 private:
  void fly(float newHeading);
  void blink();
  void switchFields(bool on);

  float Skill_1_timer = 0;  // of the fields' rest, then of their burning
  float Leave_timer = 0;    // toward the next blink
  float Destroy_timer = 0;  // s without a leader
};
