#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "enemies/creatures/Band.h"
#include "enemies/creatures/Creature.h"
#include "units/Turret.h"

namespace {

constexpr float kCallSeconds = 10, kCallRange = 20;
constexpr float kFlyerDepth = -4;
constexpr float kFlightSeconds = 4, kGrabSeconds = 5;
constexpr float kLandingRange = 2, kLandingRoom = 1;
constexpr float kStingWarningSeconds = 0.6f;

float walkingAngle(Band band) {
  return band == Band::Outer ? 10 : band == Band::Middle ? 30 : band == Band::Inner ? 60 : 0;
}

}  // namespace

// An insect that does no harm until it is hit. Then it calls in all its kin, against the one who hit it.
class SwarmInsect : public Creature {
 protected:
  void callKin() {
    if (!hasPassed(Help_timer, kCallSeconds)) return;
    const Ref<Object> culprit = object().get<Find_TagObj>().Taunt_Tag_obj;
    for (const Ref<Object>& unit : Game::Npc_all) {
      SwarmInsect* kin = unit ? unit->find<SwarmInsect>() : nullptr;
      if (!kin || !kin->hasStarted() || kin->stats().Name != stats().Name) continue;
      if (distance(unit->place(), object().place()) > kCallRange) continue;
      if (!std::exchange(kin->on, true) && huntMark) kin->showOverhead(*huntMark);
      unit->get<Find_TagObj>().Taunt_Tag_obj = culprit;
    }
  }

 private:
  float Help_timer = 0;
};

// A beetle that walks and flies by turns. It clings to its victim and shocks it until it has burnt itself out.
// Its Hit_obj is that shock.
class Npc_ElectricInsect : public SwarmInsect {
 public:
  Ref<Object> Rot_obj;  // its head, which looks straight at the target
  Ref<Object> shape;    // all its pictures

  void fields(Fields& f) override {
    SwarmInsect::fields(f);
    f("Rot_obj", Rot_obj);
    f("shape", shape);
  }

  void validate(Problems& problems) override {
    SwarmInsect::validate(problems);
    problems.require(teeth.shots && Rot_obj && shape, "it needs Hit_obj, Rot_obj and shape");
    requireStates(problems, "Npc_an", Npc_an, {"Fly"});
  }

 protected:
  void prepared() override {
    SwarmInsect::prepared();
    teeth.payload.fixed = true;
  }

  void showHelpless() override {
    letGo();
    if (stats().IsInSky) stats().Hp = 0;
    SwarmInsect::showHelpless();
  }

  void refreshSpeed() override { Speed = MoveSpeed_rate * Speed_temp * (Fly ? 2.f : 1.f); }

  void alive() override {
    SwarmInsect::alive();
    if (hasPassed(Rot_timer, kSpiralSideSeconds)) Rot_temp = 1 - Rot_temp;
    if (!Fly && stats().IsInSky && !canLand()) Fly = true;
    stats().IsInSky = Fly;
    shape->localDepth(Fly ? kFlyerDepth : 0);
  }

  void act() override {
    if (Catch_obj)
      cling();
    else
      SwarmInsect::act();
    if (!hasPassed(Fly_timer, kFlightSeconds)) return;
    Fly_timer = float(randomInt(0, 2));
    Fly = !Fly;
  }

  void chase(Object& target) override {
    callKin();
    if (const auto* victim = target.find<RoleAttributes>(); victim && toTag_V3 < kLandingRange) Fly = !victim->IsInLand;
    const Band band = bandOf(toTag_V3, See_Num);
    Rot_z = headingTo(Tag_V3) + aside(Fly ? spiralAngle(band) : walkingAngle(band));
    turn(turnRate);
    advance(Speed);
    look(headingTo(Tag_V3));
    play(gait());
  }

  void rest() override {
    stroll.restless = Fly;
    stroll.state = gait();
    SwarmInsect::rest();
    look(Rot_z);
  }

  void always() override {
    if (Catch_on && (hasPassed(Catch_timer, kGrabSeconds) || !Catch_obj)) stats().Hp = 0;
  }

  void sensed(Object& other) override { takeOffFrom(other); }

  void touching(Object& other) override {
    takeOffFrom(other);
    SwarmInsect::touching(other);
  }

  void bite() override {
    if (std::exchange(Catch_on, true)) return;
    Catch_obj = instantiate(load("Prefabs/Add_Pos_obj"), object().place(), object().angle());
    Catch_obj->parent(Tag_obj.get());
  }

  void die() override {
    letGo();
    SwarmInsect::die();
  }

 private:
  const char* gait() const { return Fly ? "Fly" : "Move"; }

  void look(float Rot_obj_z) {
    Rot_obj->angle(turnToward(Rot_obj->angle(), Rot_obj_z, (Fly ? 1000.f : 300.f) * frameTime()));
  }

  bool canLand() const {
    return std::ranges::none_of(
        overlapCircle(object().place(), kLandingRoom, {.ignore = &object()}),
        [](Collider* below) { return isSceneTag(below->object().tag()) || below->object().tag() == Tag::Water; });
  }

  void takeOffFrom(const Object& other) {
    if ((other.tag() != Tag::Scene && other.tag() != Tag::Water) || Game::Dead || stats().State_Inaction) return;
    Fly = true;
    Fly_timer = 0;
  }

  void cling() {
    play("Wait");
    object().pose(Catch_obj->place(), Catch_obj->angle());
    if (!teeth.shots->ownActive()) teeth.arm(shooter()).activate(true);
  }

  void letGo() {
    Catch_on = false;
    Catch_timer = 0;
    destroy(std::exchange(Catch_obj, nullptr));
    teeth.shots->activate(false);
  }

  bool Fly = false;
  bool Catch_on = false;
  Ref<Object> Catch_obj;  // its hold, which rides on the victim
  float Fly_timer = 0, Catch_timer = 0, Rot_timer = 0;
};
COMPONENT(Npc_ElectricInsect);

// It flies wide loops past its target and shoots stings that eat into armour. Stunned, it drops dead.
class Npc_ScoutBee : public SwarmInsect {
 public:
  Gun Bullet;
  Turret tail;

  void fields(Fields& f) override {
    SwarmInsect::fields(f);
    f("Bullet", Bullet);
    f("tail", tail);
  }

 protected:
  void showHelpless() override { stats().Hp = 0; }
  void refreshSpeed() override { Speed = MoveSpeed_rate * Speed_temp * (on ? 1.5f : 1.f); }

  void chase(Object&) override {
    callKin();
    Rot_z = headingTo(Tag_V3);
    if (!Firing) {
      turn(30 * toTag_V3);
      advance(Speed);
    }
    tail.aim(*this);
    Bullet.Penetrate = !Game::InSide_on;
    Bullet.warn(Bullet.Hit_cd >= Bullet.interval - kStingWarningSeconds);
    if (!work(Bullet)) return;
    Firing = true;
    play("Hit");
    dart(object().up() * -0.2f);
  }

  void rest() override {
    Bullet.cease();
    SwarmInsect::rest();
  }
};
COMPONENT(Npc_ScoutBee);
