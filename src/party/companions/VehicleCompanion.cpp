#include "party/companions/VehicleCompanion.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "party/Game_Team.h"

COMPONENT(VehicleCompanion);

void VehicleCompanion::fields(Fields& f) {
  Companion::fields(f);
  f("mannedTalk", mannedTalk);
  f("inertTalk", inertTalk);
  f("followTurn", followTurn);
  f("followCreep", followCreep);
  f("skillArmour", skillArmour);
  f("untouchableInBlur", untouchableInBlur);
  f("firesBeforeAiming", firesBeforeAiming);
  f("closesIn", closesIn);
  f("Effect_track", Effect_track);
  f("Say_Skill_obj", Say_Skill_obj);
}

void VehicleCompanion::validate(Problems& problems) {
  Companion::validate(problems);
  problems.require(Say_Skill_obj && mannedTalk != 0 && inertTalk != 0,
                   "it needs Say_Skill_obj, mannedTalk and inertTalk");
}

std::string VehicleCompanion::healthKey() const { return Game_Team::key(stats().ID, "TankHp"); }

void VehicleCompanion::prepare() {
  Companion::prepare();
  if (Light_obj) Light_obj->activate(false);
  showTracks(false);
}

void VehicleCompanion::alive() {
  RoleAttributes& own = stats();
  own.NpcSay_Num = own.On ? mannedTalk : inertTalk;
  if (hasOrder()) reversal.stop();
  Companion::alive();
  if (!own.On || own.State_Inaction || isHeld()) showTracks(false);
  if (untouchableInBlur) own.IsImmune_Hit = isProtected || own.Canying_on;
}

void VehicleCompanion::willComeBack() { Game::GC_ReTurn_on = true; }

void VehicleCompanion::announceSkill() {
  Game_Team::SkillUse_ID = stats().ApcID;
  instantiate(*Say_Skill_obj, object().place());
  if (skillArmour > 0) stats().SuperArmor_value = skillArmour;
}

void VehicleCompanion::die() {
  Companion::die();
  const std::string ID = stats().ID;
  Game_Team::Feel(ID, -5);
  object().activate(false);
  if (oneIn(2)) {
    sayDefeat("呼呼！");
    Game_Team::TankOver(ID, object().place());
  } else {
    sayDefeat("撤退！");
    Game_Team::dismiss(ID);
  }
}

void VehicleCompanion::chase(Object&) {
  if (hasOrder()) reversal.stop();
  if (reversal.Speed_RD)
    Rot_z += swerve();
  else
    steer();
  driveInFight();
  if (!firesBeforeAiming) turret.aim(*this);
  fight();
  if (firesBeforeAiming) turret.aim(*this);
}

void VehicleCompanion::driveInFight() {
  const bool drives = !stats().Debuff_Engine_on && !isHeld(), stays = isAtPost();
  showTracks(drives && !stays);
  if (!drives) return stood();
  if ((closesIn || hasOrder()) && !reversal.Speed_RD)
    turnPastPlayer(turnRate);
  else
    turn(turnRate);
  if (!stays) advance(Speed * orderPace());
  drove();
}

void VehicleCompanion::keepUp(float way) {
  Rot_z += followingSwerve();
  if (!stats().Debuff_Engine_on && !isHeldFollowing()) {
    showTracks(true);
    turn(followTurn * clamp(way, 0.1f, 5));
    if (reversal.Speed_RD) {
      advance(Speed);
    } else if (hasOrder()) {
      turn(300);
      advance(Speed * orderPace());
    } else {
      advance(Speed * clamp(way - followingDistance(), followCreep, 3));
    }
    drove();
  }
  turret.rest(*this);
}

void VehicleCompanion::wait() {
  showTracks(false);
  stood();
}

void VehicleCompanion::showTracks(bool shown) const {
  if (Effect_track) Effect_track->activate(shown && stats().On);
}

// The outer pairs leave later and faster, and swing wider.
void VehicleCompanion::emptyPod(Gun& pod) {
  pod.Hit_cd = 0;
  pause();
  for (std::size_t tube = 0; tube < pod.Hitdian.size(); ++tube) {
    const float pair = float(std::min<std::size_t>(tube / 2, 2));
    auto& flight = pod.arm(shooter()).get<Bullet_Track>();
    flight.speed_Start = 3 + pair;
    flight.RotSpeed = 100 - 20 * pair;
    flight.Wait_Timer = 0.1f * pair;
    spawnAt(flight.object(), *pod.Hitdian[tube]);
    if (tube < pod.fire_an.size()) pod.fire_an[tube]->restart("fire");
  }
}
