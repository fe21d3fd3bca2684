#pragma once

#include "enemies/machines/Machine.h"

// The heavy tank. Its magazine runs empty, and it tries three times before it thinks of reloading.
class Npc_tank_1 : public Machine {
 public:
  int Bullet_temp = 0;  // shells left
  int Bullet_Re = 0;    // tries with an empty magazine

 protected:
  void prepare() override;
  void fire() override;
};

// Launches homing missiles.
class Npc_tank_2 : public Machine {
 protected:
  void fire() override;
};

// The light tank: quick, and it fires only when its turret is on the target.
class Npc_tank_4 : public Machine {};

// A gun without a turret. It fires at any range, and backs off whenever the target comes within half its sight.
class GunCarrier : public Machine {
 protected:
  void steer() override;
};

class Npc_tank_3 : public GunCarrier {};

// Its shells stall an engine.
class Npc_tank_5 : public GunCarrier {
 protected:
  void fire() override;
};

// Rams with a drill. The longer its target stays ahead, the faster it goes and the worse it turns.
class Npc_tank_10 : public Machine {
 public:
  Ref<Object> Effect_track;  // dust
  Ref<Animator> An_top;      // of the drill
  float Skill_value = 0;     // s with the target ahead, less those without

  void fields(Fields& f) override;

 protected:
  void refreshSpeed() override;
  void chase(Object& target) override;
  void rest() override;
  void die() override;

 private:
  void runDrill(bool running);
};

// The scout car: two machine guns that fire in turn, on a turret that is slow to follow.
class Npc_gemasixiao : public Machine {
 public:
  Ref<Object> Hitdian_1, Hitdian_2;
  Ref<Animator> fire2_an;

  void fields(Fields& f) override;

 protected:
  void steer() override;
  void workGun() override;
  void rest() override;

 private:
  void workBarrel(float& cooled, const Object& muzzle, Animator& gun);

  float Hit_cd1 = 0, Hit_cd2 = 0.1f;
};

// Has no behaviour; templates may carry it.
class Npc_tank_11 : public Component {};
