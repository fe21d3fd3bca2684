#include "bosses/wanted/WantedBoss.h"
#include "enemies/creatures/Crocodile.h"

// The king of the crocodiles. The angrier it is, the sooner it dives and the thicker its mines lie; and when it scents
// danger it may be gone at once.
class Npc_Boss_DesertCrocodile : public Crocodile<WantedBoss> {
 protected:
  void fight(Object&) override {
    if (!Sneak_on && startles()) {
      stats().SuperArmor_value = 3;
      Skill_timer = INFINITY;
    }
    hunt(Rage_power);
  }
};

COMPONENT(Npc_Boss_DesertCrocodile);
