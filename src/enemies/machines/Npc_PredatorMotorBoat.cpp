#include "combat/Effects.h"
#include "enemies/machines/Machine.h"

// The raiders' gunboat races at its prey with its bow guns rattling, sheers off at the last moment and comes round
// again. The further off it is, the tighter it turns.
class Npc_PredatorMotorBoat : public Machine {
 public:
  Gun missiles;
  Ref<Object> Effect_dead_inWater;

  void fields(Fields& f) override {
    Machine::fields(f);
    f("missiles", missiles);
    f("Effect_dead_inWater", Effect_dead_inWater);
  }

 private:
  static constexpr float kVeer = 30, kTurnRateByDistance = 20;

  void chase(Object&) override {
    const bool veers = !reversal.Speed_RD && toTag_V3 <= float(See_Num / 4);
    Rot_z = headingTo(Tag_V3) + (veers ? aside(kVeer) : swerve());
    drive((toTag_V3 + 1) * kTurnRateByDistance);

    Shooter gunner = shooter();
    gunner.side = Side::Npc;  // only its missiles can be confused
    gun.cool();
    gun.warn(gun.bearsOn(Tag_V3 - object().place()));
    if (canFire(gun)) gun.fire(gunner);
    work(missiles);
  }

  void die() override {
    if (stats().IsInWater) spawnAt(Effect_dead_inWater, object());
    Machine::die();
  }
};
COMPONENT(Npc_PredatorMotorBoat);
