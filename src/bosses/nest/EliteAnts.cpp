#include "bosses/nest/EliteAnts.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/fields/Bullet_AThood.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"

namespace {

constexpr float kWarningSeconds = 1;

constexpr float kBiteCone = 30, kShieldCone = 10;
constexpr float kHopSeconds = 5, kHopsFrom = 3, kHopsTo = 10;
constexpr float kChargeSeconds = 5, kChargeReach = 4, kThere = 0.5f;
constexpr float kRetreatSeconds = 30, kRetreatsWithin = 15, kShieldSeconds = 10, kStrengthASecond = 20;
constexpr int kMostHits = 50;  // that the shield stands

constexpr float kUsualMass = 200, kDashingMass = 1000;
constexpr float kStandSeconds = 1, kAimSeconds = 3, kBackingSpeed = 0.3f, kDashSpeed = 20;
constexpr float kRiseSeconds = 2, kLongestLeap = 5, kLeapTurnRate = 200, kLandingSpeed = 15;
constexpr int kFires = 5;

}  // namespace

COMPONENT(EliteAnt);
COMPONENT(Npc_KnightAnt);
COMPONENT(Npc_CometAnt);

void EliteAnt::fields(Fields& f) {
  Boss::fields(f);
  f("Jump_obj", Jump_obj);
  f("lane", lane);
}

void EliteAnt::validate(Problems& problems) {
  Boss::validate(problems);
  problems.require(Jump_obj && lane, "it needs a Jump_obj and a lane");
}

void EliteAnt::alive() {
  Boss::alive();
  const Vec2 place = object().place();
  if (stats().IsInSky && !isLineClear(place, place + object().up())) land();
}

void EliteAnt::recordKill() { Game::SaveNpcDead(Kill, true); }

void EliteAnt::die() {
  land();
  Boss::die();
}

void EliteAnt::takeOff(float peak, float riseSeconds, bool isJump) {
  if (!object().find<Buff_EarthquakeUp>()) {
    auto& flight = object().add<Buff_EarthquakeUp>();
    flight.Input({.peak = peak, .rise = riseSeconds, .keepsHeading = isJump});
    flight.IsJump = isJump;
    spawnAt(Jump_obj, object());
  }
  stats().IsInSky = true;
  stats().SetLayer(Layer::Sky);
}

void EliteAnt::land() {
  if (auto* flight = object().find<Buff_EarthquakeUp>()) flight->timerMax = 0;
  stats().IsInSky = false;
  stats().SetLayer(Layer::LargeUnit);
}

// ---- the knight ----

void Npc_KnightAnt::fields(Fields& f) {
  EliteAnt::fields(f);
  f("Hit_obj", Hit_obj);
  f("Skill_obj", Skill_obj);
  f("Hitdian", Hitdian);
  f("FY_obj", FY_obj);
  f("FY_Bar", FY_Bar);
  f("FY_BarTop", FY_BarTop);
}

void Npc_KnightAnt::validate(Problems& problems) {
  EliteAnt::validate(problems);
  problems.require(Hitdian && FY_Bar && FY_BarTop, "it needs Hitdian, FY_Bar and FY_BarTop");
  problems.require(FY_obj && FY_obj->find<Bullet_AThood>(), "its FY_obj is no shield");
  requireStates(problems, "Npc_an", Npc_an, {"Hit", "Hit_wait", "FY"});
}

void Npc_KnightAnt::wasHit() {
  EliteAnt::wasHit();
  if (FY_on) {
    --FY_value;
    ++FY_stop;
  } else if (!Firing) {
    leap(oneIn(2) ? object().right() * float(randomInt(-4, 4)) : object().up() * float(randomInt(-2, 2)));
  }
}

void Npc_KnightAnt::fight(Object&) {
  Rot_z = headingTo(Tag_V3);
  lane->activate(!FY_on && !Skill_on && Skill_timer >= kChargeSeconds - kWarningSeconds);
  if (!Firing && !BeHitting && !Skill_on) FY_on ? face() : move();
  if (Skill_on) return charge();
  if (FY_on) return gatherStrength();
  FY_Bar->activate(false);
  feelWounds();
  considerFY();
  considerCharge();
}

void Npc_KnightAnt::move() {
  if (toTag_V3 > kHopsFrom && toTag_V3 < kHopsTo && hasPassed(Rot_timer, kHopSeconds)) {
    Rot_timer = float(randomInt(-2, 2));
    object().get<Body>().velocity = object().right() * float(randomInt(-4, 4));
    spawnAt(Jump_obj, object());
  }
  run(turnRate);
}

void Npc_KnightAnt::face() {
  if (pointsAtTarget(object(), kShieldCone)) return play("FY");
  play("Run");
  turn(turnRate);
}

void Npc_KnightAnt::jumpUp() { takeOff(1.2f, 0.2f, true); }

// Only with nothing in between.
void Npc_KnightAnt::considerCharge() {
  Skill_timer += frameTime();
  if (Skill_timer < kChargeSeconds) return;
  const Vec2 place = object().place();
  const auto first = castRay(place, place + object().up() * kChargeReach, {.triggers = false, .ignore = &object()});
  if (!first || Tag_obj != *first->object) return;
  Skill_timer = 0;
  Skill_on = true;
  Skill_TagPos = first->point;
  stats().SuperArmor_value = 5;
  jumpUp();
}

void Npc_KnightAnt::charge() {
  stats().Canying_on = true;
  if (distance(object().place(), Skill_TagPos) <= kThere) return Skill();
  play("Hit_wait");
  const float share = clamp(Rage_power * frameTime() * Speed * 3, 0, 1);
  object().place(mix(object().place(), Skill_TagPos, share));
}

void Npc_KnightAnt::Skill() {
  CloseSkill();
  beginFiring();
  Npc_an->restart("Hit");
  Shooter knight = shooter();
  knight.attackUp += toInt(Rage_power * 500);
  Skill_obj.release(knight, *Hitdian);
}

void Npc_KnightAnt::CloseSkill() {
  if (std::exchange(Skill_on, false)) land();
}

void Npc_KnightAnt::holdFire() {
  CloseSkill();
  lane->activate(false);
}

void Npc_KnightAnt::rest() {
  FY_Bar->activate(false);
  EliteAnt::rest();
}

void Npc_KnightAnt::touching(Object& other) {
  if (Game::Dead || stats().State_Inaction || FY_on) return;
  if (Skill_on && isPartyTag(other.tag())) return Skill();
  if (Tag_obj != other || Firing || BeHitting || !pointsAtTarget(object(), kBiteCone)) return;
  beginFiring();
  Npc_an->restart("Hit");
  (oneIn(5) ? Skill_obj : Hit_obj).release(shooter(), *Hitdian);
}

// A tenth of its health is enough to make it think of its shield.
void Npc_KnightAnt::feelWounds() {
  if (FY_HpBefore - stats().Hp >= stats().Hp_max / 10)
    FY_timer = kRetreatSeconds;
  else if (FY_HpBefore >= stats().Hp)
    return;
  FY_HpBefore = stats().Hp;
}

void Npc_KnightAnt::considerFY() {
  if (toTag_V3 < kRetreatsWithin) FY_timer += frameTime();
  if (FY_timer < kRetreatSeconds || stats().Hp > stats().Hp_max / 2) return;
  CloseFY();
  FY_on = true;
  jumpUp();
  object().get<Body>().velocity = object().up() * -5;
}

void Npc_KnightAnt::gatherStrength() {
  if (stats().IsInSky && !object().find<Buff_EarthquakeUp>()) land();
  FY_Bar->activate(true);
  FY_BarTop->localScale({clamp((FY_value + 0.01f) / 100, 0, 1), 1});

  FY_value += kStrengthASecond * frameTime();
  if (std::exchange(FY_obj->get<Bullet_AThood>().AThood_Tip, false)) --FY_value;
  if (FY_value >= 100) {
    FY_timer = kShieldSeconds;
    Skill_timer = kChargeSeconds;
    const std::string source = stats().Name + "FY";
    stats().HpUp(stats().Hp_max / 100);
    stats().MoveSpeedUp(0.5f, 10, source);
    stats().AtkRateUp(0.5f, 10, source);
  }
  FY_timer += frameTime();
  if (FY_timer >= kShieldSeconds || FY_stop >= kMostHits) CloseFY();
}

void Npc_KnightAnt::CloseFY() {
  FY_on = false;
  FY_timer = FY_value = 0;
  FY_stop = 0;
  FY_Bar->activate(false);
}

void Npc_KnightAnt::die() {
  CloseFY();
  EliteAnt::die();
}

// ---- the comet ----

void Npc_CometAnt::fields(Fields& f) {
  EliteAnt::fields(f);
  f("Hit_box", Hit_box);
  f("Skill_2_hit_obj", Skill_2_hit_obj);
  f("Skill_2_otherhit_obj", Skill_2_otherhit_obj);
  f("Skill_2_patch", Skill_2_patch);
  f("Skill_2_obj", Skill_2_obj);
  f("dash", dash);
  f("comet", comet);
}

void Npc_CometAnt::validate(Problems& problems) {
  EliteAnt::validate(problems);
  problems.require(bool(Skill_2_obj), "Skill_2_obj is not set");
  requireStates(problems, "Npc_an", Npc_an, {"Fly", "Leap"});
}

void Npc_CometAnt::prepare() {
  CloseSkill();
  EliteAnt::prepare();
}

void Npc_CometAnt::wasHit() {
  EliteAnt::wasHit();
  if (Firing || !oneIn(4)) return;
  spawnAt(Jump_obj, object());
  leap(object().right() * float(randomInt(-6, 6)));
}

// Nothing stops it while it dashes.
void Npc_CometAnt::alive() {
  EliteAnt::alive();
  object().get<Body>().mass = Firing ? kDashingMass : kUsualMass;
  if (Firing) stats().Canying_on = true;
}

void Npc_CometAnt::fight(Object& target) {
  Rot_z = headingTo(Tag_V3);
  if (move == Move::WindUp) windUp();
  if (move == Move::Leap) fly();
  if (move == Move::Circle) {
    if (!Firing) circle();
    leaveFires();
  }

  const bool isFree = move == Move::Circle;
  if (move != Move::WindUp && begins(dash, isFree && Skill_2_hit_value == 0)) {
    move = Move::WindUp;
  } else if (move != Move::Leap && begins(comet, isFree && !target.get<RoleAttributes>().IsInSky)) {
    rise();
  }
  rouse();
}

// After a dash it stands a moment, still burning.
void Npc_CometAnt::circle() {
  Skill_1_outtimer += frameTime();
  if (Skill_1_outtimer < kStandSeconds) return;
  CloseSkill();
  Rot_z += aside(float(strafeAngle()));
  run(turnRate);
}

void Npc_CometAnt::windUp() {
  play("Fly");
  lane->activate(true);
  beginFiring();
  turn(turnRate);
  advance(-kBackingSpeed);
  if (!hasPassed(Skill_1_waittimer, kAimSeconds / Rage_power)) return;
  move = Move::Circle;
  Rot_temp = 1 - Rot_temp;
  spawnAt(Jump_obj, object());
  shootForward(kDashSpeed);
}

void Npc_CometAnt::shootForward(float speed) {
  lane->activate(false);
  OpenSkill();
  object().get<Body>().velocity += object().up() * speed;
}

void Npc_CometAnt::OpenSkill() {
  Skill_1_outtimer = 0;
  Hit_box.arm(shooter()).activate(true);
}

void Npc_CometAnt::CloseSkill() { Hit_box.shots->activate(false); }

void Npc_CometAnt::rise() {
  move = Move::Leap;
  age = 0;
  CloseSkill();
  Skill_2_Pos = object().place();
  Skill_2_TagPos = Tag_V3;
  instantiate(*Skill_2_obj, Skill_2_TagPos, object().angle());
  takeOff(1.6f, 4, false);
}

void Npc_CometAnt::fly() {
  play("Leap");
  beginFiring();
  Rot_z = headingTo(Skill_2_TagPos);
  turn(kLeapTurnRate);
  age += frameTime();
  if (age < kRiseSeconds) return object().place(Skill_2_Pos);
  land();
  object().place(mix(object().place(), Skill_2_TagPos, std::min(frameTime() * 5, 1.f)));
  if (age >= kLongestLeap || distance(object().place(), Skill_2_TagPos) <= kThere) comeDown();
}

void Npc_CometAnt::comeDown() {
  move = Move::Circle;
  ShakeCamera::quake(12);
  Skill_2_hit_obj.release(shooter(), object());
  spawnAt(Jump_obj, object());
  shootForward(kLandingSpeed);
  Skill_2_hit_value = kFires;
  Skill_2_hit_beforePos = Game::Null_V3;
}

// One a unit, as long as it slides.
void Npc_CometAnt::leaveFires() {
  if (!Firing) Skill_2_hit_value = 0;
  if (Skill_2_hit_value == 0 || distance(object().place(), Skill_2_hit_beforePos) < 1) return;
  --Skill_2_hit_value;
  Skill_2_hit_beforePos = object().place();
  Skill_2_otherhit_obj.release(shooter(), object());
  Skill_2_patch.release(shooter(), object());
  spawnAt(Jump_obj, object());
}

// The first to hear an alarm keeps it to itself.
void Npc_CometAnt::rouse() {
  if (!std::exchange(Game::IsApcSkill_on, false) || !oneIn(2)) return;
  comet.timer += comet.seconds;
  stats().SuperArmor_value = 3;
}

void Npc_CometAnt::holdFire() {
  CloseSkill();
  lane->activate(false);
}

void Npc_CometAnt::standDown() {
  if (move == Move::Leap) land();
  move = Move::Circle;
  Skill_2_hit_value = 0;
}

void Npc_CometAnt::die() {
  object().get<Body>().mass = kUsualMass;
  EliteAnt::die();
}
