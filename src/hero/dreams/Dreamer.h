#pragma once

#include <string>

#include "engine/draw/animator.h"
#include "hero/Walker.h"

// Whom the player is in a dream. Nothing of him is stored: he is whole whenever a dream begins, and when he dies the
// sleeper wakes.
class Dreamer : public Walker {
 public:
  static inline bool Dead = false;    // he has died in this dream
  static inline bool Firing = false;  // he is busy with an action, for 0.3 s

  Ref<Animator> Player_an;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() final;
  void frame() final;
  void lateFrame() final;

 protected:
  Gait gait() const override { return {.speed = MoveSpeed, .busy = Firing}; }

  virtual void act() { animate(); }  // a step of his life
  virtual void lookOut() {}          // every frame: is this a fight?
  virtual void upkeep() {}
  virtual void wasHit() {}
  virtual float pace(bool /*isFree*/) const { return 1; }  // with empty hands, outside a safe zone or in one
  virtual float paceWithLoad() const { return 1; }
  virtual std::string movingPose() const { return "Run"; }

  void animate();  // walking, waiting or holding
  bool canAct() const;

 private:
  void GetRoleAttributes();
  void setSpeeds();
  void die();

  float MoveSpeed = 0;
  float Firing_timer = 0;
};
