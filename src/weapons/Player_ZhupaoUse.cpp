#include "weapons/Player_ZhupaoUse.h"

#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player.h"

COMPONENT(Player_ZhupaoUse);

void Player_ZhupaoUse::fields(Fields& f) {
  WeaponSlot::fields(f);
  f("Hitdain_SpecialWeapon", Hitdain_SpecialWeapon);
  f("Shakes", Shakes);
  f("WearMin", WearMin);
  f("WearMax", WearMax);
}

float Player_ZhupaoUse::cooldownSkill() const { return Game_Hunter::Skill_TankZhupaoCD; }

Shooter Player_ZhupaoUse::shooter() const {
  Shooter gun = WeaponSlot::shooter();
  gun.superCrit = true;
  gun.superCritValue = Game::SuperCrit + SuperCrit_Value;
  return gun;
}

bool Player_ZhupaoUse::firesSpecialShell() const { return tank().Fire_WeaponBySpecial_on[PosID]; }

bool Player_ZhupaoUse::isGateOpen() const { return requested() && (Use_OK || firesSpecialShell()); }

void Player_ZhupaoUse::endRequest() { requested() = tank().Fire_WeaponBySpecial_on[PosID] = false; }

void Player_ZhupaoUse::pattern() {
  CanFire = true;
  if (!isGateOpen()) return;
  beginShot();
  if (!firesSpecialShell()) {
    arm();
    shoot();
    --shells();
  }
  if (WearMax > 0) wear(randomInt(WearMin, WearMax + 1));
  if (Shakes) ShakeCamera::tremble(30);
  recoil(Recoil);
  endRequest();
  for (const Ref<Object>& muzzle : Hitdian) Fire_Effect(*muzzle);
}

void Player_ZhupaoUse::shoot() {
  for (const Ref<Object>& muzzle : Hitdian) Shots->release("Fly", *muzzle);
  if (Shots->object().child("GroundBlast")) Shots->release("GroundBlast", *User_Obj);
}
