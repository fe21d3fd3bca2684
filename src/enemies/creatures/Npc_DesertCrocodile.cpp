#include "enemies/Enemy.h"
#include "enemies/creatures/Crocodile.h"

// The common crocodile of the sands. It gives up only when it is far from home and the player far from it.
class Npc_DesertCrocodile : public Crocodile<Enemy> {
 public:
  void fields(Fields& f) override {
    Crocodile::fields(f);
    f("BeHit_InOut", BeHit_InOut);
  }

 protected:
  void prepare() override {
    if (BeHit_InOut) stayAngryFor(kGrudgeSeconds);
  }
  bool losesSight() const override { return toPlayer_V3 > float(See_Num) && toStart_V3 > toStart_V3_max; }
  void chase(Object&) override { hunt(1); }

 private:
  static constexpr float kGrudgeSeconds = 1004;  // of one that is born angry
};

COMPONENT(Npc_DesertCrocodile);
