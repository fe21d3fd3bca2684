// The lorries of the NR.
#include "enemies/machines/Machine.h"

// Launches a homing missile every three to five seconds.
class Npc_TransportVehicle : public ArmedCar {
 protected:
  void workGun() override {
    gun.warn(Firing && gun.isNearlyLoaded());
    if (work(gun, Firing)) gun.Hit_cd = float(randomInt(0, 3));
  }
};

// Two turrets with a pair of machine guns each. A pair fires only while it points at the target.
class Npc_ArmoredTransportVehicle : public ArmedCar {
 public:
  Turret turret2;
  Gun gun2;

  void fields(Fields& f) override {
    ArmedCar::fields(f);
    f("turret2", turret2);
    f("gun2", gun2);
  }

  void validate(Problems& problems) override {
    ArmedCar::validate(problems);
    problems.require(turret.Paotai_rot && turret2.Paotai_rot, "it needs both turrets");
  }

 protected:
  void workGun() override {
    turret2.aim(*this);
    workPair(turret, gun);
    workPair(turret2, gun2);
  }

  void rest() override {
    ArmedCar::rest();
    if (isHome()) turret.rest(*this);
    turret2.rest(*this);
  }

  void holdFire() override {
    ArmedCar::holdFire();
    gun2.cease();
  }

 private:
  void workPair(const Turret& mount, Gun& pair) {
    pair.warn(toTag_V3 <= float(See_Num));
    if (!Firing || !pair.bearsOn(Tag_V3 - mount.Paotai_rot->place())) return;
    if (hasPassed(pair.Hit_cd, pair.interval)) pair.fire(shooter());
  }
};

COMPONENT(Npc_TransportVehicle);
COMPONENT(Npc_ArmoredTransportVehicle);
