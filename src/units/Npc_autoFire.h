#pragma once

#include "combat/aim/Gun.h"
#include "engine/engine.h"

// A gun that a bigger unit carries as a child object. It finds the nearest of the player's side by itself, follows it
// within its arc and fires once it points at it; left alone it returns to where it stood, or sweeps from side to side.
// It has no health: its mount switches it with `Stop`, and may change its numbers at any time.
class Npc_autoFire : public Component {
 public:
  Ref<Object> User_obj;  // credited with its hits; none: the gun itself
  bool Stop = false;     // it neither aims nor fires, and keeps what is left of its reload

  // Its aim.
  float See_Num = 0;
  float Rot_Speed = 0;       // degrees a second; 0 stands for 100
  float Rot_Value = 60;      // the width of its sweep, and half that of its arc
  Ref<Object> Start_Up_obj;  // points to the middle of its arc; none: it turns all the way round
  bool Look_on = false;      // it sweeps while it has nothing to do

  // Its shots.
  Gun gun;            // shots, muzzles, flashes, debuffs, `IsFixed` and the warning; the numbers are those below
  float Fire_CD = 0;  // s of pointing at the target from one shot to the next; 0 stands for 3
  int Atk_Value = 100;
  bool Bullet_toSky = false;
  bool Bullet_Penetrate = false;  // set for good by the first shot at a flyer
  int Bullet_Hp = 1, Bullet_Speed = 15, Bullet_Range = 15;
  bool Boom_ByHit = true;

  void Input(float fireSeconds, float turnRate, int attack, bool toSky, bool penetrate, int strength, int speed,
             int range, bool boomByHit);

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  void fillInDefaults();
  void sweep();
  void rest();
  void reload(Object& target);
  void fire(Object& target);
  void follow(Vec2 Tag_V3);
  float turned(float from, float to) const { return turnToward(from, to, Rot_Speed * frameTime()); }

  float timer_CD = 0;
  float Start_z = 0;      // its angle at rest, on the mount
  int sweepSide = 1;      // the end that it turns to, 1 or -1
  float ToRot_timer = 0;  // toward the other end
};
