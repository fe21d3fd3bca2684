#pragma once

#include "engine/engine.h"

// The doctor's cellar: a shock every two seconds until the dead hunter wakes, then back to the world.
class UI_Relift : public Component {
 public:
  static inline int Font_Num = 0;

  Ref<Object> say1;  // what a shock looks and sounds like

  int Hit = 0;     // shocks given
  int HitMax = 0;  // the most he has ever needed

  void fields(Fields& f) override { f("say1", say1); }
  void started() override;
  void lateFrame() override;

 private:
  void shock();
  void close();

  int temp = 0;  // the roll of the last shock
  float temp_timer = 0;
  float Tip_Relift_timer = 0;  // s since he woke
  bool on = false;             // the loader has been asked
};
