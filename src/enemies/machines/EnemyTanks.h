#pragma once

#include "enemies/machines/Machine.h"

// The heavy tank. Its magazine runs empty, and it tries three times before it thinks of reloading.
class Npc_tank_1 : public Machine {
 public:
  ShellRack rack{.fewest = 3, .most = 9, .tries = 3};

 protected:
  void prepare() override { rack.Bullet_temp = randomInt(5, 12); }
  void fire() override;
};

class Npc_tank_2 : public Machine {};  // launches homing missiles
class Npc_tank_4 : public Machine {};  // the light tank: quick, and it fires only when its turret is on the target

// A gun without a turret. It fires at any range, and backs off whenever the target comes within half its sight.
class GunCarrier : public Machine {
 protected:
  void steer() override;
};

class Npc_tank_3 : public GunCarrier {};
class Npc_tank_5 : public GunCarrier {};  // the stalker, whose shells stall an engine

// Rams with a drill. The longer its target stays ahead, the faster it goes and the worse it turns.
class Npc_tank_10 : public Machine {
 public:
  Attack drill;
  Ref<Object> Effect_track;  // dust
  Ref<Animator> An_top;      // of the drill
  float Skill_value = 0;     // s with the target ahead, less those without

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void refreshSpeed() override;
  void chase(Object& target) override;
  void rest() override;
  void die() override;

 private:
  void runDrill(bool running);
};

// The scout car: two machine guns that fire in turn, on a turret that is slow to follow.
class Npc_gemasixiao : public ArmedCar {
 public:
  Gun gun2;

  void fields(Fields& f) override;

 protected:
  void workGun() override;
  void rest() override;
};

// A tank that only stands about, as scenery.
class Npc_tank_11 : public Component {};
