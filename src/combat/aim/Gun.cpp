#include "combat/aim/Gun.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Laser.h"
#include "combat/shots/Bullet_Throw.h"
#include "combat/shots/Bullet_Track.h"
#include "combat/shots/Shots.h"
#include "core/Pacing.h"

namespace {

// The piece that leaves the muzzle.
Object& flyingPiece(Object& shots) { return shots.find<Magazine>() ? shots.at("Fly") : shots; }

Ref<Object> blastOf(const Object& shot) {
  if (const auto* shell = shot.find<Bullet_Fly>()) return shell->Effect_baozha;
  if (const auto* missile = shot.find<Bullet_Track>()) return missile->Effect_baozha;
  if (const auto* bomb = shot.find<Bullet_Throw>()) return bomb->Effect_baozha;
  return nullptr;
}

void setSpeed(const Object& shot, float speed) {
  if (auto* shell = shot.find<Bullet_Fly>()) shell->Speed = speed;
  if (auto* missile = shot.find<Bullet_Track>()) missile->Speed = speed;
  if (auto* bomb = shot.find<Bullet_Throw>()) bomb->speed = speed;
}

void setRange(const Object& shot, float range) {
  if (auto* shell = shot.find<Bullet_Fly>()) shell->Range = range;
  if (auto* missile = shot.find<Bullet_Track>()) missile->Dead_Range = range;
  if (auto* beam = shot.find<Bullet_Laser>()) beam->Range = range;
  if (auto* bomb = shot.find<Bullet_Throw>()) bomb->speed = range * shot.get<Body>().drag;
}

}  // namespace

void Attack::fields(Fields& f) {
  f("shots", shots);
  f("Atk", Atk);
  f("Crit", Crit);
  f("ToSky", ToSky);
  f("Penetrate", Penetrate);
  f("IsFixed", payload.fixed);
  f("debuffs", payload.debuffs);
  f("suffix", payload.suffix);
  f("Bullet_Hp", Bullet_Hp);
  f("Speed", Speed);
  f("Range", Range);
  f("Boom_ByHit", Boom_ByHit);
}

void Attack::validate(Problems& problems, const std::string& name) const {
  if (!shots) return problems.add(name + " has no shots");
  if (shots->find<Magazine>()) {
    problems.require(shots->child("Fly"), name + ": its Magazine has no piece Fly");
    problems.require(payload.debuffs.empty() && !payload.fixed, name + ": debuffs and IsFixed belong in its Magazine");
    return;
  }
  const Ref<Object> blast = blastOf(*shots);
  problems.require(shots->find<Hit_Obj>() || (blast && blast->find<Hit_Obj>()), name + ": its shots have no Hit_Obj");
}

void Attack::load(const Object& user) {
  const Component* owner = user.find<RoleAttributes>();
  if (!owner) owner = &user.get<Find_TagObj>();  // a gun mount that only rides along has no stats
  own = shots->inWorld() ? *shots : ownTemplate(*shots, *owner);
  const Object& shot = flyingPiece(*own);
  if (int* strength = strengthOf(shot); strength && Bullet_Hp) *strength = *Bullet_Hp;
  if (Speed) setSpeed(shot, *Speed);
  if (Range) setRange(shot, *Range);
  if (auto* shell = shot.find<Bullet_Fly>()) shell->Boom_ByHit = Boom_ByHit.value_or(shell->Boom_ByHit);
}

Shooter Attack::withNumbers(Shooter shooter) const {
  shooter.attack = Atk;
  shooter.crit = Crit;
  shooter.toSky = ToSky;
  shooter.penetrate = Penetrate;
  return shooter;
}

Object& Attack::arm(const Shooter& shooter) {
  if (!own) load(*shooter.user);
  const Shooter striker = withNumbers(shooter);
  if (const auto* magazine = own->find<Magazine>()) {
    magazine->arm(striker);
  } else {
    payload.arm(*own, striker);
    if (const Ref<Object> blast = blastOf(*own)) payload.arm(*blast, striker);
  }
  return flyingPiece(*own);
}

void Attack::rearm(Object& shot, const Shooter& shooter) const {
  const auto* magazine = own->find<Magazine>();
  (magazine ? magazine->payload("Fly") : payload).arm(shot, withNumbers(shooter));
}

Object& Attack::release(const Shooter& shooter, const Object& muzzle) {
  return instantiate(arm(shooter), muzzle.place(), muzzle.angle());
}

void Gun::fields(Fields& f) {
  Attack::fields(f);
  f("Hitdian", Hitdian);
  f("fire_an", fire_an);
  f("volley", volley, {"all", "inTurn", "atRandom", "scattered"});
  f("interval", interval);
  f("cone", cone);
  f("axis", axis);
  f("reach", reach);
  f("lobbed", lobbed);
  f("beamSeconds", beamSeconds);
  f("aimLine", aimLine);
  f("Hit_cd", Hit_cd);
}

void Gun::validate(Problems& problems, const std::string& name) const {
  if (Hitdian.empty()) return problems.require(!shots, name + " has shots but no Hitdian");
  Attack::validate(problems, name);
  problems.require(fire_an.size() <= Hitdian.size(), name + " has more animators than muzzles");
  for (const Ref<Animator>& animator : fire_an)
    problems.require(!animator || animator->has("fire"), name + ": an animator lacks the state fire");
}

bool Gun::bearsOn(Vec2 toTarget) const {
  if (Hitdian.empty() || length(toTarget) > reach) return false;
  return cone >= 180 || isWithinAngle((axis ? axis : Hitdian.front())->up(), toTarget, cone);
}

void Gun::fire(const Shooter& shooter) {
  Hit_cd = 0;
  if (Hitdian.empty()) return;
  if (volley == Volley::InTurn) return fireFrom(nextMuzzle++ % Hitdian.size(), shooter);
  if (volley == Volley::AtRandom) return fireFrom(randomInt(0, int(Hitdian.size())), shooter);
  if (volley == Volley::Scattered) return scatter(shooter);
  for (std::size_t muzzle = 0; muzzle < Hitdian.size(); ++muzzle) fireFrom(muzzle, shooter);
}

void Gun::scatter(const Shooter& shooter) {
  Hit_cd = float(randomInt(0, int(interval * 8))) * 0.1f;
  for (std::size_t shot = 0; shot < Hitdian.size(); ++shot) fireFrom(randomInt(0, int(Hitdian.size())), shot, shooter);
}

void Gun::rattle(const Shooter& shooter, int mostTicks, float tick) {
  muzzleClocks.resize(Hitdian.size());
  for (std::size_t muzzle = 0; muzzle < Hitdian.size(); ++muzzle) {
    if (!hasPassed(muzzleClocks[muzzle], interval)) continue;
    muzzleClocks[muzzle] = float(randomInt(0, mostTicks + 1)) * tick;
    fireFrom(muzzle, shooter);
  }
}

void Gun::keepFiring(const Shooter& shooter, float rage) {
  if (hasPassed(Hit_cd, interval / rage)) fire(shooter);
  warn(isNearlyLoaded(rage));
}

void Gun::fireFrom(std::size_t muzzle, std::size_t animator, const Shooter& shooter) {
  if (muzzle < beams.size() && beams[muzzle]) return rearm(*beams[muzzle], shooter);
  Object& shot = release(shooter, *Hitdian[muzzle]);
  if (animator < fire_an.size() && fire_an[animator]) fire_an[animator]->play("fire");
  if (lobbed && shooter.target) setRange(shot, distance(shot.place(), shooter.target->place()));
  if (!shot.find<Bullet_Laser>()) return;

  shot.parent(Hitdian[muzzle].get());
  if (beamSeconds > 0) destroy(shot, beamSeconds);
  beams.resize(Hitdian.size());
  beams[muzzle] = shot;
}

bool Gun::isBeaming() const {
  return std::ranges::any_of(beams, [](const Ref<Object>& beam) { return bool(beam); });
}

void Gun::cease() {
  for (const Ref<Object>& beam : beams) destroy(beam);
  warn(false);
}

void Gun::warn(bool shotIsNear) {
  if (aimLine) aimLine->activate(shotIsNear);
}
