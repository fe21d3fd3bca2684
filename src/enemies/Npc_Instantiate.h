#pragma once

#include "engine/engine.h"

// A spawn point. It tries once for each visit of its area, at once or when the player comes near, and is gone.
class Npc_Instantiate : public Component {
 public:
  int Npc_ID = 0;        // a slot of Npc_all
  bool NeedSeed = true;  // it waits for the player
  int Rate = 0;          // the unit comes one time in so many

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  void spawn();

  float on_timer = 0;
  float toPlayer_v3 = 1e8f;
  int Rate_temp = 0;  // the roll; 0 wins
};
