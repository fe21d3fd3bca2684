#include "items/Player_Power.h"

#include <utility>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "hud/UI_fire.h"
#include "items/Game_TankWeapon.h"
#include "items/MountedPart.h"
#include "vehicles/Player.h"

COMPONENT(Player_Power);

void Player_Power::fields(Fields& f) {
  PartCatalogue::fields(f);
  f("Power6_Effect", Power6_Effect);
}

void Player_Power::started() {
  writeModels(parts::Kind::Power);
  Set();
}

void Player_Power::Set() {
  Use_WeaponList = parts::inUse(parts::Kind::Power);
  Use_ID = parts::modelOf(Use_WeaponList);
  CloseOther();
  publishFeatures();

  if (!Use_ID.empty()) {
    Player::PowerValueGet = true;
  } else {
    Game_TankWeapon::findReplacement(parts::Kind::Power);
    ReTurn = true;
  }
}

void Player_Power::publishFeatures() const {
  Player::MoveSpeed_StartAcceleration_on = Use_ID == "Power5";
  Player::OverloadOperation_on = Use_ID == "Power6";
  Player::Immune_Debuff_Engine = Use_ID == "Power7";
  Player::Auto_MoveSpeed_on = Use_ID == "Power9";

  const bool auxiliaryEngine = Use_ID == "Power10";
  Player::MoveSpeed_min = auxiliaryEngine ? 0.7f : 0;
  Player::SpeedStart = auxiliaryEngine ? 0.7f : 1;
  Player::SpeedMax = auxiliaryEngine ? 1.3f : 1;

  Player::Power_Strengthen_on = Use_ID == "Power16";
  Player::Power_Strengthen_SpeedMax = Player::Power_Strengthen_on ? 2 : 1;

  // No model gives these.
  Player::DebuffResist_power = 0;
  Player::Immune_Debuff_Move = false;
}

void Player_Power::CloseOther() { destroy(std::exchange(Power6_Effect_Tag, nullptr)); }

void Player_Power::frame() {
  if (std::exchange(ReTurn, false)) Set();
  if (Game::User_Num != kOwnTank || !Game::Player_obj) return CloseOther();
  Player* tank = Use_ID == "Power6" ? Player::own() : nullptr;
  if (!tank) return;

  const bool overloaded = tank->Naijiu_Power >= 1 && tank->T_Di < 0;
  showOnTank(tank->object(), Power6_Effect, Power6_Effect_Tag, overloaded);
  if (overloaded && hasPassed(ReTurnCD, 1)) strain(*tank);
}

void Player_Power::strain(Player& tank) {
  ShakeCamera::tremble(100);
  if (oneIn(50)) tank.DamageOn(1, "Power");

  RoleAttributes& stats = tank.stats();
  if (!oneIn(3) || stats.Sp <= 0) return;
  // It sheds one to four percent of the plates that it carries too many.
  const std::int64_t excess = std::int64_t(stats.Sp) - stats.Sp_max;
  Power6_SpValue = clamp(toInt(float(randomInt(1, 5) * excess) * 0.01f), 1, kMostCount);
  stats.Sp -= Power6_SpValue;
  UI_fire::Tip(UI_fire::Color_Red, join("装甲掉落 ", Power6_SpValue), tank.object().place(), 1);
}
