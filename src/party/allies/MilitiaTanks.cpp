#include "core/Game.h"
#include "party/allies/AlliedTank.h"

class Apc_TrainWar_Tank : public AlliedTank {};  // holds the line before the train centre
COMPONENT(Apc_TrainWar_Tank);

// Any militia tank whose guns, turret and legs its file chooses. Called in as a reserve, it goes for the enemy from
// afar.
class Apc_autoTank : public AlliedTank {
  void prepare() override { reversal.speed = Speed_temp / 2; }
  bool isEngaged() const override { return ArmedTank::isEngaged(); }
};
COMPONENT(Apc_autoTank);

// A tank of the resistance, in a dream. Its crew takes the hunter for a civilian.
class Apc_Dream_Tank_1 : public AlliedTank {
  void alive() override {
    if (hasPassed(Warning_timer, 2) && distance(Game::Player_Pos, object().place()) < 5) call("别靠近这里！危险！", 1);
  }

  float Warning_timer = 0;
};
COMPONENT(Apc_Dream_Tank_1);
