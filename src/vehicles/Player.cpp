#include "vehicles/Player.h"

#include "combat/Find_TagObj.h"
#include "combat/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/ShakeCamera.h"
#include "core/Steering.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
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

namespace {

constexpr float kRollingDrag = 1, kBrakingDrag = 4;

}  // namespace

Player* Player::own() { return Game::Player_tank_obj_Tag ? Game::Player_tank_obj_Tag->find<Player>() : nullptr; }

void Player::fields(Fields& f) {
  f("Paotai_rot", Paotai_rot);
  f("Tow_dian_obj", Tow_dian_obj);
  f("Effect_slow", Effect_slow);
  f("Chongji_obj", Chongji_obj);
  f("Effect_dead", Effect_dead);
  f("Effect_dead_fire", Effect_dead_fire);
  f("Tip_map_player", Tip_map_player);
  f("Tip_map_tank", Tip_map_tank);
  f("Light_red", Light_red);
}

Player_Replace& Player::look() const { return object().get<Player_Replace>(); }

Vec2 Player::weaponPlace(int slot) const { return (Weapon_obj[slot] ? *Weapon_obj[slot] : object()).place(); }

bool Player::isAssembled() const { return ChassisValueGet && PowerValueGet && Hp_max > 0; }

void Player::started() {
  See_Num = 18;
  Name = secure().getText("RwTankName");
  Tank_Color_ID = plain().getInt("Tank_Color_ID");
  Tow_on = Hitting = Hit_Waitting = false;
  CpuValueGet = PowerValueGet = ChassisValueGet = false;
  if (secure().getInt("Town_Save_Lado") == 0) {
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

void Player::contactStay(const Contact& contact) {
  if (!contact.solid()) offerShip(contact.object);
}

void Player::frame() { driveByStick(); }

void Player::step() {
  if (Game::ActionStop || Dead || !isDriven() || stats().State_Inaction) return;
  trackTarget();
  recoverFromRecoil();
  wearOffMoveDisable();
  earnDrift();
  endDrift();
  if (!Game::IsFire && stats().Hp > 0) regenerate(Hp_max / 1000, Game_Hunter::Skill_AssistArmoredReply);
  driveToTappedSpot();
  aimTurret();
  driveByKeys();
}

void Player::recoverFromRecoil() {
  const bool inRecoil = Hitting || Hit_Waitting;
  Rot_Speed_InHit = inRecoil ? 0.05f : 1;
  Move_Speed_InHit = inRecoil ? 0.4f : 1;
  if (!inRecoil) return;
  object().get<Body>().drag = kBrakingDrag;
  if (hasPassed(Hitting_timer, 0.5f)) Hitting = Hit_Waitting = false;
}

void Player::aimTurret() {
  if (Tag_obj) Paotai_rot_z = heading(object().place(), Tag_V3, Paotai_rot_z);
  if (Lock_paotai_rot) return Paotai_rot->localAngle(0);

  const bool jammed = stats().Debuff_Auto_on;
  const bool aims =
      Tag_obj && (Game::IsFire ? !jammed && toTag_V3 <= See_Num : std::min(toTag_V3, Sniper_Distance) <= See_Num);
  const float most = frameTime() * Rot_Speed * Rot_Speed_InHit;
  if (aims)
    Paotai_rot->angle(
        turnToward(Paotai_rot->angle(), Paotai_rot_z, Game::IsFire && Game::Player_Sniper ? most * 1.5f : most));
  else if (!jammed)
    Paotai_rot->angle(turnToward(Paotai_rot->angle(), object().angle(), most * 0.5f));
}

void Player::lateFrame() {
  upkeep();
  saveLiveValues();
}

void Player::upkeep() {
  timer_max = isDriven() ? 0.2f : 10;
  if (!Game::ActionStop && hasPassed(ReTurnCD, timer_max)) ReTurnView();
  if (ReTurn) rebuild();

  RoleAttributes& own = stats();
  if (isAssembled()) {
    own.Hp = clamp(own.Hp, 0, Hp_max);
    own.Sp = clampCount(own.Sp);
    Sp_max = clampCount(Sp_max);
  }
  clampParts();

  if (!isDriven()) {
    Hitting = Hit_Waitting = false;
    if (own.IsNeutral) IsAlpha_Out();
    return;
  }

  showOnHud();
  if (Game::InTown) {
    holdStill();
    Game::Move_TagPos = Game::Null_V3;
    Auto_MoveSpeed_value = 0;
  }
  if (isPanelOpen() || Game::Player_Sniper) {
    Game::Running_OnClick = false;
    letGoOfControls();
  }
  if (!Game::ActionStop) upkeepAtTheWheel();
  if (own.Hp < 1 && isAssembled()) own.Debuff_TankNoDown_on = true;
  if (Dead || Game::ActionStop) return;

  Game::IsReactionTime_on = IsReactionTime_on && CpuSet_ReactionTime == 1;
  endFinishedTapDrive();
  driveOutOfGate();
  Game::IsFire = toTag_V3 <= See_Num || own.Debuff_Confusion_on;
  followTown();
  updateSpeeds();
  if (own.Hp < 1 && isAssembled()) die();

  if (!CpuValueGet) Player_Cpu::ReTurn = ReTurn = true;
  if (!PowerValueGet) Player_Power::ReTurn = ReTurn = true;
  if (!ChassisValueGet) Player_Chassis::ReTurn = ReTurn = true;
}

void Player::upkeepAtTheWheel() {
  RoleAttributes& own = stats();
  GetRoleAttributes();
  object().tag(Tag::Player);
  if (!Dead && !Game::InTown && !Game::Player_Sniper && !Hitting && !Hit_Waitting) releaseBody();
  Tip_map_player->activate(true);
  Tip_map_tank->activate(false);
  Game::CritValue = Game_Hunter::Skill_TankCritValue + 1.5f + CritValueUp_all;
  showEngine(isUnderWay() && !own.Debuff_Engine_on && !Move_Disable && !Dead);

  if (BeHit_InOut) {
    Game::IsFire = true;
    UI_fire::tip_on = false;
    UI_fire::tip_timer = 0;
    if (hasPassed(BeHit_InOut_timer, 10)) BeHit_InOut = false;
  }
  setViewAndMass();
  brakeForSniping();

  const bool attacks = std::ranges::count(Fire_Weapon_on, true) > 0 || Player_SpecialWeapon::SpecialWeapon_On ||
                       Player_SpecialWeapon::AuxiliaryDevice_On;
  if (own.IsNeutral && (attacks || own.IsNeutral_Cancel)) IsAlpha_Out();
}

void Player::releaseBody() {
  Body& body = object().get<Body>();
  body.kind = Body::Kind::Dynamic;
  body.drag = kRollingDrag;
  if (body.freezePosition) body.freezePosition = body.freezeRotation = false;
}

void Player::showEngine(bool running) {
  Sound& engine = object().get<Sound>();
  engine.mute = !running;
  engine.pitch = clamp(0.8f + 0.15f * std::abs(Move_Speed), 0.8f, 1.5f);
  look().showTracks(running && !Game::BackUp);
  Effect_slow->activate(running && isLabouring());
}

void Player::setViewAndMass() {
  const bool sniping = Game::Player_Sniper;
  const float view = (Game::IsFire ? 20.f : 16.f) + (sniping ? 2 : 0);
  Game::SeeValue = See_Num = clamp((SeeUp_all + 1) * view, 0, 40);
  Game::SuperCrit = toInt((Game_Hunter::Skill_TankSuperCrit + 1 + SuperCritRateUp_all) *
                          float(SuperCritUp_all + (sniping ? 40 : 20)));
  object().get<Body>().mass = float(sniping ? 2 * TankMass : TankMass);
}

void Player::brakeForSniping() {
  if (Game::Player_Sniper) {
    Body& body = object().get<Body>();
    const bool fast = std::max(std::abs(body.velocity.x), std::abs(body.velocity.y)) >= 5;
    if (!Brake_Sniper && fast) instantiate(*Chongji_obj, object().place(), object().angle());
    body.drag = kBrakingDrag;
    body.freezeRotation = true;
  }
  Brake_Sniper = Game::Player_Sniper;
}

void Player::followTown() {
  if (Game::InTown == InTown_on) return;
  InTown_on = Game::InTown;
  Body& body = object().get<Body>();
  body.drag = InTown_on ? kStandingDrag : kRollingDrag;
  body.freezeRotation = true;
  if (InTown_on) {
    Move_Disable = false;
    toTag_V3 = Find_TagObj::Nowhere;
  } else {
    Paotai_rot->localAngle(0);
    KeyCode_Rot_z = object().angle();
  }
}

void Player::ReTurnView() {
  sumBonuses();
  Crit = clamp(CritUp_all + Game_Hunter::Skill_TankCrit, 0, 100);

  const bool lit = Game::User_Num == kOwnTank && !Dead && (Game::InNight_on || Game::InSide_on);
  Light_red->activate(lit && look().TopLight_On);
  if (look().Light_Obj) look().Light_Obj->activate(lit && !stats().IsAlpha);

  if (!isDriven() || Dead || UI_fire::UI_open || Game::Player_Sniper || !(isUnderWay() || Move_Disable))
    showEngine(false);
}

void Player::GetRoleAttributes() {
  RoleAttributes& own = stats();
  MoveSpeed_rate = own.MoveSpeed_rate;
  RotSpeed_rate = own.RotSpeed_rate;
  AtkUp = own.Buff_AtkUp_Value;
  AtkRateUp = own.Buff_AtkRateUp_Value;
  HitTag = own.HitTag;
  object().get<Find_TagObj>().See_Num = See_Num;

  if (isDriven()) {
    Game::Player_State_Inaction = own.State_Inaction;
    if (own.State_Inaction)
      ColseOther();
    else if (own.BeHit_On)
      answerHit();
  }

  if (own.Debuff_Emp_timer > 0) {
    const int seconds = toInt(own.Debuff_Emp_timer);
    UI_fire::Tip_War_on = true;
    UI_fire::Tip_War_text = join("系统重启中：", padded(seconds / 60 % 60, 2), ':', padded(seconds % 60, 2));
  }
}

void Player::answerHit() {
  RoleAttributes& own = stats();
  own.BeHit_On = false;
  BeHit_InOut = true;
  BeHit_InOut_timer = 0;
  if (own.Debuff_Damage_value > 0) DamageOn(std::exchange(own.Debuff_Damage_value, 0), "");
  if (own.Hp != Damage_BeforeHp || own.Sp != Damage_BeforeSp) {
    Damage_BeforeHp = own.Hp;
    Damage_BeforeSp = own.Sp;
    if (oneIn(own.Sp > 0 ? 20 : 10)) DamageOn(1, "");
  }
  if (own.IsNeutral) IsAlpha_Out();
  if (Game::IsReactionTime_on) Game::IsReactionTime_CD = 3;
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
  freezeParked(Parking("Tank"), Paotai_rot.get());
  Tip_map_player->activate(false);
  Tip_map_tank->activate(true);
  letGoOfControls();
  Auto_MoveSpeed_value = 0;
}

void Player::die() {
  ReTurnCD = 1;
  ReTurn = UI_fire::ReTurn = Game::BulletTime_on = true;
  ColseOther();
  Effect_dead_fire->activate(true);
  instantiate(*Effect_dead, object().place(), Effect_dead->angle());
  Game::Game_AllReTurn();
  Dead = Game::Dead = true;
  ShakeCamera::SetZhendong(false, 6, 1);
  holdStill();
}
