// What every vehicle goes through in every frame.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "hud/Steering.h"
#include "hud/UI_fire.h"
#include "party/Game_Hunter.h"
#include "vehicles/Vehicle.h"

void Vehicle::refreshViewWhenDue() {
  timer_max = isDriven() ? 0.2f : 10;
  if (!Game::ActionStop && hasPassed(ReTurnCD, timer_max)) ReTurnView();
}

bool Vehicle::upkeep() {
  clampParts();
  if (!isDriven()) {
    if (stats().IsNeutral) IsAlpha_Out();
    return false;
  }

  showOnHud();
  if (Game::InTown) {
    holdStill();
    Game::Move_TagPos = Game::Null_V3;
  }
  if (isPanelOpen() || Game::Player_Sniper) Game::Running_OnClick = false;
  if (areHandsFull() || Game::Player_Sniper) letGoOfControls();
  if (Game::ActionStop) return false;
  upkeepAtTheWheel();
  if (Dead) return false;

  endFinishedTapDrive();
  driveOutOfGate();
  Game::IsFire = toTag_V3 <= See_Num || stats().Debuff_Confusion_on;
  followTown();
  return true;
}

void Vehicle::upkeepAtTheWheel() {
  RoleAttributes& own = stats();
  GetRoleAttributes();
  object().tag(Tag::Player);
  if (!Dead && !Game::InTown && !Game::Player_Sniper && !isRecoiling() && !isMoored()) releaseBody();
  Tip_map_player->activate(true);
  Tip_map_tank->activate(false);
  showEngine(isUnderWay() && !own.Debuff_Engine_on && !Move_Disable && !Dead);

  if (BeHit_InOut) {
    Game::IsFire = true;
    UI_fire::tip_on = false;
    UI_fire::tip_timer = 0;
    if (hasPassed(BeHit_InOut_timer, 10)) BeHit_InOut = false;
  }
  setView();
  if (Game::Player_Sniper) {
    Body& body = object().get<Body>();
    body.drag = kBrakingDrag;
    body.freezeRotation = true;
  }

  const bool attacks = std::ranges::count(Fire_Weapon_on, true) > 0 || usesFitting();
  if (own.IsNeutral && (attacks || own.IsNeutral_Cancel)) IsAlpha_Out();
}

void Vehicle::releaseBody() {
  Body& body = object().get<Body>();
  body.kind = Body::Kind::Dynamic;
  body.drag = kRollingDrag;
  if (body.freezePosition) body.freezePosition = body.freezeRotation = false;
}

void Vehicle::setTankView(int mass, float furtherSight, float superCritRate, int superCritPoints) {
  const bool sniping = Game::Player_Sniper;
  const float view = (Game::IsFire ? 20.f : 16.f) + (sniping ? 2 : 0);
  Game::SeeValue = See_Num = clamp((furtherSight + 1) * view, 0, 40);
  Game::CritValue = Game_Hunter::Skill_TankCritValue + 1.5f;
  Game::SuperCrit =
      toInt((Game_Hunter::Skill_TankSuperCrit + 1 + superCritRate) * float(superCritPoints + (sniping ? 40 : 20)));
  object().get<Body>().mass = float(sniping ? 2 * mass : mass);
}

void Vehicle::followTown() {
  if (Game::InTown == InTown_on) return;
  InTown_on = Game::InTown;
  Body& body = object().get<Body>();
  body.drag = InTown_on ? kStandingDrag : kRollingDrag;
  body.freezeRotation = true;
  if (InTown_on) {
    Move_Disable = false;
    toTag_V3 = Find_TagObj::Nowhere;
  } else {
    restTurrets();
    KeyCode_Rot_z = object().angle();
  }
}

void Vehicle::refreshAttacks() {
  for (int slot = 0; slot < kSlots; ++slot)
    Fire_Weapon_atk[slot] = toInt((AtkRateUp + 1) * float(AtkUp + Fire_Weapon_atkUse[slot]));
  Rot_Speed = Rot_SpeedValue * RotSpeed_rate * (Naijiu_Cpu < 1 ? 0.5f : 1);
}

void Vehicle::hushIdleEngine() {
  if (!isDriven() || Dead || UI_fire::UI_open || Game::Player_Sniper || !(isUnderWay() || Move_Disable))
    showEngine(false);
}

void Vehicle::mend() { regenerate(Hp_max / 1000, Game_Hunter::Skill_AssistArmoredReply); }

// Recoil slows hull and turret for half a second.
void Vehicle::recoverFromRecoil() {
  const bool inRecoil = isRecoiling();
  Rot_Speed_InHit = inRecoil ? 0.05f : 1;
  Move_Speed_InHit = inRecoil ? 0.4f : 1;
  if (!inRecoil) return;
  object().get<Body>().drag = kBrakingDrag;
  if (hasPassed(Hitting_timer, 0.5f)) endRecoil();
}

void Vehicle::GetRoleAttributes() {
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
    UI_fire::Banner(join("系统重启中：", padded(seconds / 60 % 60, 2), ':', padded(seconds % 60, 2)));
  }
}

void Vehicle::answerHit() {
  RoleAttributes& own = stats();
  own.BeHit_On = false;
  BeHit_InOut = true;
  BeHit_InOut_timer = 0;
  if (own.Debuff_Damage_value > 0) DamageOn(std::exchange(own.Debuff_Damage_value, 0), "");
  if (own.Hp != Damage_BeforeHp || own.Sp != Damage_BeforeSp) {
    Damage_BeforeHp = own.Hp;
    Damage_BeforeSp = own.Sp;
    if (oneIn(own.Sp > 0 ? traits.wearArmoured : traits.wearBare)) DamageOn(1, "");
  }
  if (own.IsNeutral) IsAlpha_Out();
  if (traits.trained && Game::IsReactionTime_on) Game::IsReactionTime_CD = 3;
}
