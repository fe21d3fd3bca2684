#include "items/Player_Cpu.h"

#include <algorithm>
#include <utility>

#include "areas/objects/Scene_Thunder.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Intercept.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/behaviours/Rotators.h"
#include "items/Game_TankWeapon.h"
#include "items/MountedPart.h"
#include "vehicles/Player.h"
#include "weapons/ZB_Player_Cpu14.h"
#include "weapons/ZB_Player_Cpu7.h"

COMPONENT(Player_Cpu);

namespace {

const std::string kEclipseArray = "Cpu9";

struct Bonus {
  int crit = 0;  // percent
  int attack = 0;
  float attackRate = 0, defenceRate = 0;
  float sight = 0;          // share added to the view distance
  bool sightGrows = false;  // with every reform
  bool intercepts = false, reactionTime = false, drifts = false, jamProof = false;

  void fields(Fields& f) {
    f("crit", crit);
    f("attack", attack);
    f("attackRate", attackRate);
    f("defenceRate", defenceRate);
    f("sight", sight);
    f("sightGrows", sightGrows);
    f("intercepts", intercepts);
    f("reactionTime", reactionTime);
    f("drifts", drifts);
    f("jamProof", jamProof);
  }
};

const BonusTable<Bonus>& bonuses() {
  static const BonusTable<Bonus> table("tables/control_system_bonuses");
  return table;
}

const DataCheck check("control system bonuses",
                      [](Problems& problems) { bonuses().check(problems, parts::Kind::Cpu); });

// Tells whatever the device is made of whom it serves.
void linkDevice(Object& device, Object& tank) {
  if (auto* interceptor = device.find<Bullet_Intercept>()) interceptor->Tag_UserObj = tank;
  if (auto* follower = device.find<V3_Rot_toTag>()) follower->Tag = tank;
  if (auto* wall = device.find<ZB_Player_Cpu7>()) wall->User_obj = tank;
  if (auto* cloud = device.find<ZB_Player_Cpu14>()) cloud->User_obj = tank;
  if (auto* field = device.find<Scene_Thunder>()) {
    field->User_obj = tank;
    field->Distance = 30;
  }
}

}  // namespace

void Player_Cpu::fields(Fields& f) {
  PartCatalogue::fields(f);
  f("Player_Cpu6_obj", Player_Cpu6_obj);
  f("Player_Cpu7_obj", Player_Cpu7_obj);
  f("Player_Cpu14_obj", Player_Cpu14_obj);
  f("Cpu9_Effect", Cpu9_Effect);
}

void Player_Cpu::started() {
  writeModels(parts::Kind::Cpu);
  Set();
}

void Player_Cpu::Set() {
  Use_WeaponList = parts::inUse(parts::Kind::Cpu);
  Use_ID = parts::modelOf(Use_WeaponList);
  Cpu_obj_ReTurn = true;
  CloseOther();
  publishBonuses();
  if (Use_ID == kEclipseArray) {
    Cpu9_ReTurn();
  } else {
    Cpu9_StateOn = false;
    Cpu9_Power = 0;
  }

  if (!Use_ID.empty()) {
    Player::CpuValueGet = true;
  } else {
    Game_TankWeapon::findReplacement(parts::Kind::Cpu);
    ReTurn = true;
  }
}

void Player_Cpu::publishBonuses() const {
  const Bonus bonus = bonuses().of(Use_ID);
  const int level = bonus.sightGrows ? parts::reformLevel(Use_WeaponList) : 0;
  Player::Crit_cpu = bonus.crit;
  Player::Atk_cpu = bonus.attack;
  Player::AtkRate_cpu = bonus.attackRate;
  Player::DefRateUp_cpu = bonus.defenceRate;
  Player::See_cpu = levelFactor(level) * bonus.sight;
  Player::IsIntercept_on = bonus.intercepts;
  Player::IsReactionTime_on = bonus.reactionTime;
  Player::PerfectDrift_on = bonus.drifts;
  Player::Immune_Debuff_Auto = bonus.jamProof;

  // No model gives these for good.
  Player::AtkZhupao_cpu = Player::AtkFupao_cpu = Player::AtkSe_cpu = 0;
  Player::AtkRateZhupao_cpu = Player::AtkRateFupao_cpu = Player::AtkRateSe_cpu = 0;
  Player::SuperCrit_cpu = Player::DefUp_cpu = Player::DebuffResist_cpu = 0;
  Player::CritValue_cpu = Player::SuperCritRate_cpu = 0;
}

void Player_Cpu::CloseOther() { destroy(std::exchange(Cpu9_Effect_Tag, nullptr)); }

void Player_Cpu::frame() {
  if (std::exchange(ReTurn, false)) Set();
  if (Game::User_Num != kOwnTank || !Game::Player_obj) return CloseOther();
  if (Use_ID == kEclipseArray && hasPassed(ReTurnCD, 1)) Cpu9_ReTurn();
}

void Player_Cpu::Cpu9_ReTurn() {
  if (!Game::Player_tank_obj_Tag) return;
  Object& tank = *Game::Player_tank_obj_Tag;
  updateCharge();

  // Charged it fires fast at close quarters; uncharged it snipes.
  const float sign = Cpu9_StateOn ? -1 : 1;
  Player::CritValue_cpu = sign * 0.3f;
  Player::See_cpu = sign * 0.5f;
  tank.get<RoleAttributes>().WeaponCD(sign * -0.2f, 1.5f, Use_ID);
  showOnTank(tank, Cpu9_Effect, Cpu9_Effect_Tag, Cpu9_StateOn);
}

void Player_Cpu::updateCharge() {
  constexpr int kFull = 100, kChargeASecond = 20, kSecondsKeptInPeace = 10;
  if (Game::Player_IsKeepHit) {
    Cpu9_Power = std::min(Cpu9_Power + kChargeASecond, kFull);
    if (Cpu9_Power == kFull) Cpu9_StateOn = true;
  } else if (!Cpu9_StateOn) {
    Cpu9_Power = std::max(Cpu9_Power - kChargeASecond, 0);
  } else if (Game::IsFire) {
    Cpu9_StateOn_timer = 0;
  } else if (++Cpu9_StateOn_timer >= kSecondsKeptInPeace) {
    Cpu9_StateOn_timer = 0;
    Cpu9_Power = 0;
    Cpu9_StateOn = false;
  }
}

void Player_Cpu::lateFrame() {
  if (!Cpu_obj_ReTurn || !Game::Scene_TagObj) return;
  Cpu_obj_ReTurn = false;
  refreshDevice("Cpu6", Player_Cpu6_obj, Player_Cpu6);
  refreshDevice("Cpu7", Player_Cpu7_obj, Player_Cpu7);
  refreshDevice("Cpu14", Player_Cpu14_obj, Player_Cpu14);
}

void Player_Cpu::refreshDevice(const char* model, const Ref<Object>& source, Ref<Object>& device) {
  const Player* tank = Game::User_Num == kOwnTank ? Player::own() : nullptr;
  if (!tank || tank->Id_Cpu != model) {
    if (device) device->activate(false);
    return;
  }
  if (!Game::Player_obj || Game::Player_Pos == Game::Zero_V3 || tank->Naijiu_Cpu <= 0) return;

  if (!device) device = instantiate(*source, Game::Player_obj->place(), Game::Player_obj->angle());
  device->activate(true);
  linkDevice(*device, *Game::Player_obj);
}
