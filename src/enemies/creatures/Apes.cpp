#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Track.h"
#include "core/PlayerAim.h"
#include "enemies/creatures/Band.h"
#include "enemies/creatures/Creature.h"
#include "engine/sound.h"
#include "units/Turret.h"

namespace {
constexpr float kDodgeSeconds = 3, kAimCone = 20;
constexpr float kCirclingTurnRate = 100;
constexpr float kCirclingRange = 8, kCirclingSeconds = 3;
constexpr float kLeapSeconds = 5, kLeapCone = 10, kLeastLeap = 3, kLeapPush = 3;
constexpr float kThrowRange = 12;
constexpr float kMoveSeconds = 3, kStandSeconds = 5;
}  // namespace

// An ape knows what a gun is: it jumps aside with a cry when one points at it.
class Ape : public Creature {
 public:
  float dodgePush = 3;

  void fields(Fields& f) override {
    Creature::fields(f);
    f("dodgePush", dodgePush);
  }

  void validate(Problems& problems) override {
    Creature::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Fly", "Hit"});
  }

 protected:
  void jump(float push) {
    dart(object().up() * push);
    Firing = true;
    play("Fly");
    hop(1.2f, 0.2f, /*isJump=*/true);
  }

  void dodgeAim() {
    DodgeLock_timer += frameTime();
    if (DodgeLock_timer < kDodgeSeconds || Firing) return;
    if (!isWithinAngle(Player_paotai_up(), object().place() - Game::Player_Pos, kAimCone)) return;
    DodgeLock_timer = 0;
    Rot_z = headingTo(Tag_V3);
    object().angle(Rot_z + (oneIn(2) ? 90.f : -90.f));
    shout("嗷！");
    sound::playAt("ape_shriek", object().place());
    jump(dodgePush);
  }

 private:
  float DodgeLock_timer = 0;
};

// It bounds up to its target, runs and leaps about near it, and hurls what it finds at the place where the target is.
class ThrowingApe : public Ape {
 public:
  float throwSeconds = 0;
  int impact = 0;             // of a throw, before its size counts
  Attack Skill_obj;           // what it throws; its landing does the harm
  Attack Skill_Hit_obj2;      // the swipe of the throwing hand
  Ref<Object> Skill_Hitdian;  // that hand
  Ref<Object> marker;         // shows where the throw will land

  void fields(Fields& f) override {
    Ape::fields(f);
    f("throwSeconds", throwSeconds);
    f("impact", impact);
    f("Skill_obj", Skill_obj);
    f("Skill_Hit_obj2", Skill_Hit_obj2);
    f("Skill_Hitdian", Skill_Hitdian);
    f("marker", marker);
  }

  void validate(Problems& problems) override {
    Ape::validate(problems);
    problems.require(throwSeconds > 0 && Skill_Hitdian && marker, "it needs throwSeconds, Skill_Hitdian and marker");
  }

 protected:
  void prepared() override {
    Ape::prepared();
    Skill_obj.Atk = toInt((Biology_Rate * 0.2f + 1) * float(impact));
  }

  void chase(Object&) override {
    if (!isBusy()) run();
    if (!Firing && toTag_V3 <= kThrowRange && hasPassed(Skill_timer, throwSeconds)) hurl();
    dodgeAim();
  }

 private:
  void run() {
    Rot_z = headingTo(Tag_V3);
    if (toTag_V3 > kCirclingRange)
      turn(turnRate);
    else
      circle();
    const bool bounds = toTag_V3 >= kCirclingRange;
    if (!Firing) play(bounds ? "Fly" : "Run");
    advance(bounds ? 2 * Speed : Speed);
  }

  void circle() {
    Object& self = object();
    if (hasPassed(timer_run, kCirclingSeconds) || distance(self.place(), run_on_tag) <= stroll.arrival) choosePoint();
    self.angle(turnToward(self.angle(), headingTo(run_on_tag), kCirclingTurnRate * frameTime()));

    Jump_timer += frameTime();
    const Vec2 way = run_on_tag - self.place();
    if (Jump_timer < kLeapSeconds || length(way) < kLeastLeap || !isWithinAngle(self.up(), way, kLeapCone)) return;
    Jump_timer = 0;
    timer_run = kCirclingSeconds;
    jump(kLeapPush);
  }

  void hurl() {
    Firing = true;
    Skill_timer = float(randomInt(0, 3));
    object().angle(Rot_z);
    play("Hit");

    Shooter thrower = shooter();
    thrower.target = instantiate(*marker, Tag_V3);
    thrower.range = toTag_V3;
    const auto& flight = Skill_obj.release(thrower, *Skill_Hitdian).get<Bullet_Track>();
    destroy(*thrower.target, toTag_V3 / flight.Speed);
    int& chill = flight.Effect_baozha->get<Hit_Obj>().Debuff_Ice_value;
    chill = toInt(Biology_Rate * float(chill));
    Skill_Hit_obj2.release(shooter(), *Skill_Hitdian);
  }

  float Jump_timer = 0, Skill_timer = 0;
};

// It spirals round its target with a gun on its back, and fires only for a while after it has been aimed at.
class ArmedApe : public Ape {
 public:
  Turret turret;
  Gun Bullet;

  void fields(Fields& f) override {
    Ape::fields(f);
    f("turret", turret);
    f("Bullet", Bullet);
  }

 protected:
  void prepared() override {
    Ape::prepared();
    Move_timer = float(randomInt(0, 200)) / 100;
  }

  void alive() override {
    Ape::alive();
    if (hasPassed(Rot_timer, kSpiralSideSeconds)) Rot_temp = 1 - Rot_temp;
    if (hasPassed(Move_timer, Move ? kMoveSeconds : kStandSeconds)) Move = !Move;
    Bullet.warn(Firing && isEngaged() && !stats().State_Inaction);
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3) + aside(spiralAngle(bandOf(toTag_V3, See_Num)));
    const bool standsToFire = Firing && !Move;
    if (!standsToFire) {
      turn(kCirclingTurnRate);
      advance(Speed);
      play("Run");
    }
    turret.aim(*this);
    if (standsToFire && work(Bullet)) play("Hit");
    dodgeAim();
  }

  void rest() override {
    Ape::rest();
    turret.rest(*this);
  }

  void die() override {
    Bullet.cease();
    Ape::die();
  }

 private:
  bool Move = false;  // it does not stop, not even to fire
  float Move_timer = 0, Rot_timer = 0;
};

class Npc_BlackMokey : public ThrowingApe {};
class Npc_SnowMonster : public ThrowingApe {};
class Npc_ArmedBlackMokey : public ArmedApe {};
class Npc_ArmedSnowMonster : public ArmedApe {};

COMPONENT(ThrowingApe);
COMPONENT(ArmedApe);
COMPONENT(Npc_BlackMokey);
COMPONENT(Npc_SnowMonster);
COMPONENT(Npc_ArmedBlackMokey);
COMPONENT(Npc_ArmedSnowMonster);
