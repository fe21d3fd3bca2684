#include "weapons/Player_FupaoUse.h"

#include "core/Pacing.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player_Weapon_SetPos.h"

COMPONENT(Player_FupaoUse);

float Player_FupaoUse::cooldownSkill() const { return Game_Hunter::Skill_TankFupaoSpeedUp; }

bool Player_FupaoUse::isOnHull() const { return SetPosID >= Player_Weapon_SetPos::kFirstOnHull; }

void Player_FupaoUse::started() {
  WeaponSlot::started();
  Cd.resize(Hitdian.size());
  SetPosID = object().get<Player_Weapon_SetPos>().SetPos_ID;
  if (!isOnHull()) return;
  WeaponUse_obj->parent(User_Obj.get());
  WeaponUse_obj->localAngle(0);
  WeaponUse_obj->localDepth(-0.1f);  // between hull and turret
}

void Player_FupaoUse::pattern() {
  CanFire = true;
  if (!isSwitchedOn() || !hasTargetAhead()) return;
  for (std::size_t barrel = 0; barrel < Hitdian.size(); ++barrel) {
    const float lag = Cd_Max * 0.5f * float(barrel);
    if (!hasShells() || !hasPassed(Cd[barrel], Cd_Max + lag)) continue;
    Cd[barrel] = lag;
    arm();
    Shots->release("Fly", *Hitdian[barrel]);
    Fire_Effect(*Hitdian[barrel]);
    --shells();
    kick();
  }
}
