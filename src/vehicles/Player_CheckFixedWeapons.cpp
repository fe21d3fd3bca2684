#include "vehicles/Player_CheckFixedWeapons.h"

#include "combat/hit/Hit_Obj.h"
#include "vehicles/Player.h"
#include "weapons/WeaponSlot.h"

COMPONENT(Player_CheckFixedWeapons);

void Player_CheckFixedWeapons::started() {
  if (WeaponUse_obj) WeaponPosID = WeaponUse_obj->get<WeaponSlot>().PosID;
}

void Player_CheckFixedWeapons::lateFrame() {
  Hit_Obj* hit = object().find<Hit_Obj>();
  if (!hit || !std::exchange(hit->Hit_tip, false)) return;
  if (Player* tank = Player::own(); tank && oneIn(100)) --tank->Naijiu_Weapon[WeaponPosID];
}
