#include "items/Player_Chassis.h"

#include <optional>
#include <utility>

#include "core/Game.h"
#include "core/Pacing.h"
#include "hud/UI_fire.h"
#include "items/Game_TankWeapon.h"
#include "items/MountedPart.h"
#include "vehicles/Player.h"

COMPONENT(Player_Chassis);

namespace {

struct Bonus {
  int crit = 0;  // percent
  float critDamage = 0;
  int attack = 0;
  float attackRate = 0, mainGunRate = 0, specialRate = 0;
  float defenceRate = 0;
  int damageCut = 0;  // points off every hit
  float speedRate = 0;
  int debuffResist = 0;
  bool unbreakableArmour = false;

  void fields(Fields& f) {
    f("crit", crit);
    f("critDamage", critDamage);
    f("attack", attack);
    f("attackRate", attackRate);
    f("mainGunRate", mainGunRate);
    f("specialRate", specialRate);
    f("defenceRate", defenceRate);
    f("damageCut", damageCut);
    f("speedRate", speedRate);
    f("debuffResist", debuffResist);
    f("unbreakableArmour", unbreakableArmour);
  }
};

struct ChassisBonus : Bonus {
  std::optional<Bonus> sniping;  // takes its place while the sniper aim is on

  void fields(Fields& f) {
    Bonus::fields(f);
    f("sniping", sniping);
  }
};

const BonusTable<ChassisBonus>& bonuses() {
  static const BonusTable<ChassisBonus> table("tables/chassis_bonuses");
  return table;
}

const DataCheck check("chassis bonuses", [](Problems& problems) { bonuses().check(problems, parts::Kind::Chassis); });

Bonus bonusOf(const std::string& model) {
  const ChassisBonus bonus = bonuses().of(model);
  return Game::Player_Sniper && bonus.sniping ? *bonus.sniping : bonus;
}

void publish(const Bonus& bonus) {
  // The tank may have been put together earlier in this refresh.
  if (Player::DefRateUp_chassis != bonus.defenceRate || Player::BeHitDown_chassis != bonus.damageCut)
    Player::ReTurn = true;
  Player::Crit_chassis = bonus.crit;
  Player::CritValue_chassis = bonus.critDamage;
  Player::Atk_chassis = bonus.attack;
  Player::AtkRate_chassis = bonus.attackRate;
  Player::AtkRateZhupao_chassis = bonus.mainGunRate;
  Player::AtkRateSe_chassis = bonus.specialRate;
  Player::DefRateUp_chassis = bonus.defenceRate;
  Player::BeHitDown_chassis = bonus.damageCut;
  Player::MoveRateUp_chassis = bonus.speedRate;
  Player::DebuffResist_chassis = bonus.debuffResist;
  Player::Immune_Debuff_Def = bonus.unbreakableArmour;

  // No model gives these.
  Player::SuperCrit_chassis = Player::DefUp_chassis = Player::MoveUp_chassis = 0;
  Player::AtkZhupao_chassis = Player::AtkFupao_chassis = Player::AtkSe_chassis = 0;
  Player::AtkRateFupao_chassis = 0;
}

}  // namespace

void Player_Chassis::started() {
  writeModels(parts::Kind::Chassis);
  Set();
}

void Player_Chassis::frame() {
  if (std::exchange(ReTurn, false)) Set();
  if (Game::User_Num != kOwnTank || !Game::Player_obj || UI_fire::UI_open) return;
  if (!hasPassed(timer, 1)) return;
  const std::string secondsDriven = Use_WeaponList + "_UseExp_Timer";
  secure().setFloat(secondsDriven, secure().getFloat(secondsDriven) + 1);
  Save_Exp(1);
}

void Player_Chassis::Set() {
  Use_WeaponList = parts::inUse(parts::Kind::Chassis);
  Use_ID = parts::modelOf(Use_WeaponList);
  Use_Skin = secure().getInt(Use_WeaponList + "_Skin");
  UseExp_timer = secure().getFloat(Use_WeaponList + "_UseExp_Timer");
  readExperience();
  if (isLevelDue()) Save_Exp(0);
  publish(bonusOf(Use_ID));

  if (!Use_ID.empty()) {
    Player::ChassisValueGet = true;
  } else {
    Game_TankWeapon::findReplacement(parts::Kind::Chassis);
    ReTurn = true;
  }
}

void Player_Chassis::readExperience() {
  UseExp_Lv = parts::drivingLevel(Use_WeaponList);
  UseExp_exp = clampCount(secure().getInt(Use_WeaponList + "_UseExp_Exp"));
  UseExp_expNext = parts::experienceToLeave(UseExp_Lv);
}

bool Player_Chassis::isLevelDue() { return UseExp_exp >= UseExp_expNext && UseExp_Lv < parts::MaxLevel; }

void Player_Chassis::Save_Exp(int Value) {
  if (Use_WeaponList.empty()) Use_WeaponList = parts::inUse(parts::Kind::Chassis);
  readExperience();
  UseExp_exp = clampCount(std::int64_t(UseExp_exp) + Value);
  if (isLevelDue()) {
    UseExp_exp -= UseExp_expNext;
    UseExp_expNext = parts::experienceToLeave(++UseExp_Lv);
    secure().setInt(Use_WeaponList + "_UseExp_Lv", UseExp_Lv);
    ReTurn = true;
  }
  secure().setInt(Use_WeaponList + "_UseExp_Exp", UseExp_exp);
}
