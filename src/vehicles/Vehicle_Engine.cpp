// What an engine can add to a land vehicle's speed, and what too much armour takes away.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Pacing.h"
#include "hud/UI_fire.h"
#include "vehicles/Vehicle.h"

bool Vehicle::isLabouring() const { return !engineWorks() || T_Di < 0 || stats().Sp > Sp_max; }

bool Vehicle::rollsFreely() const { return isDriving() && !stats().IsStay_SceneAndSceneBian_on; }

void Vehicle::shiftGearbox(float atStart, float atFullRun) {
  if ((atStart == 1 && atFullRun == 1) || !engineWorks()) {
    Change_MoveSpeed = 1;
    return;
  }
  if (rollsFreely())
    Change_MoveSpeed = moveToward(Change_MoveSpeed, atFullRun, 0.03f * frameTime());
  else if (!UI_fire::UI_open)
    Change_MoveSpeed = moveToward(Change_MoveSpeed, atStart, frameTime());
  Change_MoveSpeed = clamp(Change_MoveSpeed, atStart, atFullRun);
}

void Vehicle::weighArmour(bool madeForOverload) {
  const float loads = float(toInt(stats().Sp / (Sp_max + 0.001)));  // whole multiples of what it should carry
  SpOverload =
      madeForOverload && engineWorks() ? clamp((10 - loads) * 0.2f, 0.4f, 1) : clamp((5 - loads) * 0.2f, 0.1f, 1);
}

void Vehicle::runAuxiliaryEngine(float lowestRate) {
  if (lowestRate <= 0 || !engineWorks()) return;
  stats().Debuff_Engine_on = false;
  const bool standsIn = stats().Debuff_Engine_timer > 0;
  MoveSpeed_rate = standsIn ? lowestRate : std::max(MoveSpeed_rate, lowestRate);
  if (standsIn && !MoveSpeed_min_tip) UI_fire::Tip(UI_fire::Color_Red, "启动辅助引擎", object().place(), 2);
  MoveSpeed_min_tip = standsIn;
}

void Vehicle::burstFromStandstill(bool fitted) {
  float &timer = MoveSpeed_StartAcceleration_timer, &factor = MoveSpeed_StartAcceleration_value;
  if (!fitted || !engineWorks()) {
    factor = 1;
  } else if (MoveSpeed_StartAccelerationing) {
    stats().Canying_on = true;
    if (timer == 0) {
      factor = 3;
      instantiate(load("Prefabs/dianliu_1"), object().place(), object().angle());
    }
    if (hasPassed(timer, 1)) MoveSpeed_StartAccelerationing = false;
  } else {
    factor = moveToward(factor, 1, frameTime());
    if (timer >= 1 && rollsFreely()) MoveSpeed_StartAccelerationing = UI_fire::Say_SonicBoom_on = true;
    timer = isDriving() ? 0 : timer + frameTime();
  }
}
