/*
 * Keeps the own tank running from frame to frame. started restores health and armour and asks for
 * a rebuild; after that each lateFrame goes through keepUp and then saves. keepUp rebuilds on
 * request, holds the values in bounds, updates the speeds and ends in die when the health is gone.
 * The mounted parts report through the static ...ValueGet flags, and until engine and chassis have
 * done so the health is neither clamped, saved nor taken for a death.
 */
#include "vehicles/Player.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "items/Player_Chassis.h"
#include "items/Player_Cpu.h"
#include "items/Player_Power.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player_Replace.h"
#include "vehicles/Player_Tow.h"
#include "weapons/Player_SpecialWeapon.h"
#include "weapons/WeaponSlot.h"

COMPONENT(Player);

Player* Player::own() { return Game::Player_tank_obj_Tag ? Game::Player_tank_obj_Tag->find<Player>() : nullptr; }

void Player::fields(Fields& f) {
  Vehicle::fields(f);
  f("Paotai_rot", Paotai_rot);
  f("Tow_dian_obj", Tow_dian_obj);
  f("Effect_slow", Effect_slow);
  f("Chongji_obj", Chongji_obj);
  f("Light_red", Light_red);
}

Player_Replace& Player::look() const { return object().get<Player_Replace>(); }

Vec2 Player::weaponPlace(int slot) const { return (Weapon_obj[slot] ? *Weapon_obj[slot] : object()).place(); }

// The control system is left out: a tank without its bonuses still counts as assembled.
bool Player::isAssembled() const { return ChassisValueGet && PowerValueGet && Hp_max > 0; }

void Player::started() {
  See_Num = 18;
  Name = secure().getText("RwTankName");
  Tank_Color_ID = plain().getInt("Tank_Color_ID");
  Tow_on = Hitting = Hit_Waitting = false;
  // These are static and outlast a tank, so they are cleared to make the parts publish again. It
  // also keeps the saveLiveValues inside GetWeaponSet from writing health before there is an
  // Hp_max to measure it by.
  CpuValueGet = PowerValueGet = ChassisValueGet = false;
  if (secure().getInt("Town_Save_Lado") == 0) {
    // Stands for full health: keepUp cuts it to Hp_max once the tank is assembled.
    plain().setInt("Hp", 99'999'999);
    plain().setInt("Sp", 500);
  }
  stats().Hp = plain().getInt("Hp", 99'999'999);
  stats().Sp = plain().getInt("Sp", 500);
  stats().IsCanRideUse = true;

  Player_Tow::Tank_TowDian_obj = Tow_dian_obj;
  UI_fire::Tip_otherPos(object(), Name.empty() ? "战车" : Name, true, 999);
  ReTurn = true;
  GetWeaponSet();
}

void Player::destroyed() { saveLiveValues(); }

void Player::workFittings() {
  earnDrift();
  endDrift();
}

void Player::aimTurrets() {
  if (Tag_obj) Paotai_rot_z = heading(object().place(), Tag_V3, Paotai_rot_z);
  if (Lock_paotai_rot) return restTurrets();
  const bool aims = aimsAtTarget();
  // The debuff blocks only the way back to the hull's heading; a turret with something to aim at
  // still turns.
  if (aims || !stats().Debuff_Auto_on)
    Paotai_rot->angle(turnToward(Paotai_rot->angle(), aims ? Paotai_rot_z : object().angle(), turretStep(aims)));
}

void Player::lateFrame() {
  keepUp();
  saveLiveValues();
}

void Player::keepUp() {
  refreshViewWhenDue();
  // Before the clamps, so that they use the limits of the parts now mounted.
  if (ReTurn) rebuild();

  RoleAttributes& own = stats();
  if (isAssembled()) {
    own.Hp = clamp(own.Hp, 0, Hp_max);
    own.Sp = clampCount(own.Sp);
    Sp_max = clampCount(Sp_max);
  }
  if (!isDriven()) Hitting = Hit_Waitting = false;
  if (Game::InTown) Auto_MoveSpeed_value = 0;
  if (isDriven() && own.Hp < 1 && isAssembled()) own.Debuff_TankNoDown_on = true;
  // When upkeep says no, the speeds, the death and the requests below are all left out for this
  // frame.
  if (!upkeep()) return;

  Game::IsReactionTime_on = IsReactionTime_on && CpuSet_ReactionTime == 1;
  updateSpeeds();
  if (own.Hp < 1 && isAssembled()) die();

  // A part that has not published is asked again in every frame that gets this far, and the tank
  // is rebuilt along with it.
  if (!CpuValueGet) Player_Cpu::ReTurn = ReTurn = true;
  if (!PowerValueGet) Player_Power::ReTurn = ReTurn = true;
  if (!ChassisValueGet) Player_Chassis::ReTurn = ReTurn = true;
}

void Player::showEngine(bool running) {
  Sound& engine = object().get<Sound>();
  engine.mute = !running;
  // Speed counts alike in both directions: 2 gives 1.1, and from about 4.7 on the pitch stays at
  // 1.5.
  engine.pitch = clamp(0.8f + 0.15f * std::abs(Move_Speed), 0.8f, 1.5f);
  look().showTracks(running && !Game::BackUp);
  Effect_slow->activate(running && isLabouring());
}

bool Player::usesFitting() const {
  return Player_SpecialWeapon::SpecialWeapon_On || Player_SpecialWeapon::AuxiliaryDevice_On;
}

void Player::setView() {
  setTankView(TankMass, SeeUp_all, SuperCritRateUp_all, SuperCritUp_all);
  Game::CritValue += CritValueUp_all;
  const Vec2 velocity = object().get<Body>().velocity;
  // Brake_Sniper still holds the previous state, so the dust appears once, as Player_Sniper
  // switches on. The axes are tested apart: (5, 0) is fast enough, (3, 4) is not.
  if (Game::Player_Sniper && !Brake_Sniper && std::max(std::abs(velocity.x), std::abs(velocity.y)) >= 5)
    instantiate(*Chongji_obj, object().place(), object().angle());
  Brake_Sniper = Game::Player_Sniper;
}

void Player::ReTurnView() {
  // First, because Crit uses the new sum, and because rebuild calls this ahead of Check, whose Def
  // needs the defence bonuses.
  sumBonuses();
  Crit = clamp(CritUp_all + Game_Hunter::Skill_TankCrit, 0, 100);

  const bool lit = Game::User_Num == kOwnTank && !Dead && (Game::InNight_on || Game::InSide_on);
  Light_red->activate(lit && look().TopLight_On);
  if (look().Light_Obj) look().Light_Obj->activate(lit && !stats().IsAlpha);
  hushIdleEngine();
}

void Player::ColseOther() {
  // A parked tank is refreshed while the hunter walks: the spot that he has tapped is not the tank's to drop.
  if (isDriven() || object().tag() == Tag::Player) Game::Move_TagPos = Game::Null_V3;
  showEngine(false);
  if (Auto_MoveSpeed_effect_obj) Auto_MoveSpeed_effect_obj->activate(false);
  if (Power_Strengthen_effect_obj) Power_Strengthen_effect_obj->activate(false);
  for (int slot = 0; slot < kSlots; ++slot) {
    Fire_Weapon_on[slot] = Fire_WeaponBySpecial_on[slot] = false;
    if (Weapon_obj[slot]) Weapon_obj[slot]->get<WeaponSlot>().Clear();
  }
}

void Player::park() {
  ColseOther();
  freezeParked();
  // standAt runs in the condition, so a locked turret takes the hull's angle as it is after that
  // call.
  if (const Parking spot("Tank"); standAt(spot))
    Paotai_rot->angle(Lock_paotai_rot ? object().angle() : plain().getFloat(spot.key("PaotaiRot")));
  Auto_MoveSpeed_value = 0;
}

void Player::die() {
  ReTurnCD = 1;
  ReTurn = UI_fire::ReTurn = true;
  ColseOther();
  blowUp();
  Game::Game_AllReTurn();
  // The rebuild requested above comes in the next frame, when ReTurnView finds Dead set and puts
  // the lights out.
  Dead = Game::Dead = true;
}
