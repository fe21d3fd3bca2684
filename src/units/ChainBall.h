#pragma once

#include "combat/aim/Gun.h"

// An iron ball on a chain. In its owner's file `shots` is a child that extends `chain_ball`; from `letLoose` on it is a
// body of its own.
class ChainBall : public Attack {
 public:
  Ref<Object> Hitdian;  // where it hangs
  Ref<Object> chain;    // shown while it is out
  float throwSpeed = 15;

  void fields(Fields& f);
  void validate(Problems& problems, const std::string& name) const;

  void letLoose() const;
  void hang() const;  // at its place, and harmless
  void hurl(const Shooter& shooter, float heading);
  void beSolid(bool isSolid) const;
  void disarm() const;
  void stop() const;

  float away() const { return distance(shots->place(), Hitdian->place()); }
};
