#include "enemies/machines/Npc_GroundMecha.h"

#include "combat/Effects.h"

namespace {
constexpr float kFlightSpeed = 5, kLongestFlight = 3, kArrival = 0.5f;
}  // namespace

COMPONENT(Npc_GroundMecha);

void Npc_GroundMecha::fields(Fields& f) {
  Gunman::fields(f);
  f("LockTag_obj", LockTag_obj);
  f("FollowTagObj", FollowTagObj);
  f("Pengqi_obj", Pengqi_obj);
  f("Baoqi_obj", Baoqi_obj);
  f("Effect_obj", Effect_obj);
  f("heat", heat);
  f("Npc_top_an", Npc_top_an);
}

void Npc_GroundMecha::validate(Problems& problems) {
  Gunman::validate(problems);
  problems.require(Pengqi_obj && heat.steam, "it needs Pengqi_obj and steam");
  requireStates(problems, "Npc_an", Npc_an, {"Drop"});
  requireStates(problems, "Npc_top_an", Npc_top_an, {"Wait", "Hit", "Dead"});
}

void Npc_GroundMecha::prepare() {
  Gunman::prepare();
  BeHit_InOut = true;
  spawnAt(Baoqi_obj, object());
  showFlying(true);
}

void Npc_GroundMecha::showFlying(bool flying) {
  object().get<Collider>().trigger(flying);
  Pengqi_obj->activate(flying);
}

void Npc_GroundMecha::alive() {
  Gunman::alive();
  heat.pass();
}

void Npc_GroundMecha::act() { IsDown_on ? Gunman::act() : descend(); }

// With nothing to come down on, it lands where it is.
void Npc_GroundMecha::descend() {
  play("Drop");
  if (LockTag_obj) {
    object().angle(Rot_z = headingTo(LockTag_obj->place()));
    advance(kFlightSpeed);
  }
  const bool isThere = LockTag_obj && distance(object().place(), LockTag_obj->place()) <= kArrival;
  if (!isThere && !hasPassed(IsDown_timer, kLongestFlight)) return;

  LockTag_obj = nullptr;
  IsDown_on = true;
  showFlying(false);
  giveWay();  // or it would stay wedged on the player's hull
  spawnAt(Effect_obj, object());
}

void Npc_GroundMecha::rest() {
  gun.cease();
  if (FollowTagObj && distance(object().place(), FollowTagObj->place()) > kArrival)
    walkTo(FollowTagObj->place());
  else
    play("Wait");
  turret.turn(*this, Rot_z, turret.restRate);
}

void Npc_GroundMecha::workGun() {
  if (heat.Hot_on) return gun.cease();
  Gunman::workGun();
  if (!footwork.walks()) heat.gather(object());
}

void Npc_GroundMecha::fire() {
  Gunman::fire();
  Npc_top_an->restart("Hit");
}

void Npc_GroundMecha::die() {
  showFlying(false);
  heat.steam->activate(false);
  Npc_top_an->play("Dead");
  Gunman::die();
}
