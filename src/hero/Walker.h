#pragma once

#include "combat/aim/Find_TagObj.h"

class RoleAttributes;

// A person whom the player steers: by the stick on the screen, by a tap on the ground, or by keys and pad. He turns
// toward the wanted heading and walks along his own nose; his aim finds his target by itself.
class Walker : public Component {
 public:
  Ref<Object> Player_obj;  // the child that shows him; aiming turns it alone
  Ref<Object> Flying_obj;  // the dust of a dodge

  float See_Num = 18;
  Ref<Object> Tag_obj;
  float toTag_V3 = Find_TagObj::Nowhere;  // its distance
  bool BeHit_InOut = false;               // hit within the last ten seconds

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

  // What all who walk have in common, whoever they are.
  void trackTarget();
  bool hasAim() const;
  void faceTarget();
  void aimAtTarget();      // with his hands alone: he shoots one way and walks another
  void dash(float speed);  // with after-images, and dust behind him
  bool followTown();       // he stands frozen for a change of area; yes when that has just begun or ended
  void leaveWorld();
  void feelHit();
  void stayAlert();         // ten seconds of fight after a hit
  void showVitals() const;  // on the HUD
  void dropDisguise();
  // How much slower a load makes him, within these bounds; he turns more slowly, too.
  float paceUnderLoad(float least, float most);
  // He hurls what he holds, or tears himself from whoever holds him.
  void throwOrEscape(float escapeSpeed, float throwSpeed, int leastDamage);

  static bool isHeldByCatcher();

  float Auto_rot_z = 0;    // the heading to his target
  bool InTown_on = false;  // he stands frozen

 private:
  float BeHit_InOut_timer = 0;

  void On_JoystickMove(Vec2 stick);
  void On_JoystickMoveEnd() { Running_Joystick = false; }
  void stride(float wanted, float throttle);
};
