// The skills of the hunter's twelve weapons, and his four secondary weapons.
#include <algorithm>

#include "combat/Effects.h"
#include "combat/fields/Bullet_Reflex.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_AddForce.h"
#include "combat/shots/Bullet_Arrow.h"
#include "combat/shots/Bullet_Attach.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Pacing.h"
#include "core/behaviours/Lifetimes.h"
#include "core/view/ShakeCamera.h"
#include "hero/HunterFigure.h"
#include "hero/Items_Ejector.h"
#include "hero/Player_1.h"
#include "hero/ZB_Player_1_SecondaryWeapon_1.h"
#include "items/Human_Weapon_all.h"

namespace {

constexpr float kTap = 10;  // up to this power the button was tapped, not held
constexpr float kComboFactors[] = {1, 1.2f, 1.5f};

float& power = Player_1::Skill_IsEnergyStorage_power;

int times(float factor, int attack) { return toInt(factor * float(attack)); }
int chargeCrit() { return toInt(power * 0.3f); }
std::string weaponId() { return join("Human_Weapon_", Player_1::Human_Weapon_Num); }

}  // namespace

Object& Player_1::blow(int variant) const { return *Human_Weapon_obj.at(Human_Weapon_Num).at(variant); }

Object& Player_1::hitPoint() const { return *Skill_HitDian.at(An_state); }

void Player_1::shoot(Object& shot, int attack, bool toSky, int strength, float speed, int moreCrit) {
  arm(shot, attack, toSky, moreCrit);
  shot.get<Bullet_Fly>().Input(stats().HitTag, toSky, toSky, strength, speed, 20, true);
  spawnAt(shot, hitPoint());
}

// It moves with him.
void Player_1::strike(const Object& armed) { instantiateIn(armed, hitPoint()); }

void Player_1::useWeapon() {
  if (Skill_on && !Firing && !Flying) release();
  if (Skill_Hitting && Skill_IsLoop && !Flying) return keepFiring();
  if (std::exchange(Skill_Hitting_an, false) && An_state == "Pao") figure().play("Skill-Pao-Over");
  if (Skill_IsWait) runCharged();
}

void Player_1::release() {
  Firing = true;
  Skill_on = false;
  if (stats().IsNeutral) dropDisguise();
  const bool Skill_isFindTag = Skill_IsAutoRot && hasAim();
  if (Skill_isFindTag) faceTarget();
  Weapon_Atk = attackAt(Skill_AtkRate);
  if (An_state == "Pao") figure().restart("Skill-Pao");
  if (Human_Weapon_Num == kSabre || Human_Weapon_Num == kSword || Human_Weapon_Num == kGloves) First_Hit(FirstHit);

  if (Skill_IsEnergyStorage && Human_Weapon_Num != kSabre && power > kTap) {
    Skill_IsWait = true;
    Human_Weapon_obj_8_HitNum = clamp(toInt(power * 0.3f), 3, 30);
    if (Human_Weapon_Num == kSword) power = 0;
  } else {
    strikeAtOnce(Skill_isFindTag);
    power = 0;
  }
  ++Weapon_HitNum;
}

void Player_1::strikeAtOnce(bool aimed) {
  switch (Human_Weapon_Num) {
    case kRocketLauncher: return shoot(blow(0), Weapon_Atk, Human_Weapon_ToSky, 10, 15);
    case kShotgun:
      arm(blow(0), Weapon_Atk).Debuff_Dizzy_timer = AssistDebuff * 3;
      spawnAt(blow(0), hitPoint());
      stats().Canying_on = true;
      return push(-1);
    case kTankMissile:
      blow(!aimed).get<Hit_Obj>().Debuff_Engine_timer = AssistDebuff * 5;
      return aimed ? launchMissile(20, 5) : shoot(blow(1), Weapon_Atk, Human_Weapon_ToSky, 20, 10);
    case kFalcon: return aimed ? launchMissile(30, 2) : shoot(blow(1), Weapon_Atk, false, 30, 10);
    case kHammer:
      if (auto* air = object().find<Buff_EarthquakeUp>()) {
        air->timer += 999;
        ShakeCamera::tremble(100, 0.1f);
        Weapon_Atk = times(1.2f, Weapon_Atk);
      }
      figure().restart("Skill-Chui");
      return strike(arm(blow(0), Weapon_Atk).object());
    case kSabre:
      if (power >= kTap) {
        push(5);
        stats().Canying_on = true;
      }
      return slash(true);
    case kSword: push(0.3f); return slash(true);
    case kGloves: return punch(arm(blow(0), Weapon_Atk).object());
    case kRevolver: figure().restart("Skill-ShouQiang"); return shoot(blow(0), Weapon_Atk, Human_Weapon_ToSky, 2, 15);
    case kBow:
      power = 0;
      looseArrow(blow(0));
      return push(-0.5f);
  }
}

void Player_1::First_Hit(bool on) {
  if (!on) return;
  FirstHit = false;
  push(7);
  stats().Canying_on = true;
}

void Player_1::launchMissile(int strength, float launchSpeed) {
  const bool sky = Human_Weapon_ToSky;
  arm(blow(0), Weapon_Atk, sky);
  blow(0).get<Bullet_Track>().Input(Tag_obj, stats().HitTag, sky, sky, strength, launchSpeed, 10, 200, true, false, 0,
                                    0, false, 0.2f, 5);
  spawnAt(blow(0), hitPoint());
}

// Forehand, backhand, and a third that ends the combo.
void Player_1::slash(bool grows) {
  if (Weapon_HitNum > 2) Weapon_HitNum = 0;
  figure().restart(join("Skill-", An_state, "-", Weapon_HitNum + 1));
  Object& cut = blow(Weapon_HitNum);
  arm(cut, grows ? times(kComboFactors[Weapon_HitNum], Weapon_Atk) : Weapon_Atk)
      .InputDeBuff_Blood(AssistDebuff * 3, times(0.05f, Weapon_Atk), weaponId());
  if (auto* parry = cut.find<Bullet_Reflex>()) {
    parry->User_obj = object();
    parry->Tag_UserType = stats().HitTag;
  }
  strike(cut);
}

void Player_1::punch(const Object& armed) {
  if (Weapon_HitNum != 1) Weapon_HitNum = 0;
  figure().restart(join("Skill-Quan-", Weapon_HitNum + 1));
  instantiateIn(armed, hitPoint()).move(object().right() * (Weapon_HitNum == 0 ? 0.14f : -0.14f));
}

void Player_1::looseArrow(Object& arrow) {
  const bool sky = Human_Weapon_ToSky;
  figure().restart(power >= 30 ? "JumpBack" : "Skill-GongJian");
  Bullet_Arrow& flight = arrow.get<Bullet_Arrow>();
  Hit_Obj& blast = arm(*flight.Baozha_obj, times(power * 0.15f + 3, Weapon_Atk), sky);
  blast.Crit = 30;
  blast.Debuff_Dizzy_timer = AssistDebuff * 3;
  arm(arrow, times(power * 0.05f + 1, Weapon_Atk), sky, chargeCrit());
  flight.Input(object(), weaponId(), sky, 20);
  spawnAt(arrow, hitPoint());
}

void Player_1::keepFiring() {
  const float time = frameTime() * InstantaneousReaction_speed;
  Firing = true;
  Firing_timer = 0;
  const bool first = !std::exchange(Skill_Hitting_an, true);
  figure().play(An_state == "JiQiang" ? "Skill-JiQiang" : first ? "Skill-Pao-Fire" : "Skill-Pao-Loop");
  if (first) faceTarget();
  if (hasAim()) Player_obj->angle(turnToward(Player_obj->angle(), Auto_rot_z, time * 0.02f * Rot_Speed));

  float& spin = Skill_IsLoop_SpeedUp_value;
  if (Human_Weapon_Num == kMachineGun && hasPassed(Human_Weapon_obj_9_cd, 0.2f, time)) {
    Human_Weapon_obj_9_cd = spin * InstantaneousReaction_speed * 0.04f;
    Player_obj->turn(randomFloat(-spin, spin));
    shoot(blow(0), attackAt(Skill_AtkRate), Human_Weapon_ToSky, 2, 15);
  }
  if (Human_Weapon_Num == kLaser && !Human_Weapon_obj_5_Tag)
    Human_Weapon_obj_5_Tag = instantiateIn(blow(0), hitPoint());
  spin = Skill_IsLoop_SpeedUp ? std::min(spin + frameTime(), 5.f) : 0;
}

void Player_1::runCharged() {
  Firing = true;
  Firing_timer = 0;
  const float time = frameTime() * InstantaneousReaction_speed;
  switch (Human_Weapon_Num) {
    case kHammer: return leapAndSmash(time);
    case kSword: return flurry(time);
    case kGloves:
      arm(blow(1), times(power * 0.02f + 1, Weapon_Atk), false, chargeCrit()).Debuff_Dizzy_timer = chargedStun();
      dash(power * 0.1f);
      punch(blow(1));
      break;
    case kRevolver:
      figure().restart("Skill-ShouQiang");
      shoot(blow(1), times(power * 0.05f + 1, Weapon_Atk), Human_Weapon_ToSky, toInt(power * 0.2f + 2), 15,
            chargeCrit());
      push(-0.5f);
      break;
    case kBow:
      if (std::exchange(Skill_IsWait_state, Charged::Airborne) == Charged::Begins) {
        looseArrow(blow(1));
        push(-power * 0.1f);
        stats().SuperArmor_value = 0;
        stats().Canying_on = true;
      }
      if (!hasPassed(Skill_IsWait_timer, power * 0.001f + 0.1f, time)) return;
      break;
  }
  endCharged();
}

float Player_1::chargedStun() const { return AssistDebuff * (power * 0.03f + 1); }

void Player_1::leapAndSmash(float time) {
  const float flight = power * 0.002f + 0.1f;
  const bool mighty = power >= 50;
  if (std::exchange(Skill_IsWait_state, Charged::Airborne) == Charged::Begins) {
    figure().restart("Fly-Chui");
    stats().SuperArmor_value = 0;
    dash(power * 0.1f);
    if (mighty && !isAirborne()) takeOff(clamp(power * 0.001f + 1, 1.001f, 1.01f), flight, 20);
  }
  if (!hasPassed(Skill_IsWait_timer, flight, time)) return;

  object().get<Body>().velocity = {};
  stats().Canying_on = true;
  figure().restart("Skill-Chui");
  Hit_Obj& smash = arm(blow(mighty), times(power * 0.02f + 1, Weapon_Atk), false, chargeCrit());
  if (mighty) {
    smash.Debuff_Dizzy_timer = chargedStun();
    ShakeCamera::tremble(50);
  }
  strike(smash.object());
  endCharged();
}

void Player_1::flurry(float time) {
  if (Human_Weapon_obj_8_HitNum < 1) return endCharged();
  if (Human_Weapon_obj_8_HitNum > 29) ShakeCamera::tremble(100);
  IsSkill_SpeedUp = 3;
  stats().Canying_on = true;
  if (!hasPassed(Skill_IsWait_timer, 0.2f, time)) return;
  ++stats().SuperArmor_value;
  slash(false);
  ++Weapon_HitNum;
  --Human_Weapon_obj_8_HitNum;
}

void Player_1::endCharged() {
  Skill_IsWait = false;
  Skill_IsWait_state = Charged::Begins;
  Skill_IsWait_timer = power = Skill_IsEnergyStorage_power_now = 0;
  IsSkill_SpeedUp = 1;
  stats().SuperArmor_value = 0;
}

// While he gathers strength, every tenth of it steadies him against blows.
void Player_1::steady() {
  const int whole = toInt(power);
  const bool newTenth = power >= 10 && whole % 10 == 0 && whole != toInt(Skill_IsEnergyStorage_power_now);
  if (!newTenth && (power < 100 || stats().SuperArmor_value >= 1)) return;
  stats().SuperArmor_value += 2;
  Skill_IsEnergyStorage_power_now = power;
}

void Player_1::followWeapons() {
  const bool beams = Skill_Hitting && !Flying && Human_Weapon_Num == kLaser;
  if (Human_Weapon_obj_5_Tag) Human_Weapon_obj_5_Tag->activate(beams);
  figure().carry(Human_Weapon_Num, An_state);
  figure().glow(Skill_IsEnergyStorageing && power > kTap ? power / 100 : 0);
  if (Human_Weapon_Num_Now == Human_Weapon_Num && Human_SecondaryWeapon_Num_Now == Human_SecondaryWeapon_Num) return;
  Human_Weapon_Num_Now = Human_Weapon_Num;
  Human_SecondaryWeapon_Num_Now = Human_SecondaryWeapon_Num;
  Skill_ReTurn();
}

void Player_1::useSecondaryWeapon() {
  Firing = true;
  Human_SecondaryWeapon_on = false;
  if (Human_SecondaryWeapon_Num == kHook) {
    straighten();
    figure().restart("Fire-FaShe");
    if (const Ref<Object>& rope = Human_Weapon_all::Human_SecondaryWeapon_1)
      rope->get<ZB_Player_1_SecondaryWeapon_1>().StartGet(*SW_Hit_hitdian);
    return;
  }

  faceTarget();
  Object& thrown = *Human_SecondaryWeapon_obj.at(Human_SecondaryWeapon_Num);
  if (Human_SecondaryWeapon_Num == kThruster) {
    thrown.get<Items_Ejector>().Input(object(), 2, 20);
    figure().restart("Fire-FaShe");
  } else {
    Hit_Obj& blast = arm(*thrown.get<DestroyAdd2>().Add_obj, attackAt(SW_AtkRate));
    if (Human_SecondaryWeapon_Num == kFireGrenade) {
      blast.InputDeBuff_Fire(AssistDebuff * 5, 30, join("Human_SecondaryWeapon_", Human_SecondaryWeapon_Num));
    } else {
      blast.Debuff_Emp_timer = AssistDebuff * 5;
      thrown.get<Bullet_Attach>().Input(object(), stats().HitTag, false);
    }
    thrown.get<Bullet_AddForce>().Speed = Tag_obj ? clamp(toTag_V3, 0.1f, 6) : 6;
    figure().restart("Fire-TouZhi");
  }
  spawnAt(thrown, *SW_Hit_hitdian);
}
