#pragma once

// Scenery that moves by itself.

#include "engine/engine.h"

// A cloud that drifts across its box and comes in again on the other side, with its shadow on the ground.
class cloud_move : public Component {
 public:
  enum Direction { kUp = 0, kDown = 1, kRight = 2, kLeft = 3 };

  float X_min = 0, X_max = 0, Y_min = 0, Y_max = 0;
  float Speed = 0;
  int Direction_Num = kUp;
  bool Shadow_on = true;
  Ref<Object> Shadow_obj;

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
};

// The shadow of a fish: it wanders inside its box and shows only in open water.
class sea_shadow_move : public Component {
 public:
  bool NeedSeed = true;  // rests while the player is far away
  bool RollCsys = true;  // begins anywhere in its box
  float Speed = 0;
  int X_min = 0, X_max = 0, Y_min = 0, Y_max = 0;
  bool NeedCollider2D = true;  // feels for water and land

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
  void contactBegin(const Contact& other) override { feelGround(other, true); }
  void contactStay(const Contact& other) override { feelGround(other, true); }
  void contactEnd(const Contact& other) override { feelGround(other, false); }

 private:
  void wander();
  void feelGround(const Contact& other, bool touching);

  float timer = 1;       // toward the next look at the player
  bool SeeOut = true;    // who was too far away at the last
  float move_timer = 5;  // toward the next target
  Vec2 tag_v3;
  bool IsInWater = false, IsInLand = false;
};

// The flying saucer seen from afar, as long as nobody has shot it down.
class ufo_move : public Component {
 public:
  float Speed = 0, FlySpeed = 0;  // at first, and after twenty seconds
  bool Fly_on = false;
  int X_min = 0, X_max = 0, Y_min = 0, Y_max = 0;
  Ref<Object> Obj;  // keeps below it

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  float Fly_timer = 0;
  float move_timer = 0;
  bool move_on = false;  // it has a target
  Vec2 tag_v3;
};

// A parallax layer: it leans toward the camera, or away from it, by limit / reference of the distance.
class NewGrey_City_move : public Component {
 public:
  float min_X_P = 0, max_X_P = 0, min_Y_P = 0, max_Y_P = 0;  // the references
  float min_X = 0, max_X = 0, min_Y = 0, max_Y = 0;          // the limits
  bool IsReverse = false;

  void SetLimit(float value);
  void SetReference(float value);

  void fields(Fields& f) override;
  void lateFrame() override;
};
