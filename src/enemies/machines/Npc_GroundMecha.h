#pragma once

#include "enemies/people/Gunman.h"
#include "units/Heat.h"

// It is dropped from the sky, rides its jets down on its target, and then fights like a man on foot, with two guns
// that break armour and overheat.
class Npc_GroundMecha : public Gunman {
 public:
  Ref<Object> LockTag_obj;   // what it comes down on; whoever drops it writes this on the copy
  Ref<Object> FollowTagObj;  // whom it walks after between fights
  Ref<Object> Pengqi_obj;    // its jets
  Ref<Object> Baoqi_obj;     // template: it appears
  Ref<Object> Effect_obj;    // template: it lands
  Heat heat;
  Ref<Animator> Npc_top_an;  // of its upper body

  bool IsDown_on = false;  // it has landed

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 private:
  void faceAtRandom() override {}
  void prepare() override;
  void alive() override;
  void act() override;
  void rest() override;
  void workGun() override;
  void fire() override;
  void die() override;

  void descend();
  void showFlying(bool flying);

  float IsDown_timer = 0;
};
