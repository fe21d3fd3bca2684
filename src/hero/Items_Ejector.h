#pragma once

#include "engine/engine.h"

// A small thruster. It sticks to the first thing it touches, waits, pushes it along with fading force, and blows up.
class Items_Ejector : public Component {
 public:
  Ref<Object> User_obj;    // the shooter
  Ref<Object> Tag_obj;     // what it sticks to
  float WaitTimer = 0;     // s from sticking to pushing
  float Timer = 20;        // s of pushing left
  float Speed = 5;         // its force at first
  float DestroyTimer = 2;  // s it may fly without sticking
  bool IsDestroy = false;  // request: end now
  Ref<Object> Baozha_obj;  // template of its end
  Ref<Object> an_obj;      // the flame

  void Input(Ref<Object> user, float wait, float seconds);

  void fields(Fields& f) override;
  void started() override { TimerMax = Timer; }
  void step() override;
  void contactBegin(const Contact& contact) override { contactStay(contact); }
  void contactStay(const Contact& contact) override;
  void lateFrame() override;

 private:
  void end();

  bool CanGet_on = true;  // it still flies
  Vec2 v3;                // its place on the object
  float Rot_z = 0;        // the object's angle less its own
  float TimerMax = 0;
};
