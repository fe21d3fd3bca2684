#pragma once

#include "party/Footprints.h"
#include "party/allies/Escorts.h"

// The little sister whom the dreamer leads out of the burning suburb. She runs after him until she is out of breath,
// and calls when he has left her behind: then others hear her too.
class Apc_RwSister : public Escort {
 public:
  static inline float ToPlayer = 0;  // how far she is from him

  float Tili = 100;     // her breath
  bool Run_on = false;  // she runs

 private:
  void prepare() override;
  void refreshSpeed() override;
  void wasHit() override;
  void alive() override;
  void act() override;
  void always() override;
  void die() override;

  void breathe();
  void call();

  Footprints::Reader footprints;
  float CallSay_timer = 0;
};
