#pragma once

#include "combat/aim/Find_TagObj.h"
#include "combat/aim/Magazine.h"
#include "engine/draw/draw.h"
#include "engine/engine.h"

class Player;
class WeaponSlot;

// A small flier on the player's side. It closes in on the target of the controlled body in ever tighter rings, and
// otherwise trails the tank.
class Drone : public Component {
 public:
  bool on = false;  // it attacks

  void fields(Fields& f) override;

 protected:
  Ref<Animator> top_an;
  Ref<Object> Paotai_rot;  // its gun, if it has one
  Ref<Object> Hitdian;
  Ref<Object> Bullet_obj;
  Payload Shot;  // how that is armed

  float Speed = 2.5f;
  int See_Num = 20;    // the rings lie at a half and a third of this
  int Rot_temp = 0;    // it passes its target on this side, 0 or 1
  float Num_temp = 0;  // degrees that it keeps aside on a straight run
  Ref<Object> Tag_obj;
  float toTag_V3 = Find_TagObj::Nowhere;
  float Hit_cd = 0;

  float toPlayer() const;
  void findTarget();
  void circleTarget();
  // False when it is there already.
  bool flyHome();
  void shoot(const Shooter& shooter);

 private:
  void fly(float course, float gunHeading);
};

// The robot that the auxiliary device lets loose.
class Npc_Uav_obj : public Drone {
 public:
  Shooter shooter;  // given by its owner

  void step() override;
};

// A drone of a secondary gun: it fights while that gun's switch is on, and is gone when it has lost the tank.
class GunDrone : public Drone {
 public:
  Ref<Object> User_Obj;
  int PosID = 0;
  int Num = 0;  // its place in a pair

  void fields(Fields& f) override;
  void started() override;
  void step() override;
  void lateFrame() override;

 protected:
  virtual void attack() = 0;
  virtual void rest(bool flying) = 0;

  Player& tank() const;
  WeaponSlot& gun() const;
  Shooter shooter() const;
  bool isInRange() const;

 private:
  bool IsPair = false;
  int RingsOutdoors = 20, RingsIndoors = 12;
  float FightSpeed = 3, FightSpeedPerLevel = 0.3f;
  Ref<Object> NowScene_obj;
  bool SeeOutFight = false;  // the camera has been to it in this fight

  void drawTheEye();
};
