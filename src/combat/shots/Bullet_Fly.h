#pragma once
#include <string>
#include <vector>

#include "combat/hit/MetList.h"
#include "engine/engine.h"

// A shot that flies straight. It wears down the enemy's shots that it meets, and when it hits or runs out of range it
// leaves its explosion and its fragments.
class Bullet_Fly : public Component {
 public:
  std::string Tag_UserType;  // the shooter's Side
  bool ToSky = false;
  bool Penetrate = false;  // outdoors no wall stops it, and nothing reflects it
  int Bullet_Hp = 1;       // its strength against other shots
  float Speed = 0;
  float Range = 0;
  bool Boom_ByHit = false;  // it explodes only when it has hit something
  bool IsAir = false;       // fire or gas: it has no strength to lose

  // What it leaves at its end.
  Ref<Object> Effect_baozha;
  Ref<Object> Bullet_obj;              // fragments:
  int OtherBullet_Value = 0;           // so many,
  float OtherBullet_Range = 0;         // scattered by 0.3 times this,
  std::vector<Ref<Object>> otherCsys;  // or else one from each of these points
  std::vector<Ref<Object>> Boom_addOther_obj;
  Ref<Object> ByIsRangeMaxButNotHitOn_addOther_obj;  // only after a miss
  Ref<Object> Effect_Follow_obj;                     // a trail among its children that outlives it

  // How it ends.
  bool IsNoDestroy = false;           // its owner removes it
  bool Destroy_ByIsRangeMax = false;  // it flies on after a hit
  bool Destroy_ByIsInScene = false;   // but not after a wall
  bool Stop_ByHitOn = false;
  float Boom_ByTagDistance = 0;  // it goes off this far before a unit

  bool Hit_on = false;      // it has ended by a hit
  bool IsRangeMax = false;  // it has passed its range
  bool IsInScene = false;   // it has stopped at a wall

  // A shot for the sky always penetrates; a range of 0 stands for 100.
  void Input(const std::string& side, bool toSky, bool penetrate, int strength, float speed, float range,
             bool boomByHit);
  // Sends it back at half speed, now on the other side.
  void Reflex();

  void fields(Fields& f) override;
  void started() override;
  void step() override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  Vec2 Start_pos;  // where its range counts from
  float Start_RotZ = 0;
  bool Boom_on = false;  // it has left what it leaves
  MetList TagValue;      // shots it has traded strength with

  void checkFuse();
  void burst();
  void scatterFragments();
  void duel(Object& other);
};
