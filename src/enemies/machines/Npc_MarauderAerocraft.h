#pragma once

#include "enemies/Enemy.h"
#include "units/Turret.h"

class Line_SetTag;

// The raiders' helicopter comes for something that they want back. It flies there with its gun on the player, lowers a
// hook, and carries its load away to where it came from. Shot down before that, it is followed by another one. Without
// an errand it hangs where it was put, and keeps watch.
class Npc_MarauderAerocraft : public Enemy {
 public:
  Turret mount;
  Gun gun;
  Ref<Line_SetTag> hook;
  Ref<Object> Qusan_obj;  // the storm under its rotors

  Ref<Object> Set_ToPos_obj;  // what it comes for

  // Sends one from afar, at first turned to this angle.
  static Npc_MarauderAerocraft& sendFor(const Object& cargo, float angle);

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void faceAtRandom() override {}
  void prepared() override;
  // It has an errand, and no hit angers it.
  void GetRoleAttributes() override { Fighter::GetRoleAttributes(); }
  void alive() override;
  void act() override;
  void chase(Object& target) override;
  void rest() override {}
  void holdFire() override { gun.cease(); }
  void die() override;

 private:
  float toLoad() const { return distance(object().place(), Set_ToPos_obj->place()); }
  void report(const std::string& news) const;
  void flyTo(Vec2 point, float speed);
  void hover();
  void pickUp();
  void leave();

  Vec2 Set_StartPos;  // where it came from
  bool isOnErrand = false;
  bool Show = false;    // its arrival has been announced,
  float untilShow = 0;  // s before that
  float Qusan_cd = 0;
};
