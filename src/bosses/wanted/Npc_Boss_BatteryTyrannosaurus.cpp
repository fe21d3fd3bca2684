#include "bosses/wanted/Npc_Boss_BatteryTyrannosaurus.h"

#include <utility>

#include "combat/shots/Bullet_ThrowHit.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"

namespace {

constexpr float kProwlingSpeed = 2, kCarryingSpeed = 1;
constexpr float kBiteSeconds = 0.3f, kBiteCone = 30;
constexpr float kMissilesFrom = 4, kPounceFrom = 3, kProwlingDistance = 6;
constexpr int kStompWaves = 2, kSuperArmourPulses = 3;
constexpr float kHideEvery = 30, kProtectSeconds = 3;
constexpr int kRevealingHits = 100, kRevealingWound = 1000;
constexpr float kJawsRest = 3, kLeapAfterThrow = 2, kPreyRadius = 0.8f;
constexpr float kLeapSpeed = 6, kLeapGain = 3, kLeapTurnRate = 1000, kLongestLeap = 5;
constexpr float kLeapDepth = -4;  // over the tree tops
constexpr float kWarningSeconds = 0.8f, kWarningMargin = 1.5f;

bool isOnOpenGround(const Object& unit) {
  const auto* stats = unit.find<RoleAttributes>();
  return stats && !stats->IsInSky && !stats->IsInWater && !stats->IsInHuman;
}

}  // namespace

COMPONENT(Npc_Boss_BatteryTyrannosaurus);

void Npc_Boss_BatteryTyrannosaurus::fields(Fields& f) {
  WantedBoss::fields(f);
  f("Skill_4_an_obj", Skill_4_an_obj);
  f("Paotai_rot", Paotai_rot);
  f("Hitdian_0", Hitdian_0);
  f("nip", nip);
  f("bite", bite);
  f("guns", guns);
  f("missiles", missiles);
  f("stompWave", stompWave);
  f("burst", burst);
  f("volley", volley);
  f("stomp", stomp);
  f("pounce", pounce);
  f("takeOff", takeOff);
  f("landing", landing);
  f("stompMark", stompMark);
  f("landingMark", landingMark);
}

void Npc_Boss_BatteryTyrannosaurus::validate(Problems& problems) {
  WantedBoss::validate(problems);
  problems.require(Skill_4_an_obj && Paotai_rot && Hitdian_0 && stompMark && landingMark,
                   "it needs its pictures, turret, jaws and both marks");
  requireStates(problems, "Npc_an", Npc_an, {"Hit", "ToSky", "ToLand", "Camouflage_on"});
}

void Npc_Boss_BatteryTyrannosaurus::prepare() {
  WantedBoss::prepare();
  Camouflage_timer = float(randomInt(0, 25));
}

// ---- every frame ----

void Npc_Boss_BatteryTyrannosaurus::GetRoleAttributes() {
  WantedBoss::GetRoleAttributes();
  beTarget(!Camouflage_on);
}

void Npc_Boss_BatteryTyrannosaurus::wasHit() {
  WantedBoss::wasHit();
  Camouflage_Cancel();
}

void Npc_Boss_BatteryTyrannosaurus::showHelpless() {
  Camouflage_Cancel();
  Skill_ReTurn();
  WantedBoss::showHelpless();
}

void Npc_Boss_BatteryTyrannosaurus::everySecond() {
  WantedBoss::everySecond();
  const float pace = Skill_5_TagObj ? kCarryingSpeed : Camouflage_on ? kProwlingSpeed : Speed_temp;
  Speed = MoveSpeed_rate * (RD_on ? -pace : pace);
}

void Npc_Boss_BatteryTyrannosaurus::alive() {
  WantedBoss::alive();
  if (Camouflage_on) {
    if (hasPassed(Camouflage_timer, Rage_power * 10 + 10)) reveal();
    if (hasPassed(Rot_timer, 5)) {
      Rot_timer = float(randomInt(0, 3));
      RD_on = !RD_on;
      Rot_temp = 1 - Rot_temp;
    }
    if (toTag_V3 <= kProwlingDistance) RD_on = true;
  }
  expire(Protect_on, Protect_timer, kProtectSeconds);
}

void Npc_Boss_BatteryTyrannosaurus::die() {
  Skill_ReTurn();
  destroy(shownMark);
  if (stats().IsInSky) removal = Removal::AtOnce;
  WantedBoss::die();
}

void Npc_Boss_BatteryTyrannosaurus::Skill_ReTurn() {
  Skill_0_on = burst.on = Skill_2_on = false;
  letGo();
  Camouflage_on = false;
  Camouflage_timer = 0;
  Camouflage_Cancel_temp = 0;
  guns.warn(false);
  stompMark->activate(false);
}

// ---- every step ----

void Npc_Boss_BatteryTyrannosaurus::act() {
  // A hurled body counts as a shot for a moment, and no finder knows it.
  if (!Tag_obj && jaws == Jaws::Thrown && Skill_5_TagObj) {
    Tag_obj = Skill_5_TagObj;
    toTag_V3 = distance(object().place(), Tag_obj->place());
  }
  WantedBoss::act();
  if (Skill_4_on) fly();
}

void Npc_Boss_BatteryTyrannosaurus::fight(Object&) {
  if (Camouflage_on) {
    prowl();
  } else if (!Skill_4_on) {
    Rot_z = headingTo(Tag_V3);
    turnTurret(Rot_z);
  }
  if (!Skill_2_on && !Skill_4_on) {
    turn(turnRate);
    if (!burst.on) runOn();
  }
  if (!Camouflage_on && !Protect_on && !Skill_4_on) fightClose();
  if (toTag_V3 > kMissilesFrom && !Skill_4_on && begins(volley)) missiles.fire(shooter());
  warn();
}

// On top of its running: unseen, it is twice as fast.
void Npc_Boss_BatteryTyrannosaurus::prowl() {
  const auto within = [&](int part) { return toTag_V3 <= float(See_Num / part); };
  const float Rot_z_temp = headingTo(Tag_V3);
  Rot_z = Rot_z_temp + aside(within(4) ? 0 : within(3) ? 100 : within(2) ? 60 : within(1) ? 30 : 0);
  if (within(2) || !within(1)) RD_on = within(2);
  turnTurret(Rot_z_temp);
  if (!Protect_on) advance(ragingSpeed());
}

void Npc_Boss_BatteryTyrannosaurus::runOn() {
  advance(ragingSpeed());
  if (Camouflage_on) return;
  showRunning();
  if (canPounce() && begins(pounce)) Skill_4(Tag_V3);
}

void Npc_Boss_BatteryTyrannosaurus::rest() {
  if (isHome()) return play("Wait");
  Rot_z = headingTo(Start_v3);
  if (!Skill_4_on) turn(homeTurnRate);
  advance(Speed);
  turnTurret(object().angle());
  if (!Skill_4_on) showRunning();
}

void Npc_Boss_BatteryTyrannosaurus::showRunning() {
  if (Npc_an->state() != "ToLand") play("Run");
}

void Npc_Boss_BatteryTyrannosaurus::turnTurret(float toward) const {
  Paotai_rot->angle(turnToward(Paotai_rot->angle(), toward, turnRate * frameTime()));
}

void Npc_Boss_BatteryTyrannosaurus::warn() {
  const auto isNear = [&](const Skill& skill) {
    return !Camouflage_on && !Skill_4_on && skill.timer >= skill.seconds - kWarningSeconds &&
           toTag_V3 <= skill.reach + kWarningMargin;
  };
  guns.warn(isNear(burst));
  stompMark->activate(Skill_2_on || isNear(stomp));
}

// ---- close by ----

void Npc_Boss_BatteryTyrannosaurus::fightClose() {
  expire(Skill_0_on, Skill_0_timer, kBiteSeconds);
  if (burst.on && !Skill_5_TagObj) rake();
  begins(burst);
  if (Skill_2_on) tramp();
  if (!Skill_2_on && begins(stomp)) {
    Skill_2_on = true;
    stats().SuperArmor_value = kSuperArmourPulses;
  }

  if (startles()) {
    Camouflage_timer += 100;
    stats().SuperArmor_value = kSuperArmourPulses;
  }
  Camouflage_timer += frameTime();
  const auto& prey = Tag_obj->get<RoleAttributes>();
  if (Camouflage_timer >= kHideEvery && !prey.IsInSky && !prey.IsInWater) hide();
  workJaws();
}

void Npc_Boss_BatteryTyrannosaurus::rake() {
  play("Hit");
  guns.cool();
  const bool bears = guns.bearsOn(Tag_V3 - Paotai_rot->place());
  if (bears && guns.isLoaded()) {
    guns.Hit_cd = 0;
    for (const Ref<Object>& muzzle : guns.Hitdian) {
      HalfAngle strayed = HalfAngle::of(muzzle->angle());
      strayed.z += float(randomInt(-10, 10)) / 100;
      instantiate(guns.arm(shooter()), muzzle->place(), strayed.angle());
    }
  }
  if (burst.ends() || !bears) burst.on = false;
}

void Npc_Boss_BatteryTyrannosaurus::tramp() {
  play("Hit");
  if (!work(stompWave) || ++Skill_2_temp < kStompWaves) return;
  Skill_2_temp = 0;
  Skill_2_on = false;
}

void Npc_Boss_BatteryTyrannosaurus::touching(Object& other) {
  if (Tag_obj != other || Game::Dead || stats().State_Inaction || !pointsAtTarget(object(), kBiteCone)) return;
  if (Skill_0_on || Camouflage_on || Protect_on || Skill_4_on) return;
  Skill_0_on = true;
  (oneIn(5) ? nip : bite).release(shooter(), *Hitdian_0);

  const auto& prey = other.get<RoleAttributes>();
  if (jaws != Jaws::Ready || prey.IsCaught || prey.IsImmuneCaught || prey.IsInSky || prey.IsInWater) return;
  Skill_5_TagObj = other;
  jaws = Jaws::Holding;
  Skill_5_timer = 0;
}

void Npc_Boss_BatteryTyrannosaurus::workJaws() {
  if (jaws == Jaws::Weary || jaws == Jaws::Ready) {
    RD_on = false;
    if (hasPassed(Skill_5_timer, kJawsRest)) jaws = Jaws::Ready;
    return;
  }

  RoleAttributes* held = statsOf(Skill_5_TagObj);
  if (!held || held->IsImmuneCaught || !held->object().isActive() || held->object().place() == Game::Null_V3)
    return letGo();
  Object& prey = held->object();
  held->IsCaught = true;
  if (jaws == Jaws::Holding) {
    RD_on = true;
    carry(prey);
    if (hasPassed(Skill_5_timer, Rage_power + 2)) hurl(prey);
  } else if (hasPassed(Skill_5_timer, kLeapAfterThrow)) {
    if (isOnOpenGround(prey)) Skill_4(prey.place());
    letGo();
  }
}

// Its head reaches over walls, behind which nobody could drive out again.
void Npc_Boss_BatteryTyrannosaurus::carry(Object& prey) const {
  const Vec2 mouth = Hitdian_0->place(), way = mouth - prey.place();
  if (!castRay(prey.place(), mouth + normalized(way) * kPreyRadius, wallsFor(prey))) prey.place(mouth);
}

void Npc_Boss_BatteryTyrannosaurus::hurl(Object& prey) {
  jaws = Jaws::Thrown;
  RD_on = false;
  ::hurl(prey, object());
}

void Npc_Boss_BatteryTyrannosaurus::letGo() {
  Skill_5_TagObj = nullptr;
  jaws = Jaws::Weary;
  Skill_5_timer = 0;
  RD_on = false;
}

// ---- camouflage ----

void Npc_Boss_BatteryTyrannosaurus::hide() {
  if (Skill_5_TagObj) letGo();
  Camouflage_on = Protect_on = true;
  Camouflage_timer = float(randomInt(0, 10));
  Camouflage_Cancel_BeforeHp = stats().Hp;
  object().get<Body>().velocity -= object().up() * 3;
  play("Camouflage_on");
  shout(stats().Name + "消失了");
}

void Npc_Boss_BatteryTyrannosaurus::Camouflage_Cancel() {
  if (!Camouflage_on || Protect_on) return;
  if (++Camouflage_Cancel_temp >= kRevealingHits || stats().Hp < Camouflage_Cancel_BeforeHp - kRevealingWound) reveal();
}

void Npc_Boss_BatteryTyrannosaurus::reveal() {
  Camouflage_on = false;
  Camouflage_timer = 0;
  Camouflage_Cancel_temp = 0;
  if (stats().Hp >= 1 && canPounce()) Skill_4(Tag_V3);
}

// ---- the leap ----

bool Npc_Boss_BatteryTyrannosaurus::canPounce() const {
  return Tag_obj && toTag_V3 >= kPounceFrom && isOnOpenGround(*Tag_obj) && Tag_V3 != Game::Zero_V3 &&
         Tag_V3 != Game::Null_V3;
}

void Npc_Boss_BatteryTyrannosaurus::Skill_4(Vec2 landingPoint) {
  Skill_4_on = true;
  Skill_4_v3 = landingPoint;
  takeOff.release(shooter(), object());
  destroy(std::exchange(shownMark, instantiate(*landingMark, landingPoint)));
  play("ToSky");
  Skill_4_an_obj->localDepth(kLeapDepth);
  shout(stats().Name + "跳起了");
  stats().IsInSky = true;
  stats().SetLayer(Layer::Sky);
}

void Npc_Boss_BatteryTyrannosaurus::fly() {
  RD_on = false;
  play("ToSky");  // a stun on the way has laid it low
  Game::IsSceneHit_on = true;
  Skill_4_SpeedUp += kLeapGain * frameTime();
  // The edge of the area may keep so big a body from the point for good.
  if (distance(object().place(), Skill_4_v3) <= 0.5f || Skill_4_SpeedUp >= kLeapGain * kLongestLeap) return land();
  Rot_z = headingTo(Skill_4_v3);
  turn(kLeapTurnRate);
  Paotai_rot->angle(Rot_z);
  advance(kLeapSpeed + Skill_4_SpeedUp);
}

void Npc_Boss_BatteryTyrannosaurus::land() {
  Skill_4_on = false;
  Skill_4_SpeedUp = 0;
  destroy(shownMark);
  play("ToLand");
  Skill_4_an_obj->localDepth(0);
  landing.release(shooter(), object());
  ShakeCamera::tremble();
  Camouflage_timer = float(randomInt(0, 25));
  stats().IsInSky = false;
  stats().SetLayer(Layer::LargeUnit);
}
