#pragma once

#include "party/companions/VehicleCompanion.h"

// A companion on a motorbike. Its file extends `companion_moto`. It has no turret, and jinks aside when it is hit or
// rides into the warning of an attack.
class MotoCompanion : public VehicleCompanion {
 public:
  Ref<Object> rider;  // not there while the bike is parked

  void fields(Fields& f) override;

 protected:
  void prepare() override;
  void wasHit() override;
  void sensed(Object& trigger) override;
  void alive() override;
  bool showsReady() const override { return VehicleCompanion::showsReady() && toTag_V3 <= float(See_Num); }

  void wantDodge();         // unless it has just dodged
  bool dodge(float speed);  // a step of a fight: yes if it was wanted and is done

 private:
  bool ShanXian_on = false;  // a dodge is wanted
  float ShanXian_timer = 0;  // s of fighting until it can dodge again
};
