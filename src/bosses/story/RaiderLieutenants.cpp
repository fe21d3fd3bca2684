// Greg, Lolotte and Clara, Cassia's lieutenants.
#include <algorithm>

#include "bosses/story/RaiderOfficer.h"
#include "combat/Effects.h"
#include "combat/fields/Bullet_AThood.h"
#include "combat/fields/Bullet_Reflex.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/shots/Bullet_AddForce.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "engine/draw/line.h"
#include "units/Footwork.h"

// They sidle and back off as any gunman does, and sidestep half of the blows that they get.
class RaiderLieutenant : public RaiderOfficer {
 public:
  Footwork footwork;
  float recovery = 1;  // s for which an attack of their own stops them

  void fields(Fields& f) override {
    RaiderOfficer::fields(f);
    f("footwork", footwork);
    f("recovery", recovery);
  }

 protected:
  void prepare() override {
    RaiderOfficer::prepare();
    footwork.begin();
  }

  void wasHit() override {
    if (oneIn(2) && !stats().State_Inaction && !Skill_on) dart(object().right() * float(randomInt(-3, 3)));
  }

  void refreshSpeed() override { Speed = MoveSpeed_rate * (footwork.RD_on ? -footwork.backSpeed : Speed_temp); }

  void alive() override {
    RaiderOfficer::alive();
    footwork.pass(Rot_temp);
    expire(Hitting, Hit_timer, recovery);
  }

  void fight(Object&) override {
    steer();
    if (footwork.walks() && !isHeld())
      drive(turnRate);
    else
      stand();
    turret.aim(*this);
    useSkill();
  }

  virtual bool isHeld() const { return Hitting; }  // by a skill

  virtual void steer() { Rot_z = headingTo(Tag_V3) + aside(footwork.keepDistance(toTag_V3, See_Num)); }

  void steerStraightAtTarget() {
    Rot_z = headingTo(Tag_V3);
    footwork.Move = true;
    footwork.RD_on = false;
  }

  void stand() {
    if (Npc_an->state() == "Run") play("Aim");
  }

  virtual void useSkill() = 0;

  void walkHome() override {
    footwork.RD_on = false;
    if (footwork.walks())
      RaiderOfficer::walkHome();
    else
      stand();
  }

  void standDown() override { Game::Boss_on = false; }

  bool Skill_on = false;  // the volley, the dash, the long aim
  float Skill_timer = 0;  // toward it, then of it
  bool Hitting = false;

 private:
  float Hit_timer = 0;
};

// Nobody has seen the face behind the mask. Greg needs a moment to get ready; then bombs with painted faces come in
// volleys, and the next one can be seen in the hand: plain, frost, fire, thunder or poison. They stop where their
// target stands now.
class Npc_Greg : public RaiderLieutenant {
 public:
  std::vector<Attack> bombs;       // by Skill_Id
  std::vector<Ref<Object>> hands;  // each with the bomb of its number
  Ref<Object> Skill_Hitdian;

  void fields(Fields& f) override {
    RaiderLieutenant::fields(f);
    f("bombs", bombs);
    f("hands", hands);
    f("Skill_Hitdian", Skill_Hitdian);
  }

  void validate(Problems& problems) override {
    RaiderLieutenant::validate(problems);
    problems.require(bombs.size() == kKinds && hands.size() == kKinds, "six kinds of bombs are thrown");
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 private:
  static constexpr int kKinds = 6, kFire = 3, kPoison = 5;
  static constexpr float kFarthest = 10;

  void useSkill() override {
    if (!Skill_on) {
      if (!hasPassed(Skill_timer, 6)) return;
      Skill_on = true;
      if (oneIn(3)) throwsLeft = std::max(throwsLeft, 2);
    }
    if (!Hitting) throwBomb();
  }

  void throwBomb() {
    Hitting = true;
    dart(object().up() * -2);
    if (throwsLeft < 1) {
      Skill_on = false;
      Skill_timer = float(randomInt(0, 3));
      hold(randomInt(0, kKinds));
    } else {
      --throwsLeft;
    }
    Npc_an->restart("Hit");
    Shooter thrower = shooter();
    if (Skill_Id == kFire || Skill_Id == kPoison) thrower.attackUp /= 10;  // what lingers gains little by it
    Object& bomb = bombs[Skill_Id].arm(thrower);
    bomb.get<Bullet_AddForce>().Speed = clamp(toTag_V3, 0.1f, kFarthest);
    instantiate(bomb, Skill_Hitdian->place(), Skill_Hitdian->angle());
  }

  void hold(int kind) {
    hands[Skill_Id]->activate(false);
    hands[Skill_Id = kind]->activate(true);
  }

  int throwsLeft = 3;  // after the next one
  int Skill_Id = 0;
};
COMPONENT(Npc_Greg);

// Lolotte cannot stand men, nor standing still. She steps aside with every shot. Then her jets light up, and she comes
// straight in: whoever she rams is thrown into the air with a charge on his back.
class Npc_Lolotte : public RaiderLieutenant {
 public:
  Gun gun;
  Attack slam, charge;  // the charge sticks to its victim
  Ref<Object> Skill_Hitdian;
  Ref<Object> Jump_obj;
  Ref<Object> jets, lane;  // while she dashes; the lane a little earlier

  void fields(Fields& f) override {
    RaiderLieutenant::fields(f);
    f("gun", gun);
    f("slam", slam);
    f("charge", charge);
    f("Skill_Hitdian", Skill_Hitdian);
    f("Jump_obj", Jump_obj);
    f("jets", jets);
    f("lane", lane);
  }

  void validate(Problems& problems) override {
    RaiderLieutenant::validate(problems);
    problems.require(Skill_Hitdian && Jump_obj && jets && lane, "Skill_Hitdian, Jump_obj, jets or lane is not set");
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Skill"});
  }

 private:
  static constexpr float kDashSeconds = 5, kWarningSeconds = 1, kReach = 2;

  float wait() const { return 10 - Rage_power; }

  void steer() override {
    if (Skill_on)
      steerStraightAtTarget();
    else
      RaiderLieutenant::steer();
  }

  void useSkill() override {
    if (Skill_on)
      dash();
    else
      shoot();
    jets->activate(Skill_on);
    lane->activate(Skill_on || Skill_timer > wait() - kWarningSeconds);
  }

  void dash() {
    stats().Miss_value = 80;
    stats().Canying_on = true;
    const Vec2 way = turret.Paotai_rot->up() * kReach;
    const Query bodies{.layers = ~(1u << Layer::GroundZone), .ignore = &object()};
    const auto hit = castRay(object().place(), object().place() + way, bodies);
    if (hit && Tag_obj == hit->object) object().place(hit->point);
    if (!hasPassed(Skill_timer, kDashSeconds)) return;
    Skill_on = false;
    Skill_timer = float(randomInt(0, 5));
  }

  void shoot() {
    stats().Miss_value = 30;
    if (hasPassed(Skill_timer, wait())) {
      Skill_on = true;
      stats().MoveSpeedUp(1, 3, stats().Name);
    }
    gun.warn(footwork.isAboutToShoot() && !Skill_on);
    if (Hitting || footwork.walks()) return;
    gun.cool();
    if (!gun.isLoaded()) return;
    gun.fire(shooter());
    Npc_an->restart("Hit");
    dart(object().right() * (Roll == 1 ? 5.f : -5.f));
    Roll = 1 - Roll;
  }

  void bumped(Object& other) override {
    if (!Skill_on || stats().State_Inaction || Tag_obj != other) return;
    if (other == Game::Player_obj && MainCamera::Tag_v3 == Game::Null_V3 && oneIn(3)) {
      Game::BulletTime_on = true;
      Game::BulletTime = 0.01f;
    }
    Npc_an->restart("Skill");
    Hitting = true;
    Skill_on = false;
    charge.release(shooter(), *Skill_Hitdian).parent(&other);
    slam.release(shooter(), *Skill_Hitdian);
    if (auto* victim = other.find<RoleAttributes>(); victim && victim->BodySize <= 1 && throwUp(other, false))
      victim->State_Inaction = true;
    if (throwUp(object(), true)) spawnAt(Jump_obj, object());
  }

  static bool throwUp(Object& unit, bool isJump) {
    if (unit.find<Buff_EarthquakeUp>()) return false;
    auto& air = unit.add<Buff_EarthquakeUp>();
    air.Input({.peak = 1.2f, .rise = 0.5f, .keepsPlace = isJump, .keepsHeading = true});
    air.IsJump = isJump;
    return true;
  }

  void holdFire() override {
    gun.cease();
    jets->activate(false);
    lane->activate(false);
  }

  int Roll = 0;  // the side of her next step, 1 right
};
COMPONENT(Npc_Lolotte);

// Clara would rather be asleep. Every ten seconds she lies in wait behind her rifle, and for two seconds a red thread
// shows what it will hit: whatever is on the ground and in the way, be it a wall or a shield.
class Npc_Clara : public RaiderLieutenant {
 public:
  Attack shot;
  Ref<Object> Skill_Hitdian;    // the muzzle
  Ref<Object> Skill_TagPos;     // marks where the sight rests
  Ref<Object> Skill_Say;        // template: the rifle is cocked
  Ref<Animator> Skill_Fire_an;  // the muzzle's flash
  Ref<Object> tracer;           // template: the way of the bullet

  void fields(Fields& f) override {
    RaiderLieutenant::fields(f);
    f("shot", shot);
    f("Skill_Hitdian", Skill_Hitdian);
    f("Skill_TagPos", Skill_TagPos);
    f("Skill_Say", Skill_Say);
    f("Skill_Fire_an", Skill_Fire_an);
    f("tracer", tracer);
  }

  void validate(Problems& problems) override {
    RaiderLieutenant::validate(problems);
    problems.require(Skill_Hitdian && Skill_TagPos && Skill_Say, "Skill_Hitdian, Skill_TagPos or Skill_Say is not set");
    problems.require(tracer && tracer->find<engine::Line>(), "tracer needs a line");
    requireStates(problems, "Npc_an", Npc_an, {"Hit_Wait", "Hit_Fire"});
    requireStates(problems, "Skill_Fire_an", Skill_Fire_an, {"fire"});
  }

 private:
  static constexpr float kWaitSeconds = 10, kAimSeconds = 2, kSight = 100;

  bool isHeld() const override { return Hitting || Skill_on; }

  void steer() override {
    if (Skill_on)
      steerStraightAtTarget();
    else
      RaiderLieutenant::steer();
  }

  void useSkill() override {
    if (Skill_on) return aim();
    Skill_TagPos->activate(false);
    stats().Miss_value = 50;
    Skill_on = hasPassed(Skill_timer, kWaitSeconds);
  }

  void aim() {
    play("Hit_Wait");
    stats().Miss_value = 0;
    if (!Skill_TagPos->isActive()) {
      Skill_TagPos->activate(true);
      instantiate(*Skill_Say, object().place());
    }
    const bool restsOnSomething = findSightPoint();
    if (!hasPassed(Skill_timer, kAimSeconds)) return;
    Skill_on = false;
    if (restsOnSomething) fire();
  }

  bool findSightPoint() {
    const Vec2 from = Skill_Hitdian->place();
    for (const RayHit& hit : castRayAll(from, from + turret.Paotai_rot->up() * kSight, {.ignore = &object()})) {
      if (!stopsSight(*hit.object)) continue;
      Skill_TagPos->place(hit.point);
      return true;
    }
    return false;
  }

  bool stopsSight(const Object& thing) const {
    if (const auto* unit = thing.find<RoleAttributes>()) return !unit->IsInSky;
    if (const auto* shield = thing.find<Bullet_AThood>()) return isAnothersOnGround(shield->User_obj);
    if (const auto* mirror = thing.find<Bullet_Reflex>()) return isAnothersOnGround(mirror->User_obj);
    return thing.tag() == Tag::Scene;
  }

  bool isAnothersOnGround(const Ref<Object>& owner) const {
    const RoleAttributes* unit = owner != object() ? statsOf(owner) : nullptr;
    return unit && !unit->IsInSky;
  }

  void fire() {
    Npc_an->restart("Hit_Fire");
    Skill_Fire_an->play("fire");
    Hitting = true;
    dart(-object().up());
    const RoleAttributes* target = statsOf(Tag_obj);
    shot.ToSky = target && target->IsInSky;
    const Object& muzzle = *Skill_Hitdian;
    instantiate(shot.arm(shooter()), Skill_TagPos->place(), muzzle.angle());
    const float way = distance(muzzle.place(), Skill_TagPos->place());
    instantiate(*tracer, muzzle.place(), turret.Paotai_rot->angle()).get<engine::Line>().between({}, {0, way});
  }

  void holdFire() override { Skill_TagPos->activate(false); }
};
COMPONENT(Npc_Clara);
