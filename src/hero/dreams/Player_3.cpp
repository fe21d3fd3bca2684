#include "hero/dreams/Player_3.h"

#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"

COMPONENT(Player_3);

namespace {
constexpr int kBreath = 100, kBreathToRun = 3;
}

void Player_3::started() {
  Dreamer::started();
  IsRun = false;
  stats().Mp = stats().Mp_max = kBreath;
}

void Player_3::act() {
  Run_on = IsRun && (Run_on || stats().Mp > kBreathToRun);
  animate();
}

// Whoever comes near is pointed out once, and forgets him again when he has got away.
void Player_3::lookOut() {
  const bool isSeen = toTag_V3 <= See_Num || stats().Debuff_Confusion_on;
  if (!isSeen)
    stats().IsNeutral = true;
  else if (!Game::IsFire)
    spawnPrefab("Tip_Find_obj", object().place()).parent(&object());
  Game::IsFire = isSeen;
}

void Player_3::upkeep() {
  RoleAttributes& own = stats();
  if (hasPassed(timer, 1)) own.Mp += Run_on ? -3 : 1;
  if (own.Mp <= 0) Run_on = false;
  own.Mp = clamp(own.Mp, 0, kBreath);
}
