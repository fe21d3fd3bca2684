#include <algorithm>
#include <utility>

#include "combat/shots/Bullet_ThrowHit.h"
#include "core/Game.h"
#include "enemies/Enemy.h"

namespace {
constexpr float kGrabCone = 30, kTurned = 180;
constexpr float kGripSeconds = 1, kHoldSeconds = 5, kRestSeconds = 2, kWarningSeconds = 1.5f;
constexpr float kWalkingMass = 200, kBracedMass = 2000;
constexpr float kSpinUp = 18, kSpinDown = 60, kMostSpin = 200, kBlurringSpin = 100;
constexpr float kBallSeconds = 5, kBallRange = 3;
constexpr float kNewBall = 0.2f, kFullBall = 0.6f, kBallGrowth = 0.1f, kBallMass = 200;
}  // namespace

// An armoured dung beetle. Whatever it reaches, it turns its back on, spins with its hind legs and kicks away; when it
// reaches nobody, it rolls a ball of scrap to kick at him.
class Npc_ArmoredSweeper : public Enemy {
 public:
  Ref<Object> Rot_obj;  // all that is seen of it: it turns round while the unit goes on facing its target
  Ref<Object> Hitdian;  // where it holds
  Ref<Object> Hit_obj;  // its ball
  Ref<Object> Hit_Tip;  // the blur round what spins fast
  Ref<Object> Say_obj;  // its cry at a throw
  Ref<Object> lane;     // where the throw will go

  bool TurnAround_on = false;  // it holds
  Ref<Object> Hit_objTag;      // what it holds

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("Rot_obj", Rot_obj);
    f("Hitdian", Hitdian);
    f("Hit_obj", Hit_obj);
    f("Hit_Tip", Hit_Tip);
    f("Say_obj", Say_obj);
    f("lane", lane);
  }

  void validate(Problems& problems) override {
    Enemy::validate(problems);
    problems.require(Rot_obj && Hitdian && Hit_Tip && Say_obj && lane,
                     "it needs Rot_obj, Hitdian, Hit_Tip, Say_obj and lane");
    problems.require(Hit_obj && Hit_obj->find<RoleAttributes>() && dynamicBodyOf(*Hit_obj),
                     "its Hit_obj needs RoleAttributes and a dynamic body");
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 protected:
  void alive() override {
    Enemy::alive();
    Hit_Waittimer = moveToward(Hit_Waittimer, 0, frameTime());
    object().get<Body>().mass = TurnAround_on ? kBracedMass : kWalkingMass;
    expire(TurnAround_on, TurnAround_timer, kGripSeconds);
    if (TurnAround_on) return;
    holdFire();
    Hit_speed = moveToward(Hit_speed, 0, kSpinDown * frameTime());
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3);
    turn(turnRate);
    if (TurnAround_on) return hold();
    Hit_timer = 0;
    if (toTag_V3 > kBallRange && !Hit_objTag && hasPassed(Hit_cd, kBallSeconds)) makeBall();
    walkOn();
  }

  void rest() override {
    if (isHome()) return play("Wait");
    Rot_z = headingTo(Start_v3);
    turn(turnRate);
    TurnAround_on = false;
    walkOn();
  }

  void touching(Object& other) override {
    if (!canGrab(other)) return;
    grab(other);
    isGripping = true;
  }

  void parted(Object& other) override {
    if (Hit_objTag == other) letGo();
  }

  // Once a step, at however many points it touches what it holds.
  void always() override {
    if (!std::exchange(isGripping, false) || !Hit_objTag) return;
    Object& held = *Hit_objTag;
    pull(held);
    if (claw == kTurned) spin(held);
    if (!isBall(held)) return;
    held.localScale(moveToward(held.localScale().x, kFullBall, kBallGrowth * frameTime()));
    held.get<Body>().mass = held.localScale().x * kBallMass;
  }

  void holdFire() override {
    Hit_Tip->activate(false);
    lane->activate(false);
  }

 private:
  bool isBall(const Object& other) const { return other.name == Hit_obj->name; }

  bool canGrab(const Object& other) const {
    const auto* theirs = other.find<RoleAttributes>();
    if (Game::Dead || stats().State_Inaction || Hit_Waittimer > 0) return false;
    if (!theirs || theirs->IsInSky || !dynamicBodyOf(other) || !(Tag_obj == other || isBall(other))) return false;
    return isWithinAngle(object().up(), other.place() - object().place(), kGrabCone);
  }

  void grab(Object& other) {
    TurnAround_on = true;
    TurnAround_timer = 0;
    Hit_objTag = other;
  }

  void letGo() {
    Hit_objTag = nullptr;
    holdFire();
  }

  void makeBall() {
    Object& ball = instantiate(*Hit_obj, Hitdian->place(), Hitdian->angle());
    ball.localScale(kNewBall);
    grab(ball);
  }

  void turnClaw(float to) {
    claw = moveToward(claw, to, turnRate * frameTime());
    Rot_obj->localAngle(claw);
  }

  void walkOn() {
    turnClaw(0);
    play("Run");
    if (claw == 0) advance(Speed);
  }

  void hold() {
    turnClaw(kTurned);
    play("Hit");
    if (claw != kTurned || !Hit_objTag) return;
    Object& held = *Hit_objTag;
    Body& body = held.get<Body>();
    const auto* shape = held.find<Collider>();
    pull(held);
    body.addTorqueImpulse(clamp(100 / body.mass, 0.5f, 2) * (shape && shape->radius() > 0 ? frameTime() : 1));
    lane->activate(Hit_timer >= kHoldSeconds - kWarningSeconds);
    if (hasPassed(Hit_timer, kHoldSeconds)) hurl(held);
  }

  // The heavier, the more it lags. Nothing is drawn into a wall.
  void pull(Object& held) const {
    const float share = clamp(frameTime() * 20 / (held.get<Body>().mass / 50 + 1), 0, 1);
    const Vec2 way = Hitdian->place() - held.place();
    if (!castRay(held.place(), Hitdian->place(), wallsFor(held))) held.move(way * share);
  }

  void spin(Object& held) {
    Body& body = held.get<Body>();
    body.freezeRotation = false;
    held.get<RoleAttributes>().FreezeRotation_timer = 0;
    Hit_speed = std::min(Hit_speed + clamp(200 / body.mass, 0.5f, 2) * kSpinUp * frameTime(), kMostSpin);
    const float rate = clamp(200 / body.mass, 0.2f, 2) * Hit_speed;
    held.turn(rate * frameTime());
    Hit_Tip->activate(rate > kBlurringSpin);
    Hit_Tip->pose(held.place(), Hit_Tip->angle() + clamp(100 / body.mass, 0.2f, 2) * Hit_speed * 1.5f * frameTime());
  }

  void hurl(Object& held) {
    Body& body = held.get<Body>();
    instantiate(*Say_obj, object().place());
    body.addTorqueImpulse(clamp(100 / body.mass, 1, 4));
    body.velocity = object().up() * (10 / (body.mass / 500 + 1));
    held.get<RoleAttributes>().Debuff_Dizzy(3, true, true);
    if (!held.find<Bullet_ThrowHit>()) {
      auto& flight = held.add<Bullet_ThrowHit>();
      flight.User_obj = object();
      flight.AtkValue = toInt((AtkRateUp + 1) * (body.mass * 5 + 2000 + float(AtkUp)));
    }
    letGo();
    Hit_Waittimer = kRestSeconds;
    Hit_speed = 0;
  }

  float claw = 0;           // degrees by which it has turned round
  bool isGripping = false;  // it has touched what it holds since the last step
  float TurnAround_timer = 0, Hit_timer = 0, Hit_Waittimer = 0, Hit_cd = 0;
  float Hit_speed = 0;  // of the spin
};

COMPONENT(Npc_ArmoredSweeper);
