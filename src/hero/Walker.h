#pragma once

#include "engine/engine.h"

class RoleAttributes;

// A person whom the player steers: by the stick on the screen, by a tap on the ground, or by keys and pad. He turns
// toward the wanted heading and walks along his own nose.
class Walker : public Component {
 public:
  Ref<Object> Player_obj;  // the child that shows him; aiming turns it alone

  float Rot_z = 0;                // the heading he wants
  float Rot_Speed = 0;            // degrees a second
  float KeyCode_Rot_z = 0;        // the heading the keys ask for
  bool Running_Joystick = false;  // stick or keys move him
  bool Dir_BackUp = false;        // backwards, when the keys turn and walk

  RoleAttributes& stats() const;
  bool isControlled() const;
  bool isWalking() const;

  void fields(Fields& f) override;

 protected:
  struct Gait {
    float speed = 0;
    float timeFactor = 1;    // his own time runs so much faster
    bool attacking = false;  // he keeps his aim and walks at a third
    bool busy = false;       // he neither turns nor walks
    bool dodging = false;
  };
  virtual Gait gait() const = 0;

  // The caller has made sure that he can act.
  void walkByStick();  // once a frame
  void walkToTappedSpot();
  void walkByKeys();
  void endFinishedWalk();  // after the frame's updates
  void straighten() { Player_obj->localAngle(0); }
  void push(float forward);  // adds to his velocity

  static bool isHeldByCatcher();

 private:
  void On_JoystickMove(Vec2 stick);
  void On_JoystickMoveEnd() { Running_Joystick = false; }
  void stride(float wanted, float throttle);
};
